/*
 * Holds a club with its place, time zone and, if they were requested, its courses.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Courses/Course.h"
#include "Lark/Shell/Timezone.h"

namespace Lark::Courses {

struct ClubObject {
    std::string ClubId;
    std::string ClubName;
    std::string Url;
    std::string City;
    std::string Country;
    int64_t CountryId = 0;
    std::string CountryCode;
    Shell::Timezone Timezone;
    // An empty list differs from none: the courses were asked for and there are none.
    std::optional<std::vector<CoursePtr>> Courses; // None where only the club was asked for.

    static MemberTable const& Members();
};

using ClubObjectPtr = std::shared_ptr<ClubObject>;

}
