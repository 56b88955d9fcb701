#pragma once

#include <cstdint>
#include <memory>

#include "Lark/Base/Gender.h"
#include "Lark/Handicaps/Model/WHSRoundStatus.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Game {
class EventRound;
class GameEvent;
}

namespace Lark::Handicaps {

// Who in a game plays for their handicap. The game may be null. Deleted players and groups don't count.
class WHSGameUtils {
public:
    using GamePtr = std::shared_ptr<Game::GameEvent>;
    using RoundPtr = std::shared_ptr<Game::EventRound>;

    explicit WHSGameUtils(Api::ISession& session) : _session(session) {}

    static WHSRoundStatus GetHCPStatus(GamePtr const& game, int64_t userId, int64_t currentGroupId);
    static WHSRoundStatus GetStatusInRound(GamePtr const& game, int64_t userId, int64_t roundId);

    bool IsOwnHCPRound(GamePtr const& game, int64_t currentRoundId) const; // With any status but NONE.
    bool IsOwnHCPRoundLocked(GamePtr const& game, int64_t currentRoundId) const;
    static bool IsPlayingHCPRound(GamePtr const& game, int64_t userId, int64_t currentRoundId); // It is MARKED.
    static bool UnsentHcpScorecard(GamePtr const& game, int64_t userId, int64_t currentRoundId);
    // Cards with fewer than nine aren't accepted. Holes that a match has left unplayed don't count.
    static bool HasEnoughHoles(GamePtr const& game, int64_t userId, int64_t roundId);

    // Without a round, these look at all rounds.
    static bool IsHCPRoundActiveForAnyPlayer(GamePtr const& game, RoundPtr const& round); // More than switched on.
    static bool IsHCPRoundToggledForAnyPlayer(GamePtr const& game, RoundPtr const& round);

    // Any tee will do unless the player's round is MARKED. Then it has to be rated for the gender.
    static bool IsValidTeeboxForHCPRound(
        GamePtr const& game, int64_t userId, Gender gender, int64_t roundId, int64_t teeboxId, int64_t currentRoundId);

private:
    Api::ISession& _session;
};

}
