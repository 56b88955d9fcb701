#include "Lark/GameSession/Screens/RoundNavigation.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/Play/Screens/Entry/GameEnterScoreView.h"
#include "Lark/Play/Screens/GameBottomBar.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::GameSession {

bool RoundNavigation::IsGameView(Shell::ViewBase const& view) const
{
    return dynamic_cast<Play::GameView const*>(&view) != nullptr;
}

bool RoundNavigation::IsEnterScoreView(Shell::ViewBase const& view) const
{
    return dynamic_cast<Play::GameEnterScoreView const*>(&view) != nullptr;
}

bool RoundNavigation::IsWatching() const { return Play::ShowsSpectatorBars(); }

void RoundNavigation::TryLeaveGame() { TaskUtils::Forget(GamePopups::TryLeaveGame()); }

void RoundNavigation::RouteToEnterScore()
{
    if (!IsWatching())
        return _routing.RouteToEnterScore();
    GameManager::Clear();
    Shell::Router::PreviousOrDefault();
}

void RoundNavigation::ClearGame() { GameManager::Clear(); }

}
