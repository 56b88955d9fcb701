#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

enum class CourseDetail { Summary, WithScorecard };

// The course as the catalogue shows it, with its holes and tees when asked for. Refuses courses that don't exist.
JsonObject ShowCourse(Database& database, int64_t courseId, CourseDetail detail);

// What the federations call the club.
std::string ProviderClubId(int64_t clubId);

// The par of a hole of such a course, or 0 when it has no such hole.
int ParOf(JsonObject const& course, int holeNumber);

}
