#pragma once

#include "Lark/Base/Services.h"
#include "Lark/Shell/Navigation/IRoundNavigation.h"

namespace Lark::GameSession {

class GameRouting;

// What the back key does inside a round.
class RoundNavigation final : public IAppService, public Shell::IRoundNavigation {
public:
    explicit RoundNavigation(GameRouting& routing) : _routing(routing) {}

    bool IsGameView(Shell::ViewBase const& view) const override;
    bool IsEnterScoreView(Shell::ViewBase const& view) const override;
    bool IsWatching() const override;
    void TryLeaveGame() override;
    void RouteToEnterScore() override;
    void ClearGame() override;

private:
    GameRouting& _routing;
};

}
