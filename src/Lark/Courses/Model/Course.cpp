/*
 * Answers questions about golf courses and describes their records in member tables. A Course
 * comes from the catalogue and may lack its scorecard; FromCourse copies one into a GameCourse,
 * which carries holes and tees directly. Both look up holes and add up par through the same two
 * helpers. Searching and distances belong to Course alone, and only the search keeps state, a
 * cache of folded names.
 */
#include "Lark/Courses/Model/Course.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <numbers>

#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"
#include "Core/StringExtensions.h"
#include "Core/Folding.h"
#include "Core/Text.h"
#include "Lark/Texts/Globalization.h"

namespace Lark::Courses {

namespace {

// Goes by places in the list, not by hole numbers, and stops at its end: a range that starts
// behind it adds up to 0.
int SumPar(std::vector<CourseHole> const& holes, size_t first, size_t count)
{
    int par = 0;
    for (size_t i = first; i < std::min(holes.size(), first + count); ++i)
        par += holes[i].Par;
    return par;
}

// Goes by the hole's number, as the list may start elsewhere than at 1. The first match counts,
// and a missing hole comes back with Par 0, which its IsValid rejects.
CourseHole FindHole(std::vector<CourseHole> const& holes, int number)
{
    auto const found = std::ranges::find(holes, number, &CourseHole::HoleNumber);
    return found == holes.end() ? CourseHole() : *found;
}

}

int CourseScorecard::OutPar() const { return SumPar(Holes, 0, 9); }

// 0 for a course of nine holes.
int CourseScorecard::InPar() const { return SumPar(Holes, 9, 9); }

bool CourseScorecard::HasFairwayGPS() const
{
    auto const count =
        std::ranges::count_if(Holes, [](auto const& hole) { return hole.FairwayGps && hole.FairwayGps->IsValid(); });
    // 9 holes need 9 valid positions and 18 need 18, while of 27 holes any 18 will do. The cast
    // matches the signed count.
    return count >= std::min<int64_t>(int64_t(Holes.size()), 18);
}

bool Course::IsValid() const
{
    return CourseId >= 1 && !Text::IsBlank(Country) && !Text::IsBlank(CountryCode) && CountryId >= 1
        && !Text::IsBlank(ClubId) && !IsDeactivated;
}

CourseHole Course::GetHole(int holeNumber) const
{
    return Scorecard ? FindHole(Scorecard->Holes, holeNumber) : CourseHole();
}

float Course::Match(std::string_view normalizedQuery) const
{
    // The names are folded once, so a name changed after the first call isn't found. That call
    // writes to the course although the method is const; two threads must not make it at the same
    // time.
    if (!_matcher)
        _matcher.emplace(std::vector{Text::Fold(CourseName), Text::Fold(ClubName), Text::Fold(City)});
    return _matcher->Match(normalizedQuery);
}

float Course::DistanceTo(Maps::Geolocation toLocation) const
{
    // The largest float puts courses without a position last when sorted by distance.
    if (!Geolocation.IsValid())
        return FLT_MAX;

    constexpr double EarthRadius = 6371; // km
    constexpr double Radians = std::numbers::pi / 180;
    double const longitude1 = Geolocation.Longitude * Radians;
    double const latitude1 = Geolocation.Latidute * Radians;
    double const longitude2 = toLocation.Longitude * Radians;
    double const latitude2 = toLocation.Latidute * Radians;

    // The way between the two longitudes along one latitude, as an angle at the earth's centre
    // times its radius. One degree is about 111 km at the equator but only 56 km at latitude 60,
    // so the caller takes the mean of both latitudes.
    auto const eastWest = [&](double latitude) {
        double const sine = std::sin(latitude);
        double const cosine = std::cos(latitude);
        return std::abs(EarthRadius * std::acos(sine * sine + cosine * cosine * std::cos(longitude1 - longitude2)));
    };
    // Of equal places the cosine can come out above 1, whose angle is not a number.
    auto const extent = [](double value) { return std::isnan(value) ? 0.f : float(value); };
    float const x = extent((eastWest(latitude1) + eastWest(latitude2)) / 2);
    // The same formula with equal longitudes, which leaves the difference in latitude.
    float const y = extent(
        EarthRadius * std::acos(std::sin(latitude1) * std::sin(latitude2) + std::cos(latitude1) * std::cos(latitude2)));
    // Joins both ways as the sides of a right-angled triangle, a flat approximation that suits
    // short distances. From km to metres.
    return std::hypot(x, y) * 1000;
}

std::string Course::GetLocationString(bool includeState) const
{
    std::string text;
    // Skips a blank part together with its comma, so a missing state leaves just city and country.
    auto const append = [&text](std::string const& part) {
        if (Text::IsBlank(part))
            return;
        if (!text.empty())
            text += ", ";
        text += part;
    };
    append(StringExtensions::UppercaseFirst(City));
    if (includeState)
        append(State);
    append(Texts::Globalization::ToLocalizedCountry(CountryCode, Country));
    return text;
}

// Counts at most 18 holes, even if the list is longer.
int GameCourse::Par() const { return SumPar(Holes, 0, 18); }

std::vector<Teebox> GameCourse::GetTeeboxes(Gender gender, bool onlyValid) const
{
    // A copy, so that erasing leaves the course its tees. The gender matters only with onlyValid:
    // a tee without a women's rating is then dropped for women.
    auto teeboxes = Teeboxes;
    if (onlyValid)
        std::erase_if(teeboxes, [gender](auto const& teebox) { return !teebox.IsValid(gender); });
    return teeboxes;
}

Teebox GameCourse::GetTeeboxById(int64_t teeboxId) const { return IdExtensions::FindById(Teeboxes, teeboxId); }

CourseHole GameCourse::GetHole(int holeNumber) const { return FindHole(Holes, holeNumber); }

// Copies the values, so later changes to the catalogue's course don't reach a game. Without a
// scorecard the holes and tees stay empty and Par() gives 0.
GameCoursePtr GameCourse::FromCourse(Course const& course)
{
    auto const gameCourse = std::make_shared<GameCourse>();
    gameCourse->Id = course.CourseId;
    gameCourse->Name = course.CourseName;
    gameCourse->ClubName = course.ClubName;
    gameCourse->Geolocation = course.Geolocation;
    gameCourse->ClubTimezone = course.ClubTimezone;
    if (course.Scorecard) {
        gameCourse->Holes = course.Scorecard->Holes;
        gameCourse->Teeboxes = course.Scorecard->Teeboxes;
    }
    return gameCourse;
}

MemberTable const& CourseHole::Members()
{
    static auto const table = MemberTable::Of<CourseHole>({
        Field<&CourseHole::HoleNumber>(),
        Field<&CourseHole::Par>(),
        Field<&CourseHole::HcpMen>(),
        Field<&CourseHole::HcpWomen>(),
        Field<&CourseHole::FairwayGps>(),
    });
    return table;
}

MemberTable const& Teebox::Members()
{
    // Name is the one field here with its own JSON key, teeboxName; renaming that key would break
    // the exchange of tees.
    static auto const table = MemberTable::Of<Teebox>({
        Field<&Teebox::Id>(),
        Field<&Teebox::RatingMen>(),
        Field<&Teebox::RatingWomen>(),
        Field<&Teebox::SlopeMen>(),
        Field<&Teebox::SlopeWomen>(),
        Field<&Teebox::Name>().Json("teeboxName"),
    });
    return table;
}

MemberTable const& GenderTeebox::Members()
{
    static auto const table = MemberTable::Of<GenderTeebox>({
        Field<&GenderTeebox::Men>(),
        Field<&GenderTeebox::Women>(),
    });
    return table;
}

MemberTable const& CourseScorecard::Members()
{
    // The par sums are left out, as they are computed from Holes.
    static auto const table = MemberTable::Of<CourseScorecard>({
        Field<&CourseScorecard::Holes>(),
        Field<&CourseScorecard::Teeboxes>(),
        Field<&CourseScorecard::DefaultTeeboxId>(),
    });
    return table;
}

MemberTable const& Course::Members()
{
    // The search cache _matcher is left out; it can be made again from the names.
    static auto const table = MemberTable::Of<Course>({
        Field<&Course::CourseId>(),
        Field<&Course::CourseName>(),
        Field<&Course::ClubId>(),
        Field<&Course::ClubName>(),
        Field<&Course::City>(),
        Field<&Course::State>(),
        Field<&Course::Country>(),
        Field<&Course::CountryId>(),
        Field<&Course::CountryCode>(),
        Field<&Course::Rating>(),
        Field<&Course::Par>(),
        Field<&Course::Holes>(),
        Field<&Course::IsOfficial>(),
        Field<&Course::IsDeactivated>(),
        Field<&Course::Geolocation>(),
        Field<&Course::Scorecard>(),
        Field<&Course::ClubTimezone>(),
    });
    return table;
}

MemberTable const& GameCourse::Members()
{
    static auto const table = MemberTable::Of<GameCourse>({
        Field<&GameCourse::Id>(),
        Field<&GameCourse::Name>(),
        Field<&GameCourse::ClubName>(),
        Field<&GameCourse::Geolocation>(),
        Field<&GameCourse::Holes>(),
        Field<&GameCourse::Teeboxes>(),
        Field<&GameCourse::ClubTimezone>(),
    });
    return table;
}

MemberTable const& ProviderClubMapping::Members()
{
    static auto const table = MemberTable::Of<ProviderClubMapping>({
        Field<&ProviderClubMapping::ClubId>(),
        Field<&ProviderClubMapping::ProviderClubId>(),
    });
    return table;
}

}
