#pragma once

#include <map>
#include <string_view>

#include "Core/Record.h"

namespace Lark::Settings {

// The type of an element of the settings screens.
enum class SettingType {
    RouterButton = 0,
    String = 1,
    Email = 2,
    HcpNumber = 3,
    Boolean = 4,
    Password = 5,
    ListSelect = 6,
    Choice = 7,
    Date = 8,
    ProviderSession = 9,
    NestedToggles = 10,
    NotificationPreference = 11,
    OptIn = 12,
    Divider = 13,
    DeleteAccount = 14,
    ProviderLoginLink = 15,
    Footer = 16,
    ClearCacheButton = 17,
    Logout = 18,
    Version = 19,
    Name = 20,
};
EnumNames const& NamesOf(SettingType);

enum class LoginProviderType { None = 0, Apple = 4, Google = 5 };
EnumNames const& NamesOf(LoginProviderType);

struct SettingDataValue {
    bool ForceSync = false;
    std::string Reference; // The value that is written, or the path of a nested switch.
    std::string LabelTerm;

    static MemberTable const& Members();
};

struct SettingConfig {
    bool Disabled = false; // Left out.
    bool ForceSync = false; // A change is sent at once.
    SettingType Type{};
    bool Immutable = false;
    bool Required = false;
    std::string KeyReference; // The path of a member of UserObject: "NotificationSettings.Birdie".
    std::string LabelTerm;
    std::string SublabelTerm;
    int LineCount = 0;
    std::string Route;
    std::vector<SettingDataValue> DataValues;
    Settings::LoginProviderType LoginProviderType{};
    std::vector<std::string> PrivilegeRequirement; // Only for users with one of them. Empty is for all.

    static MemberTable const& Members();
};

struct PageConfig {
    std::string Page;
    std::string TitleTerm;
    bool UpperCaseTitle = false;
    std::vector<SettingConfig> Configs;

    static MemberTable const& Members();
};

// The pages of the settings screens, from resources/UserSettingsConfig.json.
class UserSettingsConfig {
public:
    static constexpr char LandingPage[] = "landingpage";
    static constexpr char EditProfileOverlay[] = "edit_profile_overlay";
    static constexpr char CollectStatsBasic[] = "CollectStats";
    static constexpr char HideAds[] = "HideAds";
    static constexpr char CollectStatsAdvanced[] = "CollectAdvancedStats";
    static constexpr char CollectStatsPuttLength[] = "CollectPuttLengthStats";
    static constexpr char CollectStatsGreenMiss[] = "CollectGreenMissStats";
    static constexpr char CollectStatsPenalties[] = "CollectPenaltyStats";

    static PageConfig const* GetPageConfig(std::string_view page); // Or null.
    static std::string GetTemplate(SettingType type); // Throws for a type without one.
    static bool IsStatisticsKey(std::string_view key);

    static MemberTable const& Members();

private:
    static UserSettingsConfig const& Instance();

    std::vector<PageConfig> _pageConfigs;
    std::map<std::string, std::string> _templates; // By the name of the type.
};

}
