#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Error.h"
#include "Lark/Courses/Model/SlopeRule.h"
#include "Lark/Game/Model/Engine/EngineResults.h"

namespace Lark::Game {

class GameEvent;

// The only interface to the scoring engine, which holds one round of one game at a time. After any failure, reads
// return nothing, 0 or an empty string. For the UI thread only.
namespace GameEngineBridge {

struct PluginStatus {
    std::string Version;
    std::string Error;
    bool IsConfigured = false;
    int64_t ActiveEventId = 0;
};

bool IsPlatformSupported();
bool Initialize(); // Everything below does it when needed.
PluginStatus GetPluginStatus();
void DropPlugin();
void ResetAll(); // Before anything else is loaded.

// Loads and scores a round of the game, as the players of a group may see it. If the game can't be converted to XML the
// engine is unchanged; if the engine rejects it, no game is loaded.
ErrorPtr LoadGame(GameEvent const& game, int64_t roundId, int64_t groupId);
void ClearCurrentGame();

LeaderboardWrapperPtr GetLeaderboard(bool primary); // Of the primary or the side format. Read once for each load.
std::optional<ExtraGameLeaderboard> GetExtraGameLeaderboard();

int GetPlayingHcpForPlayer(int64_t playerId, float hcp, int64_t teeboxId, bool isPrimary);
int GetPlayingHcp(int par, Courses::SlopeRule rule, double minCr, double hcp, double cr, int slope);
int GetAdvance(int64_t userId, int holeNumber); // Strokes received on a hole.
int GetToPar(int64_t userId);
int GetSkinsWon(int64_t userId);
int GetSkinsCarryOver(int64_t groupId);
int GetDuplicate(int64_t userId, int holeNumber);
// The player's result on a hole, as the format displays it. Empty if the hole isn't played.
std::optional<std::string> GetResult(int64_t userId, int holeNumber, bool primary);

}

}
