#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Base/Gender.h"

// What a federation knows about a member. Handicaps and differentials have the stored sign: 18 is -18.
namespace Lark::Handicaps {

struct WHSMembershipData {
    std::string Name;
    Lark::Gender Gender = Lark::Gender::unknown;
    DateTime Birthday; // Default: the federation gave none.
    std::string HomeClubId; // The federation's id, not Lark's.
    std::string HomeClubName;
    std::string MemberId;

    static MemberTable const& Members();
};

struct WHSHandicapData {
    std::optional<float> Hcp;
    std::optional<float> HcpLowest; // Of the season.

    std::string CurrentHcp() const; // "-" without a value, like the next.
    std::string SeasonLowestHcp() const;
    float CurrentHcpAsFloat() const; // As shown: to one decimal, within the range of handicaps. 0 without a value.

    static MemberTable const& Members();
};

struct WHSHoleScore {
    int HoleNumber = 0;
    int Points = 0;
    int Hcp = 0; // The stroke index.
    int Par = 0;
    int Strokes = 0;

    static MemberTable const& Members();
};

struct WHSAdjustment {
    int Adjustment = 0;

    static MemberTable const& Members();
};

struct WHSClub {
    std::string Id;
    std::string Name;

    bool IsValid() const;

    static MemberTable const& Members();
};

struct WHSCourse {
    std::string Name;

    static MemberTable const& Members();
};

struct WHSTeeBox {
    std::string Name;
    float Rating = 0;
    int Slope = 0;

    static MemberTable const& Members();
};

struct WHSTeeTime {
    DateTime Time;

    static MemberTable const& Members();
};

struct WHSRound {
    bool IsUsedInCalculation = false; // It counts for the current handicap.
    int Points = 0;
    int Score = 0;
    int Pcc = 0; // The adjustment for the playing conditions.
    std::string Id;
    int HolesPlayed = 0;
    std::vector<WHSHoleScore> HoleScores;
    WHSClub Club;
    WHSCourse Course;
    std::vector<WHSAdjustment> Adjustments;
    std::optional<float> PlayingHcp;
    std::optional<float> HCPOld; // Before the round.
    std::optional<float> HCPNew;
    float ScoreDifferential = 0;
    WHSTeeTime TeeTime;
    WHSTeeBox TeeBox;
    bool IsPartial = false; // The record lacks details: fetch the round by its id.

    // A missing value is shown as 0.
    std::string HandicapBeforeRoundFormatted() const;
    std::string PlayingHandicapFormatted() const;
    std::string HandicapAfterRoundFormatted() const;
    std::string ScoreDifferentialFormatted() const;

    static MemberTable const& Members();
};

}
