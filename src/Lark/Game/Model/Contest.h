#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Core/Record.h"

// Contests on single holes, beside the formats of a round.
namespace Lark::Game {

enum class ContestType { None = 0, ClosestToPin = 1, LongestDrive = 2, StraightestDrive = 3 };

EnumNames const& NamesOf(ContestType); // They are the terms of the display names, too.

// What is played for on a hole.
struct Contest {
    ContestType Type = ContestType::None;
    bool IsMeasured = false;
};

// On which holes of a round they are held.
struct ContestConfig {
    std::vector<int> ClosestToPin;
    std::vector<int> LongestDrive;
    std::vector<int> StraightestDrive;
    bool MeasureResultsClosestToPin = true; // Otherwise the players name the winner.
    bool MeasureResultsLongestDrive = false;
    bool MeasureResultsStraightestDrive = false;

    Contest GetByHole(int hole) const;
    std::vector<int> const& GetHoles(ContestType type) const;
    bool HasContests() const;
    bool HasContest(ContestType type) const { return !GetHoles(type).empty(); }
    bool IsMeasured(ContestType type) const;
    // All three types in the order of the enumeration, each with its first hole or -1.
    std::vector<std::pair<ContestType, int>> GetContestTypesOrdered() const;
    void Reset() { *this = {}; }
    void SortConfigHoles();

    static MemberTable const& Members();
};

struct ContestResult {
    int64_t RoundId = 0;
    int HoleNumber = 0;
    int64_t PlayerId = 0;
    ContestType Type = ContestType::None; // What it is a result of. None for older results: of any.
    double Value = 0; // Inches; where nothing is measured, the server time of the claim in Unix seconds.
    bool IsDeleted = false; // Withdrawn.
    std::string Position; // Only in standings.
    bool IsDirty = false; // Not sent yet.
    int64_t Change = 0; // As in HoleScore.

    bool IsValid() const { return RoundId != 0 && HoleNumber != 0 && PlayerId != 0; }

    static MemberTable const& Members();
};

}
