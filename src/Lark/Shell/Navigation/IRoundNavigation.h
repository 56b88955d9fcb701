#pragma once

#include <cstdint>
#include <memory>

namespace Lark::Shell {

class ViewBase;

// The game that a page works on, or none. The history keeps it with the page, and it is open again when the user comes back.
class PageGame {
public:
    virtual ~PageGame() = default;

    virtual bool HasRound(int64_t roundId) const = 0;
    virtual bool Reopen() const = 0; // False if it is gone, and the user has been led home.
};

// The back key's behaviour during a round, implemented by the service that plays rounds. Without such a service no view
// belongs to a round.
class IRoundNavigation {
public:
    virtual ~IRoundNavigation() = default;

    virtual bool IsGameView(ViewBase const& view) const = 0; // Shows or edits the current game.
    virtual bool IsEnterScoreView(ViewBase const& view) const = 0;
    virtual bool IsWatching() const = 0; // The user doesn't play in the current round, or it is over.
    virtual std::shared_ptr<PageGame const> OpenGame(ViewBase const& page) const = 0; // May be null.

    virtual void TryLeaveGame() = 0; // Asks first.
    virtual void RouteToEnterScore() = 0; // Of the current round. Spectators leave it.
    virtual void ClearGame() = 0; // Deselects the current game.
};

}
