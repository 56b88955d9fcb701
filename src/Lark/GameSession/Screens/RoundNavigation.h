#pragma once

#include "Lark/Base/Services.h"
#include "Lark/Shell/Navigation/IRoundNavigation.h"

namespace Lark::GameSession {

class GameRouting;
class GameService;

// What the back key does inside a round.
class RoundNavigation final : public IAppService, public Shell::IRoundNavigation {
public:
    RoundNavigation(GameRouting& routing, GameService& games) : _routing(routing), _games(games) {}

    bool IsGameView(Shell::ViewBase const& view) const override;
    bool IsEnterScoreView(Shell::ViewBase const& view) const override;
    bool IsWatching() const override;
    std::shared_ptr<Shell::PageGame const> OpenGame(Shell::ViewBase const& page) const override;
    void TryLeaveGame() override;
    void RouteToEnterScore() override;
    void ClearGame() override;

private:
    GameRouting& _routing;
    GameService& _games;
};

}
