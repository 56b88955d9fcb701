#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"
#include "Core/SearchUtils.h"
#include "Lark/Base/Gender.h"
#include "Core/Timezone.h"
#include "Lark/Maps/Model/Geolocation.h"

// Golf courses, in the catalogue and in games. Where a value depends on gender, women use the women's and everybody
// else the men's.
namespace Lark::Courses {

struct CourseHole {
    int HoleNumber = 0;
    int Par = 0;
    int HcpMen = 0; // Stroke index: 1 is the hardest hole.
    int HcpWomen = 0;
    std::optional<Maps::FairwayGPS> FairwayGps; // Nullopt while no positions are known.

    bool IsValid() const { return Par != 0 && HcpMen != 0 && HcpWomen != 0; }
    // Many clubs have only one for everybody.
    int GetStrokeIndex(Gender gender) const { return gender == Gender::female && HcpWomen != 0 ? HcpWomen : HcpMen; }

    friend bool operator==(CourseHole const&, CourseHole const&) = default;

    static MemberTable const& Members();
};

struct Teebox {
    int64_t Id = 0;
    double RatingMen = 0;
    double RatingWomen = 0;
    int SlopeMen = 0;
    int SlopeWomen = 0;
    std::string Name;

    bool IsValid(Gender gender) const { return GetRating(gender) > 0 && GetSlope(gender) > 0; }
    double GetRating(Gender gender) const { return gender == Gender::female ? RatingWomen : RatingMen; }
    int GetSlope(Gender gender) const { return gender == Gender::female ? SlopeWomen : SlopeMen; }

    friend bool operator==(Teebox const&, Teebox const&) = default;

    static MemberTable const& Members();
};

// The default tees for the players of a course or round.
struct GenderTeebox {
    int64_t Men = 0;
    int64_t Women = 0;

    int64_t GetDefaultTeeboxIdByGender(Gender gender) const { return gender == Gender::female ? Women : Men; }

    friend bool operator==(GenderTeebox const&, GenderTeebox const&) = default;

    static MemberTable const& Members();
};

struct CourseScorecard {
    std::vector<CourseHole> Holes;
    std::vector<Teebox> Teeboxes;
    GenderTeebox DefaultTeeboxId;

    int OutPar() const; // Of the first nine in the list, whatever their numbers.
    int InPar() const; // Of the next nine.
    bool HasFairwayGPS() const; // For 18 holes, or all of a shorter course.

    static MemberTable const& Members();
};

// A course of the catalogue.
struct Course {
    int64_t CourseId = 0;
    std::string CourseName;
    std::string ClubId;
    std::string ClubName;
    std::string City;
    std::string State;
    std::string Country;
    int64_t CountryId = 0;
    std::string CountryCode;
    float Rating = 0; // Stars, on average.
    std::string Par;
    std::string Holes; // How many.
    bool IsOfficial = false;
    bool IsDeactivated = false; // Withdrawn.
    Maps::Geolocation Geolocation;
    std::optional<CourseScorecard> Scorecard; // Only when it was asked for.
    Timezone ClubTimezone;

    bool IsValid() const;
    CourseHole GetHole(int holeNumber) const; // All 0 when there is none.

    // How many of the names of course, club and city contain the query, which must be folded (Core/Folding.h); 1 for
    // an empty query. The names are cached at the first call.
    float Match(std::string_view normalizedQuery) const;
    // In metres. FLT_MAX for a course without a position.
    float DistanceTo(Maps::Geolocation toLocation) const;
    // "Springfield, Ohio, United States"
    std::string GetLocationString(bool includeState) const;

    static MemberTable const& Members();

private:
    mutable std::optional<SearchUtils::Matcher> _matcher; // Made at the first search.
};

using CoursePtr = std::shared_ptr<Course>;

// A course as a game carries it.
struct GameCourse {
    int64_t Id = 0;
    std::string Name;
    std::string ClubName;
    Maps::Geolocation Geolocation;
    std::vector<CourseHole> Holes;
    std::vector<Teebox> Teeboxes;
    Timezone ClubTimezone;

    int Par() const;
    std::vector<Teebox> GetTeeboxes(Gender gender, bool onlyValid) const;
    Teebox GetTeeboxById(int64_t teeboxId) const; // All 0 when there is none.
    CourseHole GetHole(int holeNumber) const; // All 0 when there is none.

    static std::shared_ptr<GameCourse> FromCourse(Course const& course);

    friend bool operator==(GameCourse const&, GameCourse const&) = default;

    static MemberTable const& Members();
};

using GameCoursePtr = std::shared_ptr<GameCourse>;

// Maps one of our clubs to the same club at a handicap federation.
struct ProviderClubMapping {
    std::string ClubId;
    std::string ProviderClubId;

    static MemberTable const& Members();
};

}
