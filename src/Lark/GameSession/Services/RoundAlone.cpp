/*
 * Takes the player results out of the game and reloads the engine, then puts them back and reloads
 * on destruction. The game is held by reference and has to outlive the object.
 */
#include "Lark/GameSession/Services/RoundAlone.h"

#include <utility>

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Services/GameManager.h"

namespace Lark::GameSession {

RoundAlone::RoundAlone(Game::GameEvent& game, int64_t roundId)
    : _game(game), _roundId(roundId), _results(std::exchange(game.PlayerRoundResults, {}))
{
    Load();
}

RoundAlone::~RoundAlone()
{
    _game.PlayerRoundResults = std::move(_results);
    Load();
}

void RoundAlone::Load() const
{
    if (!_game.IsMultiround)
        return;
    if (auto const error = Game::GameEngineBridge::LoadGame(_game, _roundId, GameManager::CurrentGroupId()))
        error->DebugLog("RoundAlone::Load: ");
}

}
