#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Backend/Database.h"
#include "Backend/Games/PlayedHole.h"
#include "Figures/CountedRounds.h"

// What each golfer made of each round. The figures are stored, and follow by themselves every change of a game, at the end
// of the call that made it, and the end of a round that nobody ends. Reading them costs nothing for the rounds of other
// golfers.
//
// In SQL, the view FinishedRounds has a row for each golfer and finished round that the caller may see, with the columns
// of the table in PlayedRounds.cpp. To be told when a round is finished, set Feature::OnRoundFinished.
namespace Lark::Backend {

struct PlayedRound {
    int64_t UserId = 0;
    int64_t GameId = 0;
    int64_t RoundId = 0;
    int64_t CourseId = 0;
    int64_t StartTime = 0;
    std::string ClubTime; // The same by the club's clock. What belongs to a day, a month or a year goes by this text.
    int64_t Duration = 0; // Seconds until the last score. 0 when the scores weren't entered while playing.
    int HoleCount = 0; // That the round goes over: 9 or 18.
    int FormatId = 0;
    bool IsSimulator = false;
    int PlayerCount = 0;

    double Hcp = 0; // As the game stores it: 18 is -18.
    std::string HcpStatus; // "NONE", "CALCULATED" ...
    std::string TeeName;
    double CourseRating = 0; // Of the tee, for the golfer's gender. 0 when it isn't rated.
    int Slope = 0;

    int Place = 0; // In the round's format, alone or with the team. 0 without a result; the winner of a match has 1.
    double LongestDrive = 0; // Metres, where a contest measured it.
    bool HidesResult = false; // From others, until the organiser ends the round: it has scores on the final holes.
    std::vector<PlayedHole> Holes; // By number. None where a team played one ball.

    // Whether every hole of the round has a result.
    bool IsComplete() const;
    // Mostly par 3s. Its score is no record beside those of other courses.
    bool IsOnShortCourse() const;
    // Both over the holes with a result.
    int Strokes() const;
    int ToPar() const;
};

struct RoundProgress {
    PlayedRound Round;
    std::vector<PlayedHole> FormerHoles;
    bool HasJustStarted = false; // There was no score before. Not of a round that is over by now.
};

struct RoundFilter {
    int64_t CourseId = 0; // 0 for any, here and below.
    int64_t RoundId = 0;
    int HoleCount = 0;
    int64_t From = 0;
    int64_t Before = INT64_MAX;
    std::string FirstDay; // "2027-01-01" at the club.
    std::string EndDay = "9999"; // The first that doesn't count.
    int64_t Most = INT64_MAX; // The newest that pass the other conditions.
    int Without = Figures::FromHistory; // A sum of kinds.
};

// Newest first, and only those that the caller may see. A round with scores is finished for a golfer when their group or
// the round has been closed, or when it has been left open for days.
std::vector<PlayedRound> ReadFinishedRounds(Database& database, int64_t userId, RoundFilter const& filter = {});

// The same, with rounds that are still being played.
std::vector<PlayedRound> ReadStartedRounds(Database& database, int64_t userId, RoundFilter const& filter = {});

// What lists show of a row of the table, beside its figures: without a result that is hidden from the caller.
JsonObject ReadListing(Row const& row, int64_t callerId);

// The golfer's round, if it has scores. Ask ReadGameOfRound first: this also reads a private one, for who has its code.
std::vector<PlayedRound> ReadPermittedRound(Database& database, int64_t userId, int64_t roundId);

// For making the world: brings the figures up to date as if the games had been stored at that time, and tells nobody.
void UpdatePlayedRounds(Database& database, int64_t time);

// Works all figures out again if they were stored by a server that packs other figures of a hole.
void RepackPlayedRounds(Database& database);

}
