#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/LatestLoad.h"

namespace Lark::GameSession {

enum class GameBaseTabs { None = 0, Scoring = 1, Leaderboard = 2, Info = 3, Feed = 4, Conversations = 5, Settings = 6 };
EnumNames const& NamesOf(GameBaseTabs);

// Base class of the views that show or edit the current game. It loads the game that the route names ("viewcode",
// "roundid", "gameid" or "eventid"), keeps spectators out unless the template allows them, and passes on the game's changes.
class GameView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    virtual void OnTabTappedAgain() {} // A long page scrolls to its top.

protected:
    // Once the game is loaded. If that has failed, the round and the group may be null.
    virtual void OnOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) = 0;
    // While the view is open, which can be before OnOpen.
    virtual void OnCurrentGameChanged(Game::GameEventPtr const&, Game::EventRoundPtr const&, Game::RoundGroupPtr const&)
    {
    }
    virtual void OnClose() {}
    virtual void OnGameViewOpen(Shell::ViewContext const&, bool /*isPrevious*/) {} // Before the game is loaded.
    virtual bool ShouldRouteAsSpectator(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    virtual void OnFocusLost() {}
    virtual void OnFocusRegained() {}

    void ForceSyncGame(bool skipRefreshOnNoSync);

    // For a page of one round: when the organiser removes it from the tournament, the page gives way to the tournament's.
    static bool LeavesRemovedRound(Game::GameEvent const& game, Game::EventRound const& round);

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) final;
    void OnClose(bool isRoutingBack) final;

private:
    Task<> LoadAndOpen(Shell::ViewContext context, bool isPrevious);
    Task<ErrorPtr> CheckContextId(Shell::ViewContext context);
    void OnFocusEvent(bool hasFocus);
    void TryRefreshFeed() const;

    bool _ignoreLoadingIndicator = false;
    bool _ignoreAutomaticGameSync = false; // Edits are sent when the view closes.
    bool _allowInSpectateMode = false;
    int _autoRefreshFeedRate = 0; // Seconds after which the round's feed is stale; 0 for a view without it.
    GameBaseTabs _tab = GameBaseTabs::None; // Of the bottom bar.

    int64_t _lastPreloadedGameId = 0;
    Subscriptions _whileOpen;
    Stage::LatestLoad _opening{this};
    Stage::LatestLoad _loading{this};
};

}
