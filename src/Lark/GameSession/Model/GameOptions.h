#pragma once

#include <cstdint>
#include <optional>

// The options of GameManager's operations.
namespace Lark::GameSession {

struct LoadOptions {
    std::optional<int64_t> PlayerId; // Whose group becomes the current one. Default: the signed-in user's.
    bool Spectate = false; // A user who doesn't play in the game only watches it.
    bool RouteToGame = false; // A user who may score but has no group is taken to the group wizard.
};

struct SyncOptions {
    bool IgnoreLocalEvents = false; // OnGameChanged is raised only for the server's answer.
    bool SyncInSpectateMode = false;
};

struct RefreshOptions {
    bool SkipRefreshOnNoSync = false; // Only sends what is unsent.
};

struct ExitOptions {
    bool EndGame = false; // Closes the current group.
    bool RouteToLandingPage = false; // Clears the current game, too.
    bool ForceRefreshTheGame = false;
};

}
