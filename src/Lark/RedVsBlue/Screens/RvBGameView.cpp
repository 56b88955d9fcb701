/*
 * Ties a view to the event in RvBService for as long as it is open. OnOpen starts LoadAndOpen,
 * which loads the event named by the route, subscribes to changes and focus, and then calls
 * OnEventOpen; later changes go to OnCurrentSuperGameChanged. A view with _ignoreAutomaticGameSync
 * limits automatic syncing while it is open and sends its edits from OnClose. The subscriptions
 * live in _whileOpen, which is cleared on opening and closing.
 */
#include "Lark/RedVsBlue/Screens/RvBGameView.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/RefusedEdit.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using namespace GameSession;
using Game::SuperGameEventPtr;
namespace EventScreens = Tournaments::EventScreens;

namespace {

// Seconds in the background after which a view that holds its edits back reloads.
constexpr double ForceRefreshPeriod = 120;

RvBService& Events() { return Services::Need<GameService>().RvBService; }

}

SuperGameEventPtr RvBGameView::CurrentSuperGame() { return Events().CurrentSuperGameEvent(); }

void RvBGameView::MarkEdited() { Events().MarkEdited(); }

void RvBGameView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    _whileOpen.Clear();
    if (_ignoreAutomaticGameSync)
        _whileOpen += Events().RegisterAutoSyncLimiter();
    TaskUtils::Forget(LoadAndOpen(context, isPrevious));
}

// Takes the context by value, because it goes on after OnOpen has returned.
Task<> RvBGameView::LoadAndOpen(Shell::ViewContext context, bool isPrevious)
{
    auto const error = co_await CheckEventId(context);
    EventScreens::Report(error, "RvBGameView::CheckEventId");
    // The view may have been left during the load, and then nothing more may be subscribed or
    // shown.
    if (!ShouldUpdate())
        co_return;
    if (error && error != Error::Canceled())
        co_return Controls::FailedPage::Cover(*this, error);

    auto const eventId = context.GetParamOrDefault("eventid");
    if (!eventId.empty() && StringExtensions::AsLong(eventId) != CurrentSuperGame()->Id())
        Events().Clear(); // A failed load has left another event, for the sake of its unsent edits.
    Shell::RouteViewController::KeepGame();
    // Subscribed after the load, so that changes during it don't reach a view that hasn't opened
    // yet.
    _whileOpen += Events().OnSuperGameChanged.Add([this](SuperGameEventPtr const& event) {
        Shell::RouteViewController::KeepGame();
        _canEdit = GamePermissions::IsAllowedToEditAppTournament(event); // The former organiser may have left.
        OnCurrentSuperGameChanged(event);
    });
    _whileOpen += Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) { OnFocusEvent(hasFocus); });
    // Set before OnEventOpen, because derived views ask CanEdit there.
    _canEdit = GamePermissions::IsAllowedToEditAppTournament(CurrentSuperGame());
    OnEventOpen(context, isPrevious, CurrentSuperGame());
}

// Without "eventid" the current event stays. With event 7 current, "7" returns at once and "9"
// loads event 9. An id that reads as 0 leads to the default route and returns an error.
Task<ErrorPtr> RvBGameView::CheckEventId(Shell::ViewContext context)
{
    int64_t const cachedId = CurrentSuperGame()->Id();
    int64_t id = cachedId;
    if (context.RouteParams.contains("eventid")) {
        id = StringExtensions::AsLong(context.GetParam("eventid"));
        if (id == 0) {
            Shell::Router::Default();
            co_return Error::InvalidParameters();
        }
    }
    if (id == cachedId)
        co_return nullptr;

    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const loaded = co_await _loading.Only(Events().LoadSuperEvent(id, /*configVersion=*/0));
    co_return loaded.Error();
}

// The subscriptions end first, so that the answers to the sync don't reach the closing view. The
// derived OnClose runs before the sending.
void RvBGameView::OnClose(bool /*isRoutingBack*/)
{
    _whileOpen.Clear();
    OnClose();
    // Unsent edits count too, because the right to edit may have been lost while the view was
    // open.
    if (_ignoreAutomaticGameSync && CurrentSuperGame()->Id() > 0 && (_canEdit || Events().HasUnsentEdits()))
        TaskUtils::Forget(SendEdits());
}

// Static, since it runs on after the view has closed and must not use its members.
Task<> RvBGameView::SendEdits()
{
    // Read before the sync, which can change the answer. Without edits of the user's own, a
    // failure is not reported.
    bool const isEdited = Events().HasUnsentEdits();
    auto error = co_await ForceSyncGame();
    if (!error)
        error = co_await RefreshCurrentRound();
    if (!isEdited || error == Error::Canceled())
        co_return;
    EventScreens::Report(error, "RvBGameView::OnClose");
    GameSession::TellOfRefusedEdit(*CurrentSuperGame(), error);
}

// A view that syncs automatically refreshes on each return. One that holds its edits back does so
// only after a long absence: away since uptime 100, it refreshes at 220 but not at 219.
void RvBGameView::OnFocusEvent(bool hasFocus)
{
    auto const now = Device::Clock::Get().Uptime();
    if (!hasFocus) {
        _focusLostAt = now;
        return;
    }
    bool const wasAwayLong = now - _focusLostAt >= ForceRefreshPeriod;
    if (CurrentSuperGame()->Id() > 0 && (!_ignoreAutomaticGameSync || wasAwayLong))
        TaskUtils::Forget(Events().Refresh(/*forceSync=*/false));
}

Task<ErrorPtr> RvBGameView::ForceSyncGame() { return Events().Refresh(/*forceSync=*/true); }

// A current game that has no parent, or belongs to another event, is no error; there is just
// nothing to fetch.
Task<ErrorPtr> RvBGameView::RefreshCurrentRound()
{
    int64_t const parentId = GameManager::Current()->Parent.Id;
    if (parentId == 0 || parentId != CurrentSuperGame()->Id())
        co_return nullptr;
    co_return co_await GameManager::ForceRefreshCurrentGame();
}

MemberTable const& RvBGameView::Members()
{
    static auto const table = MemberTable::Of<RvBGameView, ViewBase>({
        Field<&RvBGameView::_ignoreAutomaticGameSync>(),
    });
    return table;
}

}
