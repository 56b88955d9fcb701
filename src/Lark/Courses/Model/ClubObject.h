/*
 * Holds a club with its place, time zone and, if fetched, its courses.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Core/Timezone.h"
#include "Lark/Courses/Model/Course.h"

namespace Lark::Courses {

struct ClubObject {
    std::string ClubId;
    std::string ClubName;
    std::string Url;
    std::string City;
    std::string Country;
    int64_t CountryId = 0;
    std::string CountryCode;
    Timezone Timezone;
    // Test it before use: an empty list means a club without courses, not one whose courses are
    // unknown.
    std::optional<std::vector<CoursePtr>> Courses; // Missing when only the club was fetched.

    static MemberTable const& Members();
};

using ClubObjectPtr = std::shared_ptr<ClubObject>;

}
