#pragma once

#include "Backend/Api.h"

namespace Lark::Backend {

// The course as the catalogue shows it, with its holes and tees when asked for. Refuses courses that don't exist.
JsonObject ShowCourse(Database& database, int64_t courseId, bool hasScorecard);

}
