/*
 * Checks single courses and the helpers around them: reading from JSON, the copy that a game
 * takes, location texts, scorecard halves, distances, filters and slope rules. Most tests start
 * from one plain course and change the field they are about.
 */
#include <doctest/doctest.h>

#include <cfloat>

#include "Core/Json.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Courses/Model/SlopeRule.h"

using namespace Lark;
using namespace Lark::Courses;

namespace {

// The city is in lower case to show that the location text capitalises it, and no position is set,
// which the distance test needs.
Course Springfield()
{
    Course course;
    course.CourseId = 123;
    course.CourseName = "Elm Links";
    course.ClubId = "9";
    course.City = "springfield";
    course.State = "Ohio";
    course.Country = "United States";
    course.CountryId = 1;
    course.CountryCode = "us";
    return course;
}

}

TEST_CASE("A course is read with its scorecard, and a game takes over its holes and tees")
{
    // Keys are matched whatever their case, as courseId and teeboxName show, and the club's id may
    // be a number although it is kept as text.
    auto const course = Json::Read<Course>(R"({"courseId":12,"CourseName":"North","ClubId":3,"Rating":4.5,
        "Geolocation":{"lat":60.2,"lon":24.9},"ClubTimezone":{"Name":"Europe/Helsinki","Offset":200},
        "Scorecard":{"Holes":[{"HoleNumber":7,"Par":4,"HcpMen":5,"HcpWomen":6,
            "FairwayGps":{"Green":{"lat":1,"lon":2},"Teebox":{"lat":1,"lon":2.1},"IsOfficial":true}}],
        "Teeboxes":[{"Id":31,"RatingMen":72,"SlopeMen":130,"teeboxName":"Yellow"}],
        "DefaultTeeboxId":{"Men":31,"Women":32}}})");
    REQUIRE(!course.HasError());

    auto const gameCourse = GameCourse::FromCourse(course.Value());
    CHECK(gameCourse->Id == 12);
    CHECK(gameCourse->ClubTimezone.Name == "Europe/Helsinki");
    CHECK(gameCourse->GetHole(7).IsValid());
    CHECK(gameCourse->GetHole(7).FairwayGps->IsValid());
    // Asking for a hole that isn't there gives an invalid one, not a failure.
    CHECK_FALSE(gameCourse->GetHole(8).IsValid());
    CHECK(gameCourse->Par() == 4);
    CHECK(gameCourse->GetTeeboxById(31).Name == "Yellow");
    // The tee is rated for men only: it stays in the women's list when the flag is false and drops
    // out when it is true.
    CHECK(gameCourse->GetTeeboxes(Gender::female, false).size() == 1);
    CHECK(gameCourse->GetTeeboxes(Gender::female, true).empty());

    gameCourse->Holes.assign(27, gameCourse->GetHole(7)); // A round has the first 18.
    // 18 × 4 = 72, where all 27 holes would give 108.
    CHECK(gameCourse->Par() == 72);
    CHECK(gameCourse->GetTeeboxes(Gender::other, true).size() == 1);
    CHECK(course.Value().Scorecard->DefaultTeeboxId.GetDefaultTeeboxIdByGender(Gender::female) == 32);

    auto const again = Json::Read<GameCourse>(Json::Write(*gameCourse));
    REQUIRE(!again.HasError());
    CHECK(again.Value() == *gameCourse);
}

TEST_CASE("A course needs a country, a club and to be in use, but not to be official")
{
    auto course = Springfield();
    CHECK(course.IsValid());
    // This flag alone makes an otherwise valid course invalid.
    course.IsDeactivated = true;
    CHECK_FALSE(course.IsValid());
}

TEST_CASE("The place of a course names what is known")
{
    auto course = Springfield();
    CHECK(course.GetLocationString(true) == "Springfield, Ohio, United States");
    CHECK(course.GetLocationString(false) == "Springfield, United States");
    // An empty part goes together with its comma.
    course.City.clear();
    CHECK(course.GetLocationString(false) == "United States");
}

TEST_CASE("The halves of a scorecard go by the places in its list")
{
    CourseScorecard card;
    // A card without holes passes, since no hole lacks its GPS data.
    CHECK(card.HasFairwayGPS());
    for (int i = 0; i < 27; ++i) {
        CourseHole hole{.HoleNumber = i + 1, .Par = i < 9 ? 4 : 5};
        if (i < 18)
            hole.FairwayGps = {.Green = {1, 1}, .Teebox = {2, 2}, .IsOfficial = true};
        card.Holes.push_back(hole);
    }
    // Nine holes of par 4 make 36 and the next nine of par 5 make 45. Holes 19 to 27 count neither
    // here nor for the GPS data, which they don't have.
    CHECK(card.OutPar() == 36);
    CHECK(card.InPar() == 45);
    CHECK(card.HasFairwayGPS());
    card.Holes[0].FairwayGps->IsOfficial = false;
    CHECK_FALSE(card.HasFairwayGPS());
}

TEST_CASE("Distances are those on the ground")
{
    auto course = Springfield();
    // Without a position the distance is the largest float, so the course never seems near.
    CHECK(course.DistanceTo({10, 10}) == FLT_MAX);
    course.Geolocation = {60, 24};
    CHECK(course.DistanceTo({60, 24}) < 10);
    // A degree of latitude is about 111 km. One of longitude shrinks with the cosine of the
    // latitude, which is 0.5 at 60 degrees.
    CHECK(course.DistanceTo({61, 24}) == doctest::Approx(111195).epsilon(0.01));
    CHECK(course.DistanceTo({60, 25}) == doctest::Approx(55600).epsilon(0.01));
}

TEST_CASE("Courses are found by id, name and country")
{
    std::vector const courses{std::make_shared<Course>(Springfield()), CoursePtr()};
    // A blank query gives the list back as it is, with its null entry; the other filters here
    // leave that out.
    CHECK(CourseExtensions::FilterByAll(courses, "  ").size() == 2);
    for (auto const* query : {"123", "ELM", "spring", "united"})
        CHECK(CourseExtensions::FilterByAll(courses, query).size() == 1);
    // An id must match in full, while names match by a part.
    CHECK(CourseExtensions::FilterByAll(courses, "12").empty());
    CHECK(CourseExtensions::FilterByCountry(courses, "united states").size() == 1);
    CHECK(CourseExtensions::FilterByCountry(courses, "united").empty());
    CHECK(CourseExtensions::FilterInvalid(courses).size() == 1);
}

TEST_CASE("Unknown slope rules count as the worldwide one")
{
    for (auto const* text : {"US", "EU", "WHS", "WHS_PHCP"})
        CHECK(SlopeRuleUtils::ConvertToString(SlopeRuleUtils::ConvertToSlopeRule(text)) == text);
    // The case of the letters counts here, so "us" is unknown.
    CHECK(SlopeRuleUtils::ConvertToSlopeRule("us") == SlopeRule::WHS);
}
