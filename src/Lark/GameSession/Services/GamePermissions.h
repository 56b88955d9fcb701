#pragma once

#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"

namespace Lark::GameSession {

enum class GamePermission {
    PermissionGranted = 0,
    EditProhibitedCreatorDoesNotAllow = 1,
    EditProhibitedMultiroundGame = 2, // It is edited through its tournament.
};

struct EditCheck {
    bool ShowError = false; // A popup explains a missing permission.
    bool CheckHandicapRound = false; // A handicap round in progress forbids the edit, silently.
};

// What the signed-in user may change in a game.
namespace GamePermissions {

// The creator and tournament support may. False without a game, and for one that is no tournament of a user.
bool IsAllowedToEditAppTournament(Game::GameEventPtr const& game);
bool IsAllowedToEditAppTournament(Game::SuperGameEventPtr const& game);

GamePermission GetEditPermission(Game::GameEventPtr const& game); // The game must not be null.
std::string GetErrorMessage(GamePermission permission); // Empty if it is granted.

// Without a game there is nothing to protect, so it is true.
bool IsAllowedToEditGame(Game::GameEventPtr const& game, EditCheck const& check = {});
bool IsAllowedToEditGameGroups(Game::GameEventPtr const& game);

}

}
