/*
 * Checks the pages of the user's settings against the record they edit and the routes they lead
 * to. FindPages collects the pages by following the rows from the landing page, and CheckKeys
 * tries the key of a row on a fresh record with values that suit its type. Keys and routes are
 * strings that the compiler can't check, so a misspelt one has to be caught here.
 */
#include "Lark/Settings/UserSettingsConfig.h"

#include <doctest/doctest.h>

#include <set>

#include "Core/Reflection.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Lark/Texts/Languages.h"

using namespace Lark;
using namespace Lark::Settings;
using namespace Lark::Shell;
using namespace Lark::Texts;

namespace {

constexpr std::string_view SettingsRoute = "/usersettings/";

// Every page that rows of other pages lead to, from the first one on.
std::set<std::string> FindPages()
{
    std::set<std::string> pages{UserSettingsConfig::LandingPage};
    std::vector<std::string> left(pages.begin(), pages.end());
    while (!left.empty()) {
        auto const page = UserSettingsConfig::GetPageConfig(left.back());
        left.pop_back();
        // Stops here if a row leads to a page that has no configuration, as the next line would
        // dereference nothing.
        REQUIRE(page);
        for (auto const& row : page->Configs) {
            // "/usersettings/personalinformation" gives "personalinformation". Only a name that is
            // new to the set is queued, so pages that link to each other don't keep the loop
            // going.
            if (row.Route.starts_with(SettingsRoute) && pages.insert(row.Route.substr(SettingsRoute.size())).second)
                left.push_back(row.Route.substr(SettingsRoute.size()));
        }
    }
    return pages;
}

// Whether the record has the member and takes the value.
bool Keeps(std::string const& key, std::string const& value)
{
    Api::UserObject user;
    // Setting gives back an error or nothing, hence the negation. The value is read back as well,
    // to notice one that was accepted but stored as something else.
    return !ReflectionUtils::SetMemberValue(user, key, value)
        && ObjectExtensions::GetMemberValue<std::string>(user, key) == value;
}

void CheckKeys(SettingConfig const& row)
{
    using Type = SettingType;
    CAPTURE(row.KeyReference);
    CAPTURE(row.LabelTerm);
    switch (row.Type) {
    case Type::Name:
    case Type::String:
    case Type::Email:
        CHECK(Keeps(row.KeyReference, "text"));
        break;
    case Type::HcpNumber:
        // Negative, as a handicap number may be below zero and must survive the way through the
        // string.
        CHECK(Keeps(row.KeyReference, "-7"));
        break;
    case Type::Boolean:
        CHECK(Keeps(row.KeyReference, "True"));
        break;
    case Type::Choice:
    case Type::NotificationPreference:
        // With fewer than two values there would be nothing to choose. Each one is tried on the
        // same member, the one that the row's key names.
        CHECK(row.DataValues.size() > 1);
        for (auto const& value : row.DataValues)
            CHECK_MESSAGE(Keeps(row.KeyReference, value.Reference), value.Reference);
        break;
    case Type::ListSelect:
        // Some lists aren't part of the row, and for these a number stands in for the value
        // chosen.
        CHECK(Keeps(row.KeyReference, row.DataValues.empty() ? "7" : row.DataValues.back().Reference));
        break;
    case Type::NestedToggles:
    case Type::OptIn:
        CHECK(row.DataValues.size() > 1);
        // Here each value names a Boolean member of its own, unlike in a choice, where the values
        // are contents of one member.
        for (auto const& value : row.DataValues) {
            Api::UserObject user;
            CHECK_FALSE(ReflectionUtils::SetMemberValue(user, value.Reference, true));
            CHECK_MESSAGE(ObjectExtensions::GetMemberValue<bool>(user, value.Reference), value.Reference);
        }
        break;
    default:
        break;
    }
}

}

TEST_CASE_FIXTURE(ShellTest, "Every setting edits a member of the user's record, and every row leads somewhere")
{
    auto pages = FindPages();
    CHECK(pages.contains("personalinformation"));
    // Added by name, so that it is checked even if no row leads to it. The set ignores it if it
    // was found already.
    pages.insert(UserSettingsConfig::EditProfileOverlay);
    std::set<SettingType> types;
    for (auto const& name : pages) {
        CAPTURE(name);
        for (auto const& row : UserSettingsConfig::GetPageConfig(name)->Configs) {
            types.insert(row.Type);
            CheckKeys(row);
            // Holds both ways: a button needs a valid route, and a row of another type must not
            // have one.
            CHECK((row.Type == SettingType::RouterButton) == Router::IsValidRoute(row.Route));
            if (row.Type == SettingType::NestedToggles) // Its heading has an info button.
                CHECK_FALSE(PopupManager::Show("info." + row.KeyReference).IsCompleted());
        }
    }
    // Goes through the types by number, so Name has to stay the last one, or types after it would
    // go unchecked. A type that no page uses fails too.
    for (int type = 0; type <= int(SettingType::Name); ++type) {
        CHECK_MESSAGE(types.contains(SettingType(type)), type);
        CHECK_FALSE(UserSettingsConfig::GetTemplate(SettingType(type)).empty());
    }
    CHECK(UserSettingsConfig::GetTemplate(SettingType::Name) == UserSettingsConfig::GetTemplate(SettingType::String));
    CHECK_THROWS_WITH(UserSettingsConfig::GetTemplate(SettingType(21)), "Invalid SettingConfig type");
    CHECK_FALSE(UserSettingsConfig::GetPageConfig("Landingpage"));
}

TEST_CASE("The profile can be edited in place, and the language offered is one that there is")
{
    std::vector<std::string> keys;
    for (auto const& row : UserSettingsConfig::GetPageConfig(UserSettingsConfig::EditProfileOverlay)->Configs)
        keys.push_back(row.KeyReference);
    // Compares vectors, so the order of the rows counts as well.
    CHECK(keys == std::vector<std::string>{"FirstName", "LastName", "HomeClubId", "Description", "Email", "Hcp"});

    // The landing page must offer "automatic" and then the languages in the order of
    // Languages::All, so one added there must be added to the page too.
    auto languages = Languages::All();
    languages.insert(languages.begin(), "automatic");
    std::vector<std::string> offered;
    for (auto const& row : UserSettingsConfig::GetPageConfig(UserSettingsConfig::LandingPage)->Configs) {
        for (auto const& value : row.DataValues) {
            if (row.KeyReference == "Language")
                offered.push_back(value.Reference);
        }
    }
    CHECK(offered == languages);
}
