#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"
#include "Lark/Tournaments/Services/Sides.h"
#include "Lark/Tournaments/Services/TournamentDeletion.h"

namespace Lark::Stage {
struct Color;
}

// The rules of a Red-vs-Blue event: a parent event with two sides, and a game for each round. A group has four slots. In
// singles, a team is the match of slots 1 and 2 or of 3 and 4; in other formats, the group's players of one side.
namespace Lark::RedVsBlue::RvBUtils {

inline constexpr int64_t RedTeamId = Tournaments::Sides::Red;
inline constexpr int64_t BlueTeamId = Tournaments::Sides::Blue;
inline constexpr char RedTeamName[] = "Team Reds";
inline constexpr char BlueTeamName[] = "Team Blues";

// With the signed-in user in the pool. Nothing is sent.
Game::SuperGameEventPtr CreateSuperGame(std::string eventName, bool isPrivate);
// Singles on the default course. It is neither sent nor attached.
Task<Result<Game::GameEventPtr>> CreateRoundForSuperGame(Game::SuperGameEventPtr parent);
// Sends it, and makes the server's version the current game.
Task<Result<Game::GameEventPtr>> AddRoundToSuperGame(Game::GameEventPtr newRound, Game::SuperGameEventPtr parent);
Task<Result<Courses::CoursePtr>> GetDefaultCourse(Game::SuperGameEventPtr const& parent); // The last round's, if any.
Courses::CoursePtr TryGetFallbackCourse(); // The first by name in the user's country, or null.

bool HasPlayersWithoutSuperTeam(Game::GameEventPtr const& game);
// Those without a group in the round. Side 0 stands for all, the pool included.
std::vector<Game::PlayerPtr> GetUnassignedPlayers(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, int64_t teamId);
int GetUnassignedPlayerCount(Game::GameEventPtr const& game, Game::EventRoundPtr const& round); // Without the pool.

// The team that a player joins who is put into that slot. Null when a new one is needed.
Game::TeamPtr FindTeamForPlayer(
    Game::GameEvent& game, Game::RoundGroupPtr const& group, Game::PlayerPtr const& player, bool isTeamGame, int order);
void NormalizeMatchNames(Game::GameEvent const& game, int64_t roundId); // Numbers the singles, two to a group.

Stage::Color GetTeamColor(int64_t teamId);

Task<> OpenDeleteConfirmation(int64_t roundId, int64_t parentId, Tournaments::TournamentDeletion::OnDone onDone);

}
