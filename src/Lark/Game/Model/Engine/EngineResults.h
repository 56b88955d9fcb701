#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Lark/Game/Model/HolesType.h"

// The scoring engine's results, ready for display.
namespace Lark::Game {

struct ScorecardHole {
    int Handicap = 0; // Stroke index.
    int Par = 0;
    int ToPar = 0;
    std::string Score; // " " for a hole without a score, "-" for one without a result.
    std::string NetScore;
    bool RudevUsed = false;
    bool SkinWon = false;
    bool IsScoreValid = false;
};

// The card of a player or a team.
struct Scorecard {
    int64_t PlayerId = 0;
    float Handicap = 0;
    int PlayingHandicap = 0;
    int TeeboxId = 0;
    std::array<std::optional<ScorecardHole>, 18> Holes; // In the order of the card; those of a short round come first.
    Game::HolesType HolesType = Game::HolesType::Front9;
    int OutPar = 0;
    int OutScore = 0;
    int OutNetScore = 0;
    int InPar = 0;
    int InScore = 0;
    int InNetScore = 0;
    std::string CountryCode; // Not from the engine.
    std::string Score;
    bool IsSkins = false;
    bool Individual = false; // Of a player rather than a team.
    int SkinsWon = 0;
    std::string TotalToPar;
    std::string ActiveToPar;
    std::string Thru; // How many holes are played.
    int RudevsUsed = 0; // Lives spent, and how many there are.
    int RudevMax = 0;
    std::string Position;
    bool HasNetScores = false;
    bool UsePoints = false;
    bool HasValidResultOut = false;
    bool HasValidResultIn = false;
    bool HasCombinedResults = false; // Shown to par.
    bool HasHiddenHoles = false;
    bool IsTeam = false;
    bool KeepOpen = false; // Shown with its holes.
};

enum class MatchPlayWinner { Left = 0, Tied = 1, Right = 2 };

struct MatchplayHole {
    int HoleNumber = 0;
    int Handicap = 0; // Not from the engine.
    int Par = 0;
    std::string LeftPlayerScore;
    std::string RightPlayerScore;
    std::string Standing;
    MatchPlayWinner Winner = MatchPlayWinner::Tied;
    MatchPlayWinner Leader = MatchPlayWinner::Tied; // After the hole.
};

struct MatchplayScorecard {
    Game::HolesType HolesType = Game::HolesType::Front9;
    std::vector<MatchplayHole> Holes;
    int OutPar = 0;
    int LeftPlayerOutScore = 0;
    int RightPlayerOutScore = 0;
    int InPar = 0;
    int LeftPlayerInScore = 0;
    int RightPlayerInScore = 0;

    std::optional<MatchplayHole> GetHole(int holeNumber) const;
};

// A match between two players or teams.
struct MatchplayData {
    int64_t LeftPlayerId = 0;
    int64_t RightPlayerId = 0;
    std::string Thru;
    std::string WinScore; // The margin.
    bool IsEnded = false;
    MatchPlayWinner Winner = MatchPlayWinner::Tied; // The leader, until the match has ended.
    MatchplayScorecard Card;
    int TeeboxId = 0;
    bool KeepOpen = false; // Shown with its holes.

    bool HasPlayer(int64_t playerId) const { return playerId == LeftPlayerId || playerId == RightPlayerId; }
    bool HasAnyPlayer(std::set<int64_t> const& playerIds) const
    {
        return playerIds.contains(LeftPlayerId) || playerIds.contains(RightPlayerId);
    }
    std::optional<MatchplayHole> GetHole(int holeNumber) const { return Card.GetHole(holeNumber); }
};

// Scorecards and matches are shared with the screens, which store in them whether they are expanded.
using ScorecardPtr = std::shared_ptr<Scorecard>;
using MatchplayDataPtr = std::shared_ptr<MatchplayData>;

struct LeaderboardWrapper {
    std::vector<ScorecardPtr> Players; // The leader first.
    std::vector<MatchplayDataPtr> MatchUps;

    bool IsMatchplay() const { return !MatchUps.empty(); }
    MatchplayDataPtr GetMatchUp(int64_t playerId) const; // Null for a player without a match.
};

using LeaderboardWrapperPtr = std::shared_ptr<LeaderboardWrapper>;

struct ExtraGamePlayerObject {
    std::string Position;
    int PlayerId = 0;
    float TotalPoints = 0;
};

// The winners of the extra games in the primary and the side format.
struct ExtraGameLeaderboard {
    std::vector<ExtraGamePlayerObject> Primary;
    std::vector<ExtraGamePlayerObject> Side;
};

// The cards and matches of one group or player.
struct ScorecardsData {
    std::vector<ScorecardPtr> Cards;
    std::vector<MatchplayDataPtr> Matches;
};

}
