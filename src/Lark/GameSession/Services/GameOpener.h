#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Handle.h"
#include "Core/Latest.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameSender.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::GameSession {

// Takes the user into a game and out of it. GameManager.h describes the public functions.
class GameOpener : public Trackable {
public:
    GameOpener(Api::ISession& session, GameService& games) : _session(session), _games(games) {}

    Event<> OnExitGame;

    Task<Result<Game::GameEventPtr>> LoadById(std::string id, GameIdType idType, LoadOptions options);
    Task<ErrorPtr> OpenGame(std::string id, GameIdType type, std::optional<int64_t> playerId, bool spectate);
    void TryRouteUser(Game::GameEventPtr const& game, std::string const& roundId, GameIdType type, bool spectate,
        std::optional<int64_t> playerId);

    Task<ErrorPtr> Exit(ExitOptions options);
    void Clear(bool retainSuperGame);

private:
    struct Found {
        Game::GameEventPtr Game;
        std::optional<int64_t> RoundId; // Default: the first.
        bool IsRefused = false; // The server doesn't take its unsent changes.
    };

    Task<Result<Found>> Find(std::string id, GameIdType idType);
    Task<Result<Found>> RefreshHeld(GameSenderPtr held, std::optional<int64_t> roundId);
    void RouteToPlay(Game::GameEvent const& game);
    Task<ErrorPtr> EndGame();
    void Report(std::string const& prefix, ErrorPtr const& error);

    Api::ISession& _session;
    GameService& _games;
    Latest _opening; // Of two rounds that are tapped one after the other, the second opens.
};

}
