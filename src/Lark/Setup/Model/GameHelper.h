#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/GameEvent.h"

// The short texts that name a round's format, and whose scorecard or place on a leaderboard something is. What is
// missing is empty. Playing handicaps are those of the game that the scoring engine knows.
namespace Lark::Setup::GameHelper {

// "Stableford NET", for the tabs of a leaderboard.
std::string GetFittedGameFormatTitle(int64_t formatId, bool useHandicaps, bool isRvb);
// "Stableford Individual NET"
std::string GetGameFormatTitle(Game::EventRound const* round, bool isPrimary, bool isRvb);

// A scorecard's title in rich text: a player, or a team with its handicap where it plays one ball. `calculatedHcp` stands in
// for the engine's playing handicap here and below.
std::string BuildFormatTitle(Game::GameEvent const* game, Game::EventRound const* round, bool isPrimary, int64_t userId,
    bool isScratch, std::optional<float> calculatedHcp = {});

std::string GetPlayingHcpForTeam(int64_t teamId, bool isPrimary);

// "Lindqvist, Hartley | HCP 12"
std::string BuildSubtitleForCombinedTeamGame(Game::GameEvent const* game, int64_t roundId, Game::Team const* team,
    bool includeHandicap, bool isPrimary, std::optional<float> calculatedHcp = {});

// "M. Lindqvist (14), O. Hartley (9)"
std::string BuildFormatSubtitleForTeamGame(Game::GameEvent const* game, int64_t roundId, int64_t userId,
    std::string_view defaultText, bool isPrimary, bool isHandicapsDisabled, bool addFirstName,
    std::string_view separator);

// "HCP 14"
std::string BuildPlayerHCP(
    Game::GameEvent const* game, Game::EventRound const* round, bool isPrimary, int64_t userId, bool isScratch);

struct TeamPlayers {
    std::string Player1Name;
    std::string Player1Hcp; // " (14)"
    std::string Player2Name;
    std::string Player2Hcp;
};

// The first two players of a team.
TeamPlayers GetTeamPlayersAndHcpValues(
    Game::GameEvent const* game, int64_t roundId, int64_t userOrTeamId, bool isHandicapsDisabled, bool isPrimary);

struct TeamName {
    std::string Name;
    std::string Hcp; // " (12)"
};

TeamName GetTeamNameAndHCPValue(
    Game::GameEvent const* game, int64_t roundId, bool isPrimary, int64_t userOrTeamId, bool useHandicaps);

}
