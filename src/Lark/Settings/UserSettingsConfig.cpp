/*
 * Loads the pages and templates of the settings screens from a JSON resource and answers lookups
 * in them. The page and template lookups go through one shared instance, read at the first use and
 * constant afterwards. The member tables describe the records from the root down through pages,
 * settings and data values, and the name tables pair enum values with their text.
 */
#include "Lark/Settings/UserSettingsConfig.h"

#include <algorithm>
#include <stdexcept>

#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Settings {

UserSettingsConfig const& UserSettingsConfig::Instance()
{
    // The lambda runs once, even when threads race for the first call. An error is only logged:
    // the instance then keeps whatever was read before it, lookups may find nothing, and the file
    // is not tried again.
    static auto const config = [] {
        UserSettingsConfig read;
        auto const text = Stage::Resources::Read(Stage::Resources::Find("UserSettingsConfig.json"));
        if (auto const error = Json::ReadInto(read, text))
            Log::Error("UserSettingsConfig.json: " + error->Message);
        return read;
    }();
    return config;
}

PageConfig const* UserSettingsConfig::GetPageConfig(std::string_view page)
{
    // The name must match exactly, and the first of two equal pages wins. The pointer goes into
    // the shared instance, so it stays valid as long as that static object lives.
    auto const& pages = Instance()._pageConfigs;
    auto const found = std::ranges::find(pages, page, &PageConfig::Page);
    return found == pages.end() ? nullptr : &*found;
}

std::string UserSettingsConfig::GetTemplate(SettingType type)
{
    auto const& templates = Instance()._templates;
    // The keys are names, not numbers: SettingType::Boolean is looked up as "Boolean".
    auto const found = templates.find(EnumText(type));
    if (found == templates.end())
        throw std::invalid_argument("Invalid SettingConfig type");
    return found->second;
}

bool UserSettingsConfig::IsStatisticsKey(std::string_view key)
{
    // HideAds is declared among these keys but does not count as statistics. A new statistics key
    // has to be added here too.
    return key == CollectStatsBasic || key == CollectStatsAdvanced || key == CollectStatsPuttLength
        || key == CollectStatsGreenMiss || key == CollectStatsPenalties;
}

EnumNames const& NamesOf(SettingType)
{
    using Type = SettingType;
    // A type missing here would have no name for the JSON file or for GetTemplate, so a new enum
    // value needs an entry.
    static EnumNames const names{{"RouterButton", Type::RouterButton}, {"String", Type::String}, {"Email", Type::Email},
        {"HcpNumber", Type::HcpNumber}, {"Boolean", Type::Boolean}, {"Password", Type::Password},
        {"ListSelect", Type::ListSelect}, {"Choice", Type::Choice}, {"Date", Type::Date},
        {"ProviderSession", Type::ProviderSession}, {"NestedToggles", Type::NestedToggles},
        {"NotificationPreference", Type::NotificationPreference}, {"OptIn", Type::OptIn}, {"Divider", Type::Divider},
        {"DeleteAccount", Type::DeleteAccount}, {"ProviderLoginLink", Type::ProviderLoginLink},
        {"Footer", Type::Footer}, {"ClearCacheButton", Type::ClearCacheButton}, {"Logout", Type::Logout},
        {"Version", Type::Version}, {"Name", Type::Name}};
    return names;
}

EnumNames const& NamesOf(LoginProviderType)
{
    static EnumNames const names{
        {"None", LoginProviderType::None}, {"Apple", LoginProviderType::Apple}, {"Google", LoginProviderType::Google}};
    return names;
}

MemberTable const& SettingDataValue::Members()
{
    static auto const table = MemberTable::Of<SettingDataValue>({
        Field<&SettingDataValue::ForceSync>(),
        Field<&SettingDataValue::Reference>(),
        Field<&SettingDataValue::LabelTerm>(),
    });
    return table;
}

MemberTable const& SettingConfig::Members()
{
    // The two enums are marked as text, so the JSON holds names such as "Email" rather than
    // numbers.
    static auto const table = MemberTable::Of<SettingConfig>({
        Field<&SettingConfig::Disabled>(),
        Field<&SettingConfig::ForceSync>(),
        Field<&SettingConfig::Type>().AsText(),
        Field<&SettingConfig::Immutable>(),
        Field<&SettingConfig::Required>(),
        Field<&SettingConfig::KeyReference>(),
        Field<&SettingConfig::LabelTerm>(),
        Field<&SettingConfig::SublabelTerm>(),
        Field<&SettingConfig::LineCount>(),
        Field<&SettingConfig::Route>(),
        Field<&SettingConfig::DataValues>(),
        Field<&SettingConfig::LoginProviderType>().AsText(),
        Field<&SettingConfig::PrivilegeRequirement>(),
    });
    return table;
}

MemberTable const& PageConfig::Members()
{
    static auto const table = MemberTable::Of<PageConfig>({
        Field<&PageConfig::Page>(),
        Field<&PageConfig::TitleTerm>(),
        Field<&PageConfig::UpperCaseTitle>(),
        Field<&PageConfig::Configs>(),
    });
    return table;
}

MemberTable const& UserSettingsConfig::Members()
{
    // Names are given because the members begin with an underscore and the JSON keys do not.
    static auto const table = MemberTable::Of<UserSettingsConfig>({
        Field<&UserSettingsConfig::_pageConfigs>("PageConfigs"),
        Field<&UserSettingsConfig::_templates>("Templates"),
    });
    return table;
}

}
