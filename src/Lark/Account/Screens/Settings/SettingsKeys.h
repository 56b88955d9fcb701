#pragma once

// The members of the user's record that inputs treat in a way of their own.
namespace Lark::Account::SettingsKeys {

constexpr char Club[] = "HomeClubId";
constexpr char Country[] = "CountryId";
constexpr char State[] = "StateId";
constexpr char Language[] = "Language";
constexpr char HcpToggle[] = "IsHcpSyncEnabled";

}
