#include "Lark/GameSession/Screens/RoundNavigation.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::GameSession {

bool RoundNavigation::IsGameView(Shell::ViewBase const& view) const { return view.ViewContext().IsGameView; }

bool RoundNavigation::IsEnterScoreView(Shell::ViewBase const&) const
{
    return Shell::Router::History().GetLatestEntry().Uri.starts_with("/enterscore/");
}

void RoundNavigation::TryLeaveGame() { TaskUtils::Forget(GamePopups::TryLeaveGame()); }

void RoundNavigation::RouteToEnterScore() { _routing.RouteToEnterScore(); }

void RoundNavigation::ClearGame() { GameManager::Clear(); }

}
