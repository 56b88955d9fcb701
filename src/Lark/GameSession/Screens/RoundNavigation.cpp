#include "Lark/GameSession/Screens/RoundNavigation.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/GameSession/Screens/GameBottomBar.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Play/Screens/Entry/GameEnterScoreView.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"

namespace Lark::GameSession {

namespace {

// The game with its round and group, and the Red-vs-Blue event.
class KeptGame final : public Shell::PageGame {
public:
    explicit KeptGame(GameService& games)
        : _games(&games),
          _sessionNumber(games.SessionNumber()),
          _game(games.Current.Open()),
          _event(games.RvBService.CurrentSuperGameEvent())
    {
    }

    bool HasRound(int64_t roundId) const override
    {
        bool const isCurrent = _games && _games->Current.Open() == _game;
        auto const game = isCurrent ? _games->Current.Get() : _game->Game;
        return game && game->GetRoundById(roundId);
    }

    bool Reopen() const override
    {
        if (!_games || _games->SessionNumber() != _sessionNumber)
            return true; // Another user has signed in.
        if (!_games->Current.ReturnTo(_game)) {
            LeaveRound(LostRound::Deleted);
            return false;
        }
        auto& events = _games->RvBService;
        auto const present = events.CurrentSuperGameEvent()->Id();
        if (_event->Id() == 0 && present != _games->Current.Get()->Parent.Id)
            events.Clear();
        else if (_event->Id() != 0 && _event->Id() != present)
            TaskUtils::Forget(RefreshEvent(*_games, _event));
        return true;
    }

private:
    static Task<> RefreshEvent(GameService& games, Game::SuperGameEventPtr event)
    {
        games.RvBService.ReturnTo(event);
        auto const error = co_await Shell::WhilePageIsOpen(games.RvBService.Refresh(/*forceSync=*/false));
        if (error && Api::Connection::IsMissing(*error))
            LeaveRound(LostRound::Deleted);
    }

    Handle<GameService> _games;
    int _sessionNumber;
    std::shared_ptr<GameSession::OpenGame> _game;
    Game::SuperGameEventPtr _event;
};

// Else the page's own game is still loading, or can't be opened, and another one may be the current one.
bool IsPageOpen()
{
    auto const view = Shell::RouteViewController::CurrentView();
    auto const roundId = view ? StringExtensions::AsLong(view->ViewContext().GetParamOrDefault("roundid")) : 0;
    bool const isNamed = roundId > 0; // The server replaces a negative id.
    return GameManager::Current()->Id() != 0 && (!isNamed || roundId == GameManager::CurrentRoundId());
}

}

bool RoundNavigation::IsGameView(Shell::ViewBase const& view) const
{
    return dynamic_cast<GameView const*>(&view) != nullptr;
}

bool RoundNavigation::IsEnterScoreView(Shell::ViewBase const& view) const
{
    return dynamic_cast<Play::GameEnterScoreView const*>(&view) != nullptr;
}

bool RoundNavigation::IsWatching() const { return ShowsSpectatorBars(); }

// A page that needs no game leaves the one that was set up last.
std::shared_ptr<Shell::PageGame const> RoundNavigation::OpenGame(Shell::ViewBase const& page) const
{
    bool const hasGame = _games.Current.Get()->Id() != 0 || _games.RvBService.CurrentSuperGameEvent()->Id() != 0;
    return hasGame || page.ViewContext().IsGameView ? std::make_shared<KeptGame>(_games) : nullptr;
}

void RoundNavigation::TryLeaveGame()
{
    if (IsPageOpen())
        TaskUtils::Forget(GamePopups::TryLeaveGame());
    else
        Shell::Router::PreviousOrDefault();
}

void RoundNavigation::RouteToEnterScore()
{
    if (!IsWatching())
        return _routing.RouteToEnterScore();
    GameManager::Clear();
    Shell::Router::PreviousOrDefault();
}

void RoundNavigation::ClearGame() { GameManager::Clear(); }

}
