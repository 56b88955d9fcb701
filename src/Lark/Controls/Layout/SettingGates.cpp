/*
 * Shows or hides a target node by application settings and by the signed-in user.
 * EnableInAppSettings looks once each time it is enabled. A UserGate leaves the decision to IsOpen
 * of its derived class, and its Refresh applies the answer on enabling and after each refresh of
 * the user or the settings.
 */
#include "Lark/Controls/Layout/SettingGates.h"

#include <algorithm>

#include "Lark/Api/Model/UserObject.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/UserAppSettingsService.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void EnableInAppSettings::OnEnable()
{
    auto const settings = Services::Get<Settings::AppSettingsService>();
    // Without the settings service the target is hidden.
    SceneNodeExtensions::SetActiveIfNeeded(_target, settings && settings->GetBool(_key));
}

void UserGate::OnCreate()
{
    // Subscribes on creation and not on enabling, so that the gate goes on listening while
    // disabled. A gate that hides its own node could not show it again otherwise. A service that
    // is missing now is not listened to later.
    if (auto const user = Services::Get<Shell::CurrentUser>())
        _changes += user->OnRefresh.Add([this](Api::UserObjectPtr const&) { Refresh(); });
    if (auto const settings = Services::Get<Settings::AppSettingsService>())
        _changes += settings->OnRefresh.Add([this] { Refresh(); });
}

void UserGate::Refresh() { SceneNodeExtensions::SetActiveIfNeeded(Target(), IsOpen()); }

bool EnableForCountryInAppSettings::IsOpen() const
{
    auto const settings = Services::Get<Shell::UserAppSettingsService>();
    return settings && settings->TryIsEnabledForUser(_key);
}

bool SetStateForCountries::IsOpen() const
{
    auto const user = Shell::SignedInUser();
    // Without a user the country counts as 0, which is unlisted unless the list holds 0.
    bool const isListed = std::ranges::find(_countryIds, user ? user->CountryId : 0) != _countryIds.end();
    // With countries 1 and 2 listed and _state false, a user from 1 does not see the target and
    // one from 3 does. With _state true it is the other way round.
    return isListed == _state;
}

MemberTable const& EnableInAppSettings::Members()
{
    static auto const table = MemberTable::Of<EnableInAppSettings>({
        Field<&EnableInAppSettings::_target>(),
        Field<&EnableInAppSettings::_key>(),
    });
    return table;
}

MemberTable const& UserGate::Members()
{
    static auto const table = MemberTable::Of<UserGate>({Field<&UserGate::_target>()});
    return table;
}

MemberTable const& EnableForCountryInAppSettings::Members()
{
    // Names UserGate as the base, whose table holds _target.
    static auto const table = MemberTable::Of<EnableForCountryInAppSettings, UserGate>({
        Field<&EnableForCountryInAppSettings::_key>(),
    });
    return table;
}

MemberTable const& SetStateForCountries::Members()
{
    static auto const table = MemberTable::Of<SetStateForCountries, UserGate>({
        Field<&SetStateForCountries::_countryIds>(),
        Field<&SetStateForCountries::_state>(),
    });
    return table;
}

// UserGate is not listed, as it is abstract and cannot be created by itself.
static ComponentType const Registered[] = {
    ComponentType::Add<EnableInAppSettings>("EnableInAppSettings"),
    ComponentType::Add<EnableForCountryInAppSettings>("EnableForCountryInAppSettings"),
    ComponentType::Add<SetStateForCountries>("SetStateForCountries"),
};

}
