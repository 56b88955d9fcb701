/*
 * Checks the user records as plain data, without a server: JSON in both directions, age, search,
 * privileges, and conversion between the two kinds of record. Full name, age and user type are
 * derived from other fields, so the tests set those and read the result. The test of the age
 * replaces the device's clock, because the age depends on the current date.
 */
#include <doctest/doctest.h>

#include "Core/Json.h"
#include "Device/Clock.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Api/UserObjectExtensions.h"

using namespace Lark;
using namespace Lark::Api;

TEST_CASE("A user's record is read whatever the answer calls its id, and written whole")
{
    auto const read = [](char const* text) { return Json::Read<UserObject>(text).Value(); };
    // With both present, playerId wins over id.
    CHECK(read(R"({"id":5,"playerId":7})").UserId == 7);
    CHECK(read(R"({"profileId":9})").UserId == 9);

    auto user = read(
        R"({"UserId":7,"firstName":"Ida","lastName":"","Gender":"female","AddToGameAudiencePolicy":"friends","Age":99,
        "NotificationSettings":{"quadBogey":3},"Privileges":null,"Round":{"CourseName":"Links"}})");
    // The empty last name leaves no space behind the first.
    CHECK(user.FullName() == "Ida");
    CHECK(user.Gender == Gender::female);
    // The Age of 99 in the text is ignored; without a birthday the age is -1.
    CHECK(user.Age() == -1);
    CHECK(user.Round->CourseName == "Links");
    user.SetLastName("Holm");
    CHECK(user.FullName() == "Ida Holm");

    auto const text = Json::Write(user);
    // Unset values are written too, as null, false or -1. Gender was read from its name and is
    // written as a number, while the audience policy stays a name.
    for (auto const part : {R"("UserId":7)", R"("firstName":"Ida")", R"("fullName":"Ida Holm")", R"("Gender":2)",
             R"("AddToGameAudiencePolicy":"friends")", R"("Birthday":null)", R"("PlayingHandicap":null)",
             R"("quadBogey":3)", R"("IsFriend":false)", R"("Age":-1)"}) {
        CAPTURE(part);
        CHECK(text.find(part) != std::string::npos);
    }
    CHECK(text.find("playerId") == std::string::npos);
}

TEST_CASE("The age follows the birthday")
{
    Device::StandIn<Device::SimulatedClock> clock;
    struct Case {
        DateTime Now;
        std::optional<DateTime> Birthday;
        int Age;
    };
    // Born on 29 February 2004, a user is still 17 on 28 February 2022, as 2022 - 2004 = 18 less
    // the birthday to come, and 18 on 1 March. A birthday in 1899, in the future, left at the
    // default or absent gives -1.
    for (auto const& [now, birthday, age] : {
             Case{DateTime(2022, 2, 28), DateTime(2004, 2, 29), 17},
             Case{DateTime(2022, 3, 1), DateTime(2004, 2, 29), 18},
             Case{DateTime(2022, 3, 1), DateTime(1899, 12, 31), -1},
             Case{DateTime(2022, 3, 1), DateTime(2023, 1, 1), -1},
             Case{DateTime(2022, 3, 1), DateTime(), -1},
             Case{DateTime(2022, 3, 1), std::nullopt, -1},
         }) {
        clock->Now = now;
        UserObject user;
        user.SetBirthday(birthday);
        CHECK(user.Age() == age);
    }
}

TEST_CASE("A birthday is the same day in every time zone")
{
    for (int const hours : {-8, 0, 11}) {
        UserObject user;
        // Midnight on 1 March at +11 hours is still 28 February in UTC, so the day must be taken
        // as written and not after a conversion.
        user.SetBirthday(DateTime(1970, 3, 1, 0, 0, 0, TimeSpan::FromHours(hours)));
        CHECK(user.Birthday() == DateTime(1970, 3, 1));
    }
}

TEST_CASE("A search puts favourites first and, with a query, what resembles it")
{
    auto const make = [](char const* name, bool isFavorite, bool isFriend) {
        auto user = std::make_shared<UserObject>();
        user->SetFirstName(name);
        user->IsFavorite = isFavorite;
        user->IsFriend = isFriend;
        return user;
    };
    // The null entry and the user with a blank name don't show up in the results, even though the
    // latter is a favourite.
    std::vector<UserObjectPtr> const users{
        make("Amy", false, true), nullptr, make("Bob", false, false), make(" ", true, true), make("Zed", true, false)};
    auto const names = [&users](char const* query) {
        std::string text;
        for (auto const& user : UserObjectExtensions::Search(users, query))
            text += user->FullName() + " ";
        return text;
    };
    CHECK(names("") == "Zed Bob Amy ");
    // A match goes ahead even of a favourite. Users who don't match stay in the result, behind it.
    CHECK(names("bob") == "Bob Zed Amy ");
}

TEST_CASE("The strongest privilege decides on the type of a user")
{
    UserObject user;
    CHECK(user.GetUserType() == UserType::Ordinary);
    CHECK(!UserObjectExtensions::TryInjectPrivileges(user, std::vector<std::string>()));
    // BUSINESS_USER is given twice but added once, which leaves two privileges, and Business
    // outranks the special one.
    CHECK(UserObjectExtensions::TryInjectPrivileges(
        user, std::vector<std::string>{"SPECIAL_USER", "BUSINESS_USER", "BUSINESS_USER"}));
    CHECK(user.Privileges.size() == 2);
    CHECK(user.GetUserType() == UserType::Business);
    CHECK(user.IsBusinessUser());
}

TEST_CASE("Both user records can be made of each other")
{
    UserObject user;
    user.UserId = 7;
    user.SetFirstName("Ida");
    user.SetLastName("Holm");
    user.Hcp = 12.4f;
    user.HomeClubId = -1;
    // With a HomeClubId of -1 this name must not be carried over, so the converted record has an
    // empty club name.
    user.HomeClub = "stale";
    user.CountryId = 58;
    user.Privileges = {{.Name = "BANNED"}};
    user.AvatarUrl = "https://a/b.jpg";

    auto const small = UserExtensions::ConvertToUser(user);
    CHECK(small.FullName() == "Ida Holm");
    CHECK(small.IsBanned());
    CHECK(small.Assets.Avatar->IsDefault);
    CHECK(UserExtensions::GetHomeClubName(small) == "");

    auto const back = UserExtensions::ConvertToUserObject(small);
    CHECK(back->UserId == 7);
    CHECK(back->FullName() == "Ida Holm");
    CHECK(back->CountryId == 58);
    CHECK(back->Privileges.front().Name == "BANNED");
    CHECK(back->AvatarUrl == "https://a/b.jpg");
}
