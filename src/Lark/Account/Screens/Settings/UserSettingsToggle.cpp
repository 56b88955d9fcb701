/*
 * Shows one user setting as a toggle and saves it when the toggle changes. Showing runs through
 * Refresh, which reads the current user; changing runs through ToggleValueChanged into Save, which
 * writes the setting and calls Refresh again on an error. The setting is picked by _key, which is
 * filled in through the member table.
 */
#include "Lark/Account/Screens/Settings/UserSettingsToggle.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Settings/SettingsKeys.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Stage::Toggle;

void UserSettingsToggle::OnCreate()
{
    GetComponent<Toggle>()->OnValueChanged.Add(this, &UserSettingsToggle::ToggleValueChanged);
}

void UserSettingsToggle::Refresh()
{
    auto const user = Services::Get<Shell::CurrentUser>();
    // Set without notifying, or showing the stored value would come back through
    // ToggleValueChanged and be saved again. With no user the toggle is off.
    GetComponent<Toggle>()->SetIsOnWithoutNotify(user && user->IsSettingEnabled({_key}));
}

void UserSettingsToggle::LockToggle(bool value) { GetComponent<Toggle>()->SetInteractable(!value); }

void UserSettingsToggle::ToggleValueChanged(bool isOn)
{
    if (!_key.empty())
        TaskUtils::Forget(Save(isOn));
}

Task<> UserSettingsToggle::Save(bool isOn)
{
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const saved = co_await Services::Need<Shell::CurrentUser>().SetSetting(_key, isOn, /*patchUser=*/true);
    if (saved.HasError())
        Refresh(); // What the server refused is undone.
    // The handicap setting, whether switched on or off, goes on to a sync with the provider. An
    // error there is logged and shown, but the saved setting stays.
    if (saved.HasError() || _key != SettingsKeys::HcpToggle)
        co_return;

    auto& handicaps = Services::Need<Handicaps::WHSService>();
    if (auto const error = co_await handicaps.Manager.TrySyncHcpWithProvider()) {
        error->DebugLog("UserSettingsToggle::ToggleValueChanged: ");
        handicaps.Analytics.LogError(error);
        Shell::PopupManager::Error(error);
    }
}

MemberTable const& UserSettingsToggle::Members()
{
    static auto const table = MemberTable::Of<UserSettingsToggle>({Field<&UserSettingsToggle::_key>()});
    return table;
}

static auto const Registered = Stage::ComponentType::Add<UserSettingsToggle>("UserSettingsToggle");

}
