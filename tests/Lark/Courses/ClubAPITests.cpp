/*
 * Scripted server answers stand behind the club and country services here, and the tests compare
 * the results with the requests that the server received. Counting requests shows what is served
 * from memory or from disk. The club service keeps static state, which its test clears at both
 * ends, while the country service is an object that is made anew to act out a restart.
 */
#include "Lark/Courses/Services/ClubAPI.h"

#include <atomic>

#include <doctest/doctest.h>

#include "Lark/Api/SessionFixture.h"
#include "Lark/Courses/Services/CountryAPI.h"

using namespace Lark;
using namespace Lark::Courses;
using Fixture = Testing::SessionFixture;

TEST_CASE("Clubs are found by name, and fetched until their courses are known")
{
    // The keys hold the paths as they are sent: a slash within an id is escaped, so "a/b" asks for
    // a%2Fb and "../7" can't climb to another path.
    Fixture fixture(Fixture::Answers({
        {"GET /api/2/clubs", R"({"Success":true,"Data":[{"ClubId":"a/b","ClubName":"Hill"},null]})"},
        {"GET /api/2/club/a%2Fb", R"({"Success":true,"Data":{"ClubId":"a/b","Courses":[]}})"},
        {"GET /api/2/provider/w%20hs/club/..%2F7/mapping", R"({"Success":true,"Data":{"ClubId":"3"}})"},
    }));
    ClubAPI::ResetAll();
    auto const clubs = fixture.Run(ClubAPI::Search("hi & ll", "", 200)).Value();
    // The null in the answer is dropped, which leaves one club.
    REQUIRE(clubs.size() == 1);
    CHECK(clubs[0]->ClubName == "Hill");
    CHECK(fixture.Server.Requests()[0].Target == "/api/2/clubs?name=hi%20%26%20ll&limit=200");

    // The club from the search has no courses, so the first round asks the server. Its empty list
    // counts as known, and the second round sends nothing: two requests in all, with the search.
    for (int i = 0; i < 2; ++i)
        CHECK(fixture.Run(ClubAPI::ClubById("a/b")).Value()->Courses.has_value());
    CHECK(fixture.Server.Requests().size() == 2);
    CHECK(fixture.Run(ClubAPI::ClubById(" ")).Error() == Error::InvalidParameters());
    CHECK(fixture.Run(ClubAPI::InternalClubForProviderClub("../7", "w hs")).Value().ClubId == "3");
    ClubAPI::ResetAll();
}

TEST_CASE("Countries are asked for until they come, and are there at the next start")
{
    std::atomic<int> failures = 2;
    Fixture fixture([&](auto& connection, auto const&) {
        // With 2 to begin with, the first request gets a 500, the second a 200 without data, and
        // the third the list.
        if (failures-- > 0)
            connection.Answer(failures == 1 ? 500 : 200, R"({"Success":true,"Data":null})");
        else
            connection.Answer(200,
                R"({"Success":true,"Data":[{"CountryId":73,"CountryName":"Finland","SlopeRule":"WHS_PHCP"},
                    {"CountryId":204,"SlopeRule":"eu"}]})");
    });
    {
        CountryAPI countries(*fixture.AppData, TimeSpan::FromMilliseconds(2));
        CHECK(countries.CountryList().empty());
        CHECK(countries.SlopeRuleByCountryId(73) == SlopeRule::WHS);
        MainLoop::RunUntil([&] { return !countries.CountryList().empty(); });
        // Ten times the retry delay passes without a fourth request, so the asking has ended.
        fixture.Run(MainLoop::Delay(20));
        CHECK(fixture.Server.Requests().size() == 3);
    }
    fixture.Restart();
    // From here the server gives no list, so what is found below can only have been saved by the
    // first service.
    failures = 1'000'000;
    CountryAPI countries(*fixture.AppData, TimeSpan::FromMilliseconds(2));
    CHECK(countries.CountryById(73)->CountryName == "Finland");
    CHECK(!countries.CountryById(74));
    CHECK(countries.SlopeRuleByCountryId(73) == SlopeRule::WHS_PHCP);
    // A rule that isn't recognised, "eu" here, falls back to WHS, as does a country that isn't
    // loaded yet.
    CHECK(countries.SlopeRuleByCountryId(204) == SlopeRule::WHS);
}
