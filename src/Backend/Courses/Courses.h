#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

enum class CourseDetail { Summary, WithScorecard };

// The course as the catalogue shows it, with its holes and tees when asked for. Refuses courses that don't exist.
JsonObject ShowCourse(Database& database, int64_t courseId, CourseDetail detail);

// With its scorecard, as it was at that time.
JsonObject ShowCourseAt(Database& database, int64_t courseId, int64_t time);

// The time by the clock of a club, from the time zone in its record or a course's: "2027-01-01T08:00:00+11:00". A round
// belongs to the day, month and year that its text begins with. Without a zone it is UTC.
std::string ToClubTime(Json const& zone, int64_t time);

// Now by the clock of the golfer's home club, or without one, of the club that the last round was played at.
std::string ShowLocalTime(Database& database, int64_t userId);

// What the federations call the club.
std::string ProviderClubId(int64_t clubId);

// Where a golfer has played a round, or says so.
struct PlayedPlaces {
    int64_t Courses = 0;
    int64_t Countries = 0;
};
PlayedPlaces CountPlayedPlaces(Database& database, int64_t userId);

// After its reviews have changed: the catalogue shows the average, and clients fetch the courses that have changed.
void PublishRating(Database& database, int64_t courseId);

// The par of a hole of such a course, or 0 when it has no such hole.
int ParOf(JsonObject const& course, int holeNumber);

}
