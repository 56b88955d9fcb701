#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Scoring/Game.h"

namespace Lark::Scoring {

// Stand in place of a score, here and at the door of the engine.
inline constexpr int NoScore = 65536;
inline constexpr int NoResult = 65537;

enum class HoleState : uint8_t {
    Open, // Not played, or not by everybody whom the result needs.
    Counted,
    Invalid, // Played without a result: the ball was picked up where every stroke counts.
};

struct HoleResult {
    HoleState State = HoleState::Open;
    bool IsErased = false;
    bool IsSkinWon = false;
    int Score = NoScore; // Strokes of the balls that count.
    int Net = NoScore;   // Strokes after handicap, or points.
    int ToPar = 0;       // Of the score, for its mark on the card.
    int Result = 0;      // What the format ranks by, against par: lower is better.
};

// One ball on its way around the course: a player's own, or the one that a team plays together.
struct Ball {
    ScoreLine const* Scores = nullptr;
    bool IsOut = false; // Nobody waits for its scores any more.
    bool IsDisqualified = false; // Its scores don't count for a team.
    bool IsFemale = false;
    int StartHole = 0;
    int PlayingHandicap = 0;
    std::array<int16_t, MaxHoles> Received{}; // Strokes from the handicap; negative where some are given back.
    std::array<int8_t, MaxHoles> Multipliers{};
    std::array<HoleResult, MaxHoles> Holes;

    bool IsPlayed(int hole) const
    {
        return Scores->Strokes[size_t(hole)] != NotPlayed && !(Scores->Skipped >> hole & 1);
    }
    bool IsAwaited(int hole) const
    {
        return !IsPlayed(hole) && !IsOut && !((Scores->Missed | Scores->Skipped) >> hole & 1);
    }
};

// What the columns of a board hold.
struct BoardKind {
    bool HasNetScores = false;
    bool HasPoints = false;
    bool IsCombined = false; // Balls are added up, so that scores are shown against par.
    bool IsSkins = false;
};

// The line of a player or a team on a leaderboard, with its scorecard.
struct Card {
    int Id = 0;
    bool IsTeam = false;
    bool IsFemale = false;
    std::string const* Status = nullptr;
    EarlierRounds const* Earlier = nullptr;
    int Handicap = 0;
    int PlayingHandicap = 0;
    int TeeboxId = 0;
    uint32_t Hidden = 0; // A bit for each hole whose score is kept secret.
    int SkinsWon = 0;
    int RudevsUsed = 0;
    std::array<HoleResult, MaxHoles> Holes;

    int HolesPlayed = -1; // Counted from the holes unless the format knows better.

    // Added up from the holes.
    bool IsStarted = false;
    bool IsValid = true;
    int Result = 0;
    int Total = 0; // Strokes or points.

    std::string Position;
};

enum class Winner { Left = 0, Tied = 1, Right = 2 };

struct MatchHole {
    std::array<int, 2> Scores{NoScore, NoScore};
    Winner WonBy = Winner::Tied;
    Winner Leader = Winner::Tied;
    int Lead = 0; // Holes by which the left side is up.
    std::string Standing; // Empty on holes that the match did not need, or not yet.
};

struct Match {
    std::array<int, 2> Sides{}; // Ids of players or of teams.
    int TeeboxId = 0;
    bool IsEnded = false;
    Winner Leader = Winner::Tied; // Who has won, once it has ended.
    std::string Score;
    int HolesPlayed = 0;
    std::array<MatchHole, MaxHoles> Holes;
};

// What a player wins, or has to pay.
struct Payment {
    int Id = 0;
    int64_t Total = 0;
    std::string Position;
};

// Everything that can be asked about one format of a round.
struct Board {
    BoardKind Kind;
    std::vector<Card> Cards; // The leader first.
    std::vector<Match> Matches;
    std::vector<Payment> Payments;

    // In the order of the game's players and teams. Teams have balls only where they play one together.
    std::vector<Ball> PlayerBalls;
    std::vector<Ball> TeamBalls;
    std::vector<int> CarriedSkins; // In the order of the game's groups.
};

}
