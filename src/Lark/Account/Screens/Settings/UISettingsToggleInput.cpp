/*
 * Shows yes-or-no values of the user's record as switches and writes each change back.
 * UISettingsToggleInput does the work for a single value; the two group rows hold no value
 * themselves but create one such switch for each of the entry's values. They pass each switch a
 * changed copy of its configuration, in which ForceSync decides whether an edit is sent at once or
 * when the page is left.
 */
#include "Lark/Account/Screens/Settings/UISettingsInput.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

// The switches of the settings, alone and in groups.
namespace Lark::Account {

using namespace Stage;

// One switch, either a row of its own or part of a group. The two Init overloads serve these two
// cases and differ only in the configuration they read.
class UISettingsToggleInput final : public UISettingsInput<bool> {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UISettingsToggleInput, SettingsInputBase>({
            Field<&UISettingsToggleInput::_toggleObject>(),
            Handler<&UISettingsToggleInput::OnChange>(),
        });
        return table;
    }

    void Init(Settings::SettingConfig const& config) override
    {
        UISettingsInput::Init(config);
        SetupToggle();
    }

    void Init(Settings::SettingDataValue const& config) override
    {
        UISettingsInput::Init(config);
        SetupToggle();
    }

    void SetValue(bool const& value, bool isInitial) override
    {
        UISettingsInput::SetValue(value, isInitial);
        _toggleObject->SetIsOnWithoutNotify(value);
    }

private:
    void OnUserRefresh() override { SetupToggle(); }

    // Serves both the first display and each refresh, so a switch whose change was refused goes
    // back to the saved state. Loading counts as initial and leaves nothing to write.
    void SetupToggle()
    {
        SetValue(SavedValue(), /*isInitial=*/true);
        _toggleObject->SetInteractable(!_disabled);
    }

    void OnChange(bool isOn)
    {
        Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light);
        Analytics::Log((isOn ? "SettingToggledOn_" : "SettingToggledOff_") + _key);
        // The base version, since the switch already shows its new state. Going from false to true
        // marks the value as edited, and OnEditCompleted then writes it.
        UISettingsInput::SetValue(isOn, /*isInitial=*/false);
        OnEditCompleted(/*patchUser=*/false);
    }

    Handle<Toggle> _toggleObject;
};

// A switch for each of the entry's values, below a heading.
class UISettingsNestedToggle final : public Component, public ISettingsRow {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UISettingsNestedToggle>({
            Field<&UISettingsNestedToggle::labelObjectLocalize>(),
            Field<&UISettingsNestedToggle::_subRowTransform>(),
            Field<&UISettingsNestedToggle::_subRowTemplate>(),
            Handler<&UISettingsNestedToggle::OnClick_OpenInfo>(),
        });
        return table;
    }

    // May be called again for another entry: the old switches go back to the pool first, or the
    // new ones would be added below them.
    void Init(Settings::SettingConfig const& config) override
    {
        _key = config.KeyReference;
        labelObjectLocalize->SetTerm(config.LabelTerm);
        PoolingSystem::ReleaseChildren(_subRowTransform.Get());
        for (auto value : config.DataValues) {
            // Changes the loop's own copy, not the entry. Either flag is enough: an entry that
            // forces the sync does so for all its switches, while one that doesn't leaves each
            // value's own setting as it is.
            value.ForceSync |= config.ForceSync;
            PoolingExtensions::AddChildren(_subRowTransform.Get(), _subRowTemplate.Get())
                ->GetComponent<UISettingsToggleInput>()
                ->Init(value);
        }
    }

private:
    // The popup is found by the entry's key: "abc" opens "info.abc". Its answer isn't needed.
    void OnClick_OpenInfo() { (void)Shell::PopupManager::Show("info." + _key); }

    Handle<Label> labelObjectLocalize;
    Handle<Node> _subRowTransform;
    Handle<Node> _subRowTemplate;
    std::string _key;
};

// A switch for each of the entry's values. These are consents, so each change is sent at once.
class SettingsOptIn final : public Component, public ISettingsRow {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SettingsOptIn>({Field<&SettingsOptIn::_toggleTemplate>()});
        return table;
    }

    void Init(Settings::SettingConfig const& config) override
    {
        // The switches are children of the row's own node, so a repeated Init has to clear that
        // node first.
        PoolingSystem::ReleaseChildren(GetNode());
        for (auto value : config.DataValues) {
            // Set whatever the entry or value says, and before Init, which copies the flag into
            // the switch.
            value.ForceSync = true;
            PoolingExtensions::AddChildren(GetNode(), _toggleTemplate.Get())
                ->GetComponent<UISettingsToggleInput>()
                ->Init(value);
        }
    }

private:
    // Must have a UISettingsToggleInput, as Init uses that component without testing for it.
    Handle<Node> _toggleTemplate;
};

static ComponentType const Registered[] = {
    ComponentType::Add<UISettingsToggleInput>("UISettingsToggleInput"),
    ComponentType::Add<UISettingsNestedToggle>("UISettingsNestedToggle"),
    ComponentType::Add<SettingsOptIn>("SettingsOptIn"),
};

}
