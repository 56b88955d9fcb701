#pragma once

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/SuperGameEvent.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/LatestLoad.h"

namespace Lark::RedVsBlue {

// Base class of the views of a whole Red-vs-Blue event; those of one round are GameSession::GameViews. It loads the
// event that the route names ("eventid") into RvBService, and passes on its changes.
class RvBGameView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    bool CanEdit() const { return _canEdit; }

protected:
    // After a failed load the event has the id 0. By default, opening is handled like a change.
    virtual void OnEventOpen(Shell::ViewContext const&, bool /*isPrevious*/, Game::SuperGameEventPtr const& superGame)
    {
        OnCurrentSuperGameChanged(superGame);
    }
    // Each answer of the server is a new object: keep ids, not players or teams.
    virtual void OnCurrentSuperGameChanged(Game::SuperGameEventPtr const& superGame) = 0;
    virtual void OnClose() {}

    static Game::SuperGameEventPtr CurrentSuperGame(); // Never null.
    static void MarkEdited(); // After an edit that raises no event, so that no reload drops it.
    static Task<ErrorPtr> ForceSyncGame();
    static Task<ErrorPtr> RefreshCurrentRound(); // Fetches the current game, if it is a round of the event.

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) final;
    void OnClose(bool isRoutingBack) final;

private:
    Task<> LoadAndOpen(Shell::ViewContext context, bool isPrevious);
    Task<ErrorPtr> CheckEventId(Shell::ViewContext context);
    void OnFocusEvent(bool hasFocus);
    static Task<> SendEdits();

    bool _ignoreAutomaticGameSync = false; // Edits are sent when the view closes.

    bool _canEdit = false;
    double _focusLostAt = 0; // In device uptime.
    Subscriptions _whileOpen;
    Stage::LatestLoad _loading{this};
};

}
