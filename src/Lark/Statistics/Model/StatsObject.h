/*
 * Holds one record of golf statistics as optional fields, under a heading that says what it
 * covers. StatsList finds a record by that heading, and the comparison and the cards read the
 * figures. An empty optional compares as less than any number, so a test such as StrokesLow > 0
 * also rules out a missing figure, while a plain test for presence lets 0 through.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Record.h"

namespace Lark::Statistics {

// Says what a record of statistics covers.
struct StatGroup {
    // Compared with the names of StatsListType, letter for letter.
    std::string Type;  // "all", "last" or "season".
    // Text, even where it is a number. StatsList::GetSeasons passes over season records that have
    // "0" here.
    std::string Group; // The number of last rounds, the year, or the month.
    std::string Path;  // "hole/7" for one hole of a course.

    std::string GetMonth() const; // "--" without a group.

    static MemberTable const& Members();
};

// Figures that the server has worked out. One that is missing has no value. Rates go from 0 to 1, and results against
// par are averages.
struct StatsObject : StatGroup {
    // Rounds, score and time
    std::optional<int> RoundsPlayed;
    std::optional<int> ValidRoundsPlayed;
    std::optional<float> ToParPerHole;
    // Head2Head names a winner for this and StrokesPerRound only if both golfers have the same
    // HolesPerRound.
    std::optional<float> ToParPerRound;
    std::optional<float> StrokesPerRound;
    std::optional<float> StrokesPerHole;
    std::optional<int> Strokes;
    std::optional<int> StrokesHigh;
    std::optional<int> StrokesLow;
    // The BestScore card links to this round, but only if StrokesLow is above 0.
    std::optional<int64_t> StrokesLow_RoundId;
    std::optional<int64_t> TimePlayed; // Seconds.
    std::optional<float> TimePlayedPerValidRound;
    std::optional<float> Par3ToPar;
    std::optional<float> Par4ToPar;
    std::optional<float> Par5ToPar;

    // Holes, by their result
    std::optional<int> HolesPlayed;
    std::optional<int> HoleInOnes;
    std::optional<int> BetterThanEagles;
    // Head2Head shows this and the counts down to TripleBogeysOrWorse as 0 when they are missing.
    std::optional<int> Eagles;
    std::optional<int> Birdies;
    std::optional<int> Pars;
    std::optional<int> Bogeys;
    std::optional<int> DoubleBogeys;
    std::optional<int> TripleBogeysOrWorse;
    std::optional<int> NoResults;

    // Fairways
    std::optional<int> FairwayEntries;
    // Head2Head divides each miss by the sum of hits and both misses, so it needs all three: one
    // that is missing leaves both shares without a value.
    std::optional<int> FairwayHits;
    std::optional<float> FairwayHitToPar;
    std::optional<float> FairwayMissToPar;
    std::optional<int> FairwayMissLefts;
    std::optional<int> FairwayMissRights;
    // When it is missing, Head2Head reads it as 0 if FairwayEntries is above 0, and otherwise as
    // no value.
    std::optional<float> FairwayHitRate;

    // Putting
    std::optional<float> PuttsPerRound;
    std::optional<float> PuttsPerHole;
    std::optional<int> HolesWithNoPutts;
    std::optional<int> HolesWith1Putt;
    std::optional<int> HolesWith2Putts;
    std::optional<int> HolesWith3Putts;
    std::optional<int> HolesWithOver3Putts;
    std::optional<float> Par3PuttsPerHole;
    std::optional<float> Par4PuttsPerHole;
    std::optional<float> Par5PuttsPerHole;
    std::optional<float> PuttsPerHoleWithGIR;
    std::optional<float> PuttsPerHoleWithoutGIR;

    // By the length of the first putt, in the ranges of StatsAPI::PuttLengthMetric
    std::optional<float> Range1OnePuttRate;
    std::optional<float> Range2OnePuttRate;
    std::optional<float> Range3OnePuttRate;
    std::optional<float> Range4OnePuttRate;
    std::optional<float> Range5OnePuttRate;
    std::optional<float> Range1TwoPuttRate;
    std::optional<float> Range2TwoPuttRate;
    std::optional<float> Range3TwoPuttRate;
    std::optional<float> Range4TwoPuttRate;
    std::optional<float> Range5TwoPuttRate;
    std::optional<float> Range1ThreePuttRate;
    std::optional<float> Range2ThreePuttRate;
    std::optional<float> Range3ThreePuttRate;
    std::optional<float> Range4ThreePuttRate;
    std::optional<float> Range5ThreePuttRate;
    std::optional<float> Range1OverThreePuttRate;
    std::optional<float> Range2OverThreePuttRate;
    std::optional<float> Range3OverThreePuttRate;
    std::optional<float> Range4OverThreePuttRate;
    std::optional<float> Range5OverThreePuttRate;
    std::optional<float> Range1GreenHitRate;
    std::optional<float> Range2GreenHitRate;
    std::optional<float> Range3GreenHitRate;
    std::optional<float> Range4GreenHitRate;
    std::optional<float> Range5GreenHitRate;
    std::optional<float> Range1GreenMissRate;
    std::optional<float> Range2GreenMissRate;
    std::optional<float> Range3GreenMissRate;
    std::optional<float> Range4GreenMissRate;
    std::optional<float> Range5GreenMissRate;

    // Greens in regulation
    std::optional<int> GIRs;
    std::optional<int> NoGIRs;
    std::optional<float> GIRsPerRound;
    std::optional<float> Par3GIRRate;
    std::optional<float> Par4GIRRate;
    std::optional<float> Par5GIRRate;
    std::optional<float> GIRWithFairwayHitRate;
    std::optional<float> GIRWithFairwayMissRate;
    std::optional<float> GIRToPar;
    std::optional<float> NoGIRToPar;
    std::optional<float> GIRRate;
    // Head2Head treats the four directions as one group: if any is above 0, those that are missing
    // read as 0.
    std::optional<float> GreenMissLongRate;
    std::optional<float> GreenMissShortRate;
    std::optional<float> GreenMissLeftRate;
    std::optional<float> GreenMissRightRate;

    // Short game, sand, penalties and driving
    std::optional<float> ChipsPerRound;
    std::optional<int> HolesWith1Chip;
    std::optional<int> HolesWith2Chips;
    std::optional<int> HolesWith3Chips;
    std::optional<int> HolesWithOver3Chips;
    // The first value in the chart of ChipsSandsPenaltiesWidget, although it comes last here.
    std::optional<int> HolesWithNoChips;
    std::optional<float> UpAndDownRate;
    // When it is missing, Head2Head reads it as 0 if chips or sand shots per round are above 0.
    // UpAndDownRate depends on the chips alone, and BunkerSaveRate on the sand shots alone.
    std::optional<float> ScrambleRate;
    std::optional<float> SandsPerRound;
    // 0 is level par and a negative value is under it, so ChipsSandsPenaltiesWidget tests this one
    // and the next for presence, not for being positive.
    std::optional<float> HolesWithSandsToPar;
    std::optional<float> HolesWithoutSandsToPar;
    std::optional<float> BunkerSaveRate;
    std::optional<float> HolePenaltyRate;
    std::optional<float> PenaltiesPerRound;
    // Head2Head leaves its text to Options::DistanceText, so the unit shown can differ from the
    // one stored.
    std::optional<float> LongestDrive; // Metres.
    std::optional<int64_t> LongestDrive_RoundId;

    // Hides StatGroup::Members, so the type named in the call decides which table it gets.
    static MemberTable const& Members();
};

}
