#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Scoring/Handicap.h"

namespace Lark::Scoring {

// Holes are counted from 0 in here: hole 1 is index 0.
inline constexpr int MaxHoles = 18;

inline constexpr int NotPlayed = -1;
inline constexpr int PickedUp = 0;

enum class HolesType { Front9 = 0, Full18 = 1, Back9 = 2 };

struct Hole {
    int Par = 0;
    int StrokeIndexMen = 0;
    int StrokeIndexWomen = 0;
    int RankMen = 0; // 1 is the hardest of the holes that are played.
    int RankWomen = 0;
};

struct Teebox {
    int Id = 0;
    Rating Men;
    Rating Women;
};

// The holes that a round is played on.
struct RoundHoles {
    HolesType Type = HolesType::Full18;
    int First = 0;
    int Count = MaxHoles;

    bool Includes(int hole) const { return hole >= First && hole < First + Count; }
    // The hole that is played after `played` others by those who start on `start`.
    int InPlayingOrder(int start, int played) const { return First + (start - First + played) % Count; }
};

// Formats that are more than a line in the table of Formats.cpp.
inline constexpr int LivesFormat = 6;
inline constexpr int SkinsFormat = 13;
inline constexpr int LowScratchAndNetFormat = 14;
inline constexpr int SinglesFormat = 23;

enum class TieBreak { None = 0, Handicap = 1, Countback = 2, PlayingHandicap = 3 };

enum class StablefordTable { Modified = 1, Regular = 2, Modified2 = 3, Modified3 = 4 };

// How one of the round's two formats is set up.
struct FormatSettings {
    int FormatId = 0;
    bool UseHandicaps = false;
    bool UseSlope = false;
    int HandicapPercentage = 100;
    TieBreak TieBreakRule = TieBreak::None;
    bool ShowTiedPositions = false;
    bool UseLowestSlope = false;
    int Lives = 0;
    int SkinsWager = 0;
    bool SkinsCarryOver = false;
    StablefordTable Points = StablefordTable::Regular;
    std::optional<std::vector<int>> CustomPercentages;
    bool UseMatchHandicaps = true;
    int ResultsToSelect = 0; // 0: what the format says.
};

// The scores of one ball.
struct ScoreLine {
    ScoreLine() { Strokes.fill(NotPlayed); }

    std::array<int16_t, MaxHoles> Strokes;
    uint32_t Erased = 0; // A bit for each hole on which a life was spent.
    uint32_t Unplayed = 0; // A bit for each hole that the sides of a match have left, which halves it.
    uint32_t Skipped = 0; // Those of them that nobody in the round has played, so that they cost nobody a result.
    uint32_t Hidden = 0; // A bit for each hole whose score must not be shown yet; it counts as not played.
    uint32_t Missed = 0; // A bit for each hole without a score that nobody waits for.
    bool HasStopped = false; // The group has ended its round, and others have played more holes of it.
    bool IsAwardedMatch = false;
};

// A player's results of the other rounds.
struct EarlierRounds {
    int Count = 0;
    bool IsValid = true; // Not for who has missed one of them.
    int ToPar = 0;
    bool IsUnderWay = false; // One of them still is.
    std::vector<std::pair<int, int>> Results; // By how many rounds later it is played than this one.
};

struct Player {
    int Id = 0;
    bool IsFemale = false;
    std::string Status; // Empty for everybody who plays.
    int Handicap = 0;
    int TeeboxId = 0;
    int Group = 0;
    int Team = -1;
    ScoreLine Scores;
    std::array<EarlierRounds, 2> Earlier; // In the primary and the side format.
};

struct Group {
    int Id = 0;
    int StartHole = 0;
    bool IsClosed = false; // It has ended its round.
    std::vector<int> Players;
    std::vector<int> Teams;
};

struct Team {
    int Id = 0;
    std::string Status;
    std::vector<int> Players; // Those who play this round.
    int Group = 0;
    ScoreLine Scores; // Where the team plays one ball.
    std::array<EarlierRounds, 2> Earlier;
};

// Finds the position of a thing by its id.
class Ids {
public:
    // Of equal ids the first one added is found. Sorts; call it once after adding.
    void Prepare();
    void Add(int id, int position) { _positions.emplace_back(id, position); }
    // -1 when there is none.
    int Find(int id) const;

private:
    std::vector<std::pair<int, int>> _positions;
};

// One round of an event, as it was read. Players, groups and teams refer to each other by position.
struct Game {
    int EventId = 0;
    SlopeRule Rule = SlopeRule::WHS;
    bool IsMultiround = false;
    bool HasLaterRound = false;
    RoundHoles Holes;
    std::array<Hole, MaxHoles> Course;
    int ParOfCourse = 0; // Of eighteen holes.
    std::vector<Teebox> Teeboxes;
    int DefaultTeeboxMen = 0;
    int DefaultTeeboxWomen = 0;
    std::array<FormatSettings, 2> Formats; // Primary, side.
    int HiddenFinalHoles = 0;

    std::vector<Player> Players;
    std::vector<Group> Groups;
    std::vector<Team> Teams;
    Ids PlayerIds;
    Ids TeamIds;
    Ids GroupIds;
};

}
