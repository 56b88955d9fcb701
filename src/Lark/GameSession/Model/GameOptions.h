#pragma once

#include <cstdint>
#include <optional>

// The options of GameManager's operations.
namespace Lark::GameSession {

struct LoadOptions {
    // Neither concerns who plays in the round: the own group becomes the current one, to be played.
    std::optional<int64_t> PlayerId; // Whose group becomes the current one.
    bool Spectate = false; // The user only watches the game.
    bool RouteToGame = false; // A user who may score but has no group is taken to the group wizard.
};

struct SyncOptions {
    bool IgnoreLocalEvents = false; // OnGameChanged is raised only for the server's answer.
    bool SyncInSpectateMode = false;
};

struct RefreshOptions {
    bool SkipRefreshOnNoSync = false; // Only sends what is unsent.
    bool KeepsLimiters = false; // For a refresh that the user hasn't asked for.
};

struct ExitOptions {
    bool EndGame = false; // Closes the current group.
    bool RouteToLandingPage = false; // Clears the current game, too.
    bool ForceRefreshTheGame = false;
};

}
