/*
 * Sets up what the rows have in common and passes their edits to the signed-in user's record. Both
 * Init overloads copy flags and texts from the configuration and then subscribe to the record's
 * refreshes, which reach the derived row through OnUserRefresh. Neither shows the value: a derived
 * Init does that afterwards, once _key is set.
 */
#include "Lark/Account/Screens/Settings/UISettingsInput.h"

#include "Core/TaskUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

void SettingsInputBase::Init(Settings::SettingConfig const& config)
{
    _key = config.KeyReference;
    _disabled = config.Immutable;
    _lineCount = config.LineCount;
    _isForceSync = config.ForceSync;
    SetLabelTerm(config.LabelTerm);
    SetDescriptionTerm(config.SublabelTerm);
    FollowUser();
}

void SettingsInputBase::Init(Settings::SettingDataValue const& config)
{
    _key = config.Reference;
    // Reset, or a row once set up from a read-only entry would stay so.
    _disabled = false;
    _isForceSync = config.ForceSync;
    SetLabelTerm(config.LabelTerm);
    SetDescriptionTerm("");
    FollowUser();
}

void SettingsInputBase::SetLabelTerm(std::string_view term)
{
    if (labelObjectLocalize)
        labelObjectLocalize->SetTerm(term);
}

void SettingsInputBase::SetDescriptionTerm(std::string_view term)
{
    // Optional in Members, so a row may lack it. An empty term also hides the label's node.
    if (!descriptionObjectLocalize)
        return;
    descriptionObjectLocalize->SetTerm(term);
    descriptionObjectLocalize->GetNode()->SetActive(!term.empty());
}

void SettingsInputBase::FollowUser()
{
    _userRefresh = CurrentUser().OnRefresh.Add([this](Api::UserObjectPtr const&) { OnUserRefresh(); });
}

Shell::CurrentUser& SettingsInputBase::CurrentUser() { return Services::Need<Shell::CurrentUser>(); }

void SettingsInputBase::Write(Variant value, bool patchUser) const
{
    // Not awaited: the caller goes on at once and doesn't learn the outcome here.
    TaskUtils::Forget(CurrentUser().SetSetting(_key, std::move(value), patchUser));
}

MemberTable const& SettingsInputBase::Members()
{
    static auto const table = MemberTable::Of<SettingsInputBase>({
        Field<&SettingsInputBase::labelObjectLocalize>().Optional(),
        Field<&SettingsInputBase::descriptionObjectLocalize>().Optional(),
        Field<&SettingsInputBase::ActiveColor>(),
        Field<&SettingsInputBase::DisabledColor>(),
    });
    return table;
}

}
