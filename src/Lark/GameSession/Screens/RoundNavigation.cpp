#include "Lark/GameSession/Screens/RoundNavigation.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/Play/Screens/Entry/GameEnterScoreView.h"

namespace Lark::GameSession {

bool RoundNavigation::IsGameView(Shell::ViewBase const& view) const
{
    return dynamic_cast<Play::GameView const*>(&view) != nullptr;
}

bool RoundNavigation::IsEnterScoreView(Shell::ViewBase const& view) const
{
    return dynamic_cast<Play::GameEnterScoreView const*>(&view) != nullptr;
}

void RoundNavigation::TryLeaveGame() { TaskUtils::Forget(GamePopups::TryLeaveGame()); }

void RoundNavigation::RouteToEnterScore() { _routing.RouteToEnterScore(); }

void RoundNavigation::ClearGame() { GameManager::Clear(); }

}
