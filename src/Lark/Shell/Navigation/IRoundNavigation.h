#pragma once

namespace Lark::Shell {

class ViewBase;

// What the back key does inside a round. The service that plays rounds is one: the back key finds it among the services.
// Until there is one, no view belongs to a round.
class IRoundNavigation {
public:
    virtual ~IRoundNavigation() = default;

    virtual bool IsGameView(ViewBase const& view) const = 0; // Shows or edits the current game.
    virtual bool IsEnterScoreView(ViewBase const& view) const = 0;

    virtual void TryLeaveGame() = 0; // Asks first.
    virtual void RouteToEnterScore() = 0; // Of the current round.
    virtual void ClearGame() = 0; // None is the current one any more.
};

}
