#pragma once

namespace Lark::Shell {

class ViewBase;

// The back key's behaviour during a round, implemented by the service that plays rounds. Without such a service no view
// belongs to a round.
class IRoundNavigation {
public:
    virtual ~IRoundNavigation() = default;

    virtual bool IsGameView(ViewBase const& view) const = 0; // Shows or edits the current game.
    virtual bool IsEnterScoreView(ViewBase const& view) const = 0;
    virtual bool IsWatching() const = 0; // The user doesn't play in the current round, or it is over.

    virtual void TryLeaveGame() = 0; // Asks first.
    virtual void RouteToEnterScore() = 0; // Of the current round. Spectators leave it.
    virtual void ClearGame() = 0; // Deselects the current game.
};

}
