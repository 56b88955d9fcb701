#pragma once

#include <memory>
#include <string>

#include "Core/DateTime.h"

namespace Lark::Courses {
struct Course;
}

namespace Lark::Statistics {

// Which rounds statistics cover.
struct StatsFilter {
    std::shared_ptr<Courses::Course const> Course; // Null for all courses.
    int Rounds = 0;     // The last so many. 0 for all, -1 when a season was chosen instead.
    int Holes = 0;      // 9, 18, or 0 for both.
    DateTime StartDate; // The default for no limit.
    DateTime EndDate;   // The first day that doesn't count.
    bool IsForDuel = false; // Without private rounds, so that both golfers read the same winner.

    bool IsValid() const; // Whether anything is set.
    // Whether it is one of the quick choices: the last 5 rounds, the last 20, or this season.
    bool IsDefaultType() const;
    void SetSeason(int season); // A year. Below 1 it clears the dates.

    std::string ToFilterString() const; // For the server: "course_id:123 take:20 ".
};

}
