#include <cmath>
#include <set>

#include <doctest/doctest.h>

#include "Backend/TestServer.h"
#include "Backend/Server.h"

using namespace Lark::Backend;

namespace {

double Metres(Json const& from, Json const& to)
{
    double const north = (Real(to, "lat") - Real(from, "lat")) * 111320;
    double const east = (Real(to, "lon") - Real(from, "lon")) * 111320 * std::cos(Real(from, "lat") * 3.14159265 / 180);
    return std::hypot(north, east);
}

}

TEST_CASE("The catalogue ends with a cursor that gives nothing until a course changes")
{
    TestClient const client(SharedServer().ApiRoot());
    std::set<int64_t> ids;
    std::string cursor;
    while (true) {
        TestAnswer const page =
            client.Get("2/courses?limit=100&requireCourseVersion=True" + (cursor.empty() ? "" : "&cursor=" + cursor));
        REQUIRE(page.Status == 200);
        for (Json const& course : page.Data.as_array())
            CHECK(ids.insert(Integer(course, "CourseId")).second);
        CHECK(!Text(page.Paging, "Next").empty());
        cursor = Text(page.Paging, "Next");
        if (page.Data.as_array().empty())
            break;
    }
    CHECK(ids.size() > 280);
}

TEST_CASE("Every course has a card and tees that golfers would believe")
{
    TestClient const client(SharedServer().ApiRoot());
    std::set<std::string> names;
    Json const courses = client.Get("2/courses?limit=1000").Data;
    for (Json const& listed : courses.as_array()) {
        Json const course =
            client.Get("2/course/" + std::to_string(Integer(listed, "CourseId")) + "?scorecard=True").Data;
        CAPTURE(Text(course, "CourseName"));
        CHECK(names.insert(Text(course, "ClubName") + "/" + Text(course, "CourseName")).second);
        CHECK(Integer(course, "CountryId") > 0);

        Json const scorecard = Member(course, "Scorecard");
        JsonArray const& holes = List(scorecard, "Holes");
        CHECK(std::to_string(holes.size()) == Text(course, "Holes"));
        std::set<int64_t> indexes, indexesWomen;
        for (size_t i = 0; i < holes.size(); ++i) {
            int64_t const index = Integer(holes[i], "HcpMen");
            CHECK(index % 2 == (i < 9 ? 1 : 0));
            indexes.insert(index);
            indexesWomen.insert(Integer(holes[i], "HcpWomen"));
        }
        CHECK(indexes.size() == holes.size());
        CHECK(indexesWomen == indexes);
        CHECK(*indexes.rbegin() <= 18);

        // From every green it is a short walk to the next tee.
        for (size_t i = 0; i < holes.size() && !Member(holes[i], "FairwayGps").is_null(); ++i) {
            Json const& hole = Member(holes[i], "FairwayGps");
            double const length = Metres(Member(hole, "Teebox"), Member(hole, "Green"));
            CHECK(length > 110);
            CHECK(length < 550);
            if (i % 9 != 8)
                CHECK(Metres(Member(hole, "Green"), Member(Member(holes[i + 1], "FairwayGps"), "Teebox")) < 90);
            else
                CHECK(Metres(Member(hole, "Green"), Member(course, "Geolocation")) < 250);
        }

        double const par = std::stod(Text(course, "Par")) * 18 / double(holes.size());
        for (Json const& tee : List(scorecard, "Teeboxes")) {
            for (char const* who : {"Men", "Women"}) {
                double const rating = Real(tee, std::string("Rating") + who) * 18 / double(holes.size());
                int64_t const slope = Integer(tee, std::string("Slope") + who);
                CHECK((rating == 0) == (slope == 0));
                if (slope != 0) {
                    CHECK(std::abs(rating - par) < 9);
                    CHECK(slope >= 80);
                    CHECK(slope <= 155);
                }
            }
        }
    }
}

TEST_CASE("Clubs are found in any letter case, and marks of courses are kept")
{
    TestClient const client = NewGolfer();
    Json const clubs = client.Get("2/clubs?name=BJ%C3%96RK&countryId=204&limit=200").Data;
    REQUIRE(!clubs.as_array().empty());
    Json const club = client.Get("2/club/" + Text(clubs.at(0), "ClubId")).Data;
    std::string const course = std::to_string(Integer(List(club, "Courses").at(0), "CourseId"));

    CHECK(client.Send("PUT", "2/user/me/favorite/c/" + course).Status == 200);
    CHECK(client.Send("PUT", "2/user/me/course/" + course + "/tag/wished").Status == 200);
    Json const marks = client.Get("2/user/me/courses?favorites=true").Data;
    REQUIRE(marks.as_array().size() == 1);
    CHECK(Flag(marks.at(0), "IsFavorite"));
    CHECK(Flag(marks.at(0), "TaggedWished"));
    CHECK(NewGolfer()
            .Get("2/user/" + std::to_string(client.UserId) + "/courses?favorites=false")
            .Data.as_array()
            .empty());

    client.Send("DELETE", "2/user/me/favorite/c/" + course);
    client.Send("DELETE", "2/user/me/course/" + course + "/tag/wished");
    CHECK(client.Get("2/user/me/courses?favorites=true").Data.as_array().empty());
}
