/*
 * Looks over the whole catalogue of clubs and courses as a golfer would see it: pages without gaps
 * or repeats, believable cards, and grounds that fit the map. Positions become metres on a flat
 * plane around the club house, held as complex numbers, so that distances and crossings of holes
 * are short sums. The atlas then tells whether a club with all its holes lies within its country.
 * The last tests cover searching, marks on courses and the pages of reviews.
 */
#include <algorithm>
#include <cmath>
#include <complex>
#include <map>
#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Courses/Land.h"
#include "Backend/TestServer.h"
#include "Backend/Server.h"

using namespace Lark::Backend;

namespace {

// Treats the earth as flat, which is close enough over the length of a hole. A degree of longitude
// shrinks with the cosine of the latitude: at 60 degrees north it is half as long as one of
// latitude.
double Metres(Json const& from, Json const& to)
{
    double const north = (Real(to, "lat") - Real(from, "lat")) * 111320;
    double const east = (Real(to, "lon") - Real(from, "lon")) * 111320 * std::cos(Real(from, "lat") * 3.14159265 / 180);
    return std::hypot(north, east);
}

Place ToPlace(Json const& point) { return {Real(point, "lat"), Real(point, "lon")}; }

// From tee to green, in metres from a place nearby.
struct Line {
    // The real part points east and the imaginary part north.
    std::complex<double> Tee, Green;

