#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "Core/Handle.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Handicaps/Services/WHSGameAPI.h"

namespace Lark::Game {
class EventRound;
class GameEvent;
}

namespace Lark::Settings {
class AppSettingsService;
}

namespace Lark::Shell {
class CurrentUser;
}

namespace Lark::Handicaps {

class WHSProviderConfig;
class WHSService;

// Makes a round count for the signed-in user's handicap: it is switched on before or during play, and sent to the
// federation afterwards with the name of the marker, who attests the scores.
class WHSRoundController : public Trackable {
public:
    using GamePtr = std::shared_ptr<Game::GameEvent>;

    WHSRoundController(WHSService& service, Settings::AppSettingsService& settings, Api::ISession& session,
        Shell::CurrentUser& currentUser, WHSProviderConfig const& config);

    // These reach the current game. Start sets them, and those below.
    // Makes the edit and sends it with the game. False if that was left.
    std::function<Task<bool>(GamePtr game, std::function<void()> edit)> OnForceIndependentSync;
    std::function<Task<GamePtr>(int64_t roundId)> OnRefreshRequested; // Null once another round is open.
    // These open sheets.
    std::function<void(std::string const& marker)> OnHcpSendingFailed; // The federation has a round at that tee time.
    std::function<void()> OnHcpOverlayRequested;

    bool IsMarkingRound() const { return _state->IsMarkingRound; } // A toggle is running.
    bool IsHCPGamesEnabled() const;

    // Whether to offer a handicap round at all. Sends nothing.
    ErrorPtr IsRoundHCPViable(GamePtr const& game, int64_t currentRoundId) const;
    // Whether it can be switched on. Opens the federation's login if that is missing, unless `ignoreLoginMessage`.
    Task<ErrorPtr> IsGameHCPViable(GamePtr game, int64_t currentRoundId, bool ignoreLoginMessage);
    static bool IsValidTeebox(GamePtr const& game, int64_t roundId, int64_t userId, int64_t currentRoundId);

    // After an error nothing has changed.
    Task<ErrorPtr> ToggleHandicapRound(GamePtr game, bool enabled, int64_t currentRoundId);
    // Without `force`, conflicting tee times go to OnHcpSendingFailed too. The new status comes with the game's next sync.
    Task<ErrorPtr> SendRound(std::string marker, int64_t userId, int64_t currentRoundId, bool force);
    static bool IsTeeTimeConflict(ErrorPtr const& error);
    void Reset(); // The current game is gone.

private:
    struct State {
        bool IsMarkingRound = false;
    };

    ErrorPtr VerifyProvider(bool ignoreLoginMessage);
    ErrorPtr VerifyCourseEligibleness(Game::GameEvent const& game, Game::EventRound const& round) const;
    void SetOwnStatus(Game::GameEvent& game, int64_t roundId, bool enabled) const;

    WHSService& _service;
    Settings::AppSettingsService& _settings;
    Api::ISession& _session;
    Shell::CurrentUser& _currentUser;
    WHSProviderConfig const& _config;
    WHSGameAPI _whsGameAPI;
    PerUser<State> _state;
};

}