    Line(Json const& hole, Place const& origin)
    {
        auto const read = [&](char const* name) {
            Place const place = ToPlace(Member(hole, name));
            return std::complex((place.Longitude - origin.Longitude) * origin.MetresPerLongitude(),
                (place.Latitude - origin.Latitude) * MetresPerDegree);
        };
        Tee = read("Teebox");
        Green = read("Green");
    }
    // Turned and scaled so that the tee is at 0 and the green at 1.
    std::complex<double> Relative(std::complex<double> point) const { return (point - Tee) / (Green - Tee); }
    // The real part of the relative point runs along the hole, and clamping it gives the nearest
    // spot between tee and green. On a hole of 300 metres, a point at 0.5+0.1i is 30 metres away,
    // and one at 1.2 is 60 metres beyond the green. Tee and green must differ, as their distance
    // is divided by.
    double DistanceTo(std::complex<double> point) const
    {
        return std::abs(Relative(point) - std::clamp(Relative(point).real(), 0.0, 1.0)) * std::abs(Green - Tee);
    }
    // The sign of the imaginary part tells the side of the line. The product is negative when the
    // other's tee and green lie on opposite sides, and a point exactly on the line doesn't count.
    bool Separates(Line const& other) const { return Relative(other.Tee).imag() * Relative(other.Green).imag() < 0; }
    double DistanceTo(Line const& other) const
    {
        // Two holes cross if each separates the ends of the other. One alone isn't enough, as it
        // looks at the endless line. If they don't cross, the shortest way between them starts at
        // a tee or a green, so four distances suffice.
        if (Separates(other) && other.Separates(*this))
            return 0;
        return std::min(
            {DistanceTo(other.Tee), DistanceTo(other.Green), other.DistanceTo(Tee), other.DistanceTo(Green)});
    }
};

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
        // A course that came on two pages would already be in the set, and insert would say so.
        for (Json const& course : page.Data.as_array())
            CHECK(ids.insert(Integer(course, "CourseId")).second);
        CHECK(!Text(page.Paging, "Next").empty());
        cursor = Text(page.Paging, "Next");
        // An empty page is the sign to stop, since even that one has a cursor, as was just
        // checked.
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
            // Odd numbers belong to the first nine holes and even ones to the second.
            CHECK(index % 2 == (i < 9 ? 1 : 0));
            indexes.insert(index);
            indexesWomen.insert(Integer(holes[i], "HcpWomen"));
        }
        CHECK(indexes.size() == holes.size());
        // Women may have another order, but with the same numbers.
        CHECK(indexesWomen == indexes);
        CHECK(*indexes.rbegin() <= 18);

        // From every green it is a short walk to the next tee.
        for (size_t i = 0; i < holes.size() && !Member(holes[i], "FairwayGps").is_null(); ++i) {
            Json const& hole = Member(holes[i], "FairwayGps");
            double const length = Metres(Member(hole, "Teebox"), Member(hole, "Green"));
            CHECK(length > 110);
            CHECK(length < 550);
            // The ninth and the eighteenth hole have no next tee to be near, and after the last
            // there is no next hole to read. They have to end close to the club house.
            if (i % 9 != 8)
                CHECK(Metres(Member(hole, "Green"), Member(Member(holes[i + 1], "FairwayGps"), "Teebox")) < 90);
            else
                CHECK(Metres(Member(hole, "Green"), Member(course, "Geolocation")) < 250);
        }

        // Brings shorter courses to 18 holes, as the ratings below: a par of 36 on nine holes
        // becomes 72.
        double const par = std::stod(Text(course, "Par")) * 18 / double(holes.size());
        for (Json const& tee : List(scorecard, "Teeboxes")) {
            for (char const* who : {"Men", "Women"}) {
                double const rating = Real(tee, std::string("Rating") + who) * 18 / double(holes.size());
                int64_t const slope = Integer(tee, std::string("Slope") + who);
                // A tee that isn't rated for men or for women has 0 for both numbers, never for
                // just one.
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

TEST_CASE("The atlas tells land from sea and from the next country")
{
    // The second number given to Holds is a distance in metres that has to fit around the place,
    // and 0 asks about the place alone.
    Outline const sweden = Land(FindWorldFolder()).Country("Sweden");
    CHECK(sweden.Holds({59.27, 15.21}, 1500));   // Örebro.
    CHECK(sweden.Holds({57.50, 18.50}, 1500));   // On Gotland.
    CHECK(!sweden.Holds({57.50, 18.50}, 40000)); // The island isn't that wide.
    CHECK(!sweden.Holds({57.50, 17.50}, 0));     // The sea to the west of it.
    CHECK(!sweden.Holds({59.91, 10.75}, 0));     // Oslo.
}

TEST_CASE("Every club stands on land, and its holes lie side by side without meeting")
{
    TestClient const client(SharedServer().ApiRoot());
    Land const land(FindWorldFolder());
    // Keeps each outline once it has been read, since many clubs share a country.
    std::map<std::string, Outline> countries;
    std::vector<std::pair<Place, double>> grounds; // Club houses, and how far their holes reach.
    Json const clubs = client.Get("2/clubs?limit=1000").Data;
    REQUIRE(clubs.as_array().size() > 200);
    for (Json const& listed : clubs.as_array()) {
        if (Text(listed, "ClubId") == "-1")
            continue;
        CAPTURE(Text(listed, "ClubName"));
        // A copy, as the answer it is taken from is gone after this line.
        JsonArray const courses = List(Json(client.Get("2/club/" + Text(listed, "ClubId")).Data), "Courses");
        Place const clubHouse = ToPlace(Member(courses.at(0), "Geolocation"));
        std::vector<Line> holes;
        for (Json const& course : courses) {
            Json const card =
                client.Get("2/course/" + std::to_string(Integer(course, "CourseId")) + "?scorecard=True").Data;
            for (Json const& hole : List(card.at("Scorecard"), "Holes")) {
                // The club house is the origin, so the size of a position below is its distance
                // from there.
                if (!Member(hole, "FairwayGps").is_null())
                    holes.emplace_back(Member(hole, "FairwayGps"), clubHouse);
            }
        }

        double reach = 0, narrowest = 1000;
        size_t withNeighbour = 0;
        for (Line const& hole : holes) {
            reach = std::max({reach, std::abs(hole.Tee), std::abs(hole.Green)});
            double beside = 1000;
            for (Line const& other : holes) {
                if (&other == &hole)
                    continue;
                // Holes lie in one vector, so comparing addresses takes each pair once.
                if (&other < &hole)
                    narrowest = std::min(narrowest, hole.DistanceTo(other));
                // Measures from the middle of this hole to the nearest other one. This isn't the
                // same both ways, so it needs both turns of a pair.
                beside = std::min(beside, other.DistanceTo((hole.Tee + hole.Green) / 2.0));
            }
            withNeighbour += beside < 90;
        }
        CHECK(narrowest > 30);
        // Seven of nine holes need a neighbour. With 18 holes that is 14, as 14 * 9 = 126 = 18 *
        // 7.
        CHECK(withNeighbour * 9 >= holes.size() * 7);

        // The atlas has its own name for this country.
        std::string const country =
            Text(listed, "CountryCode") == "US" ? "United States of America" : Text(listed, "Country");
        if (!countries.contains(country))
            countries[country] = land.Country(country);
        // A circle around the club house that takes in the furthest tee and green has to lie
        // within the country.
        CHECK(countries[country].Holds(clubHouse, reach));
        // Two circles keep apart when their centres are further from each other than both radii
        // together. The club joins the list after this check, or it would meet itself.
        CHECK(std::ranges::all_of(
            grounds, [&](auto const& other) { return Distance(clubHouse, other.first) > reach + other.second; }));
        grounds.emplace_back(clubHouse, reach);
    }
}

TEST_CASE("Clubs are found in any letter case, and marks of courses are kept")
{
    TestClient const client = NewGolfer();
    // The name is in capitals, with its Ö percent-encoded as UTF-8, so ignoring the case of plain
    // letters alone wouldn't do.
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
    // Even a friend who asks for the courses that aren't favourites gets nothing, although the
    // course is tagged as well.
    CHECK(NewFriendOf({client})
            .Get("2/user/" + std::to_string(client.UserId) + "/courses?favorites=false")
            .Data.as_array()
            .empty());

    // The course has two marks, and both have to go before the list is empty.
    client.Send("DELETE", "2/user/me/favorite/c/" + course);
    client.Send("DELETE", "2/user/me/course/" + course + "/tag/wished");
    CHECK(client.Get("2/user/me/courses?favorites=true").Data.as_array().empty());
}

TEST_CASE("The next page of reviews goes on after the last one, whatever was written meanwhile")
{
    std::vector<TestClient> golfers;
    // Each review comes from a new golfer, who is kept so that the authors on the pages can be
    // checked later.
    auto const review = [&](char const* body) {
        golfers.push_back(NewGolfer());
        CHECK(golfers.back().Send("PUT", "3/user/me/course/1201/review", body).Status == 200);
    };
    for (char const* const body : {R"({"overall":5})", R"({"overall":4,"comment":"Fast greens"})", R"({"overall":3})"})
        review(body);
    for (char const* const sort : {"latest", "written"}) {
        auto const path = fmt::format("3/course/1201/reviews?sort={}&limit=2", sort);
        std::set<int64_t> authors;
        // Notes the authors of a page, fails on one who was there before, and returns the cursor
        // of the next page.
        auto const add = [&](TestAnswer const& page) {
            for (Json const& each : ToList(page.Data))
                CHECK(authors.insert(Integer(Member(each, "Author"), "Id")).second);
            return Text(page.Paging, "Next");
        };
        // Counts those who had written before the first page was read: three in the first turn,
        // four in the second.
        auto const known = golfers.size();
        auto next = add(golfers[0].Get(path));
        // Comes between two pages. If pages were counted from the top, a new review there would
        // push the others down, and the last author of the first page would come again on the
        // second.
        review(R"({"overall":1,"comment":"Wet"})");
        while (!next.empty())
            next = add(golfers[0].Get(path + "&cursor=" + next));
        // The review written meanwhile may or may not appear, but none of the earlier ones may be
        // missing.
        for (size_t i = 0; i < known; ++i)
            CHECK(authors.contains(golfers[i].UserId));
    }
}
