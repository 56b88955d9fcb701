/*
 * Lets an organiser share, close, reopen, adjust or remove a round, working on the game and round
 * that GameManager holds as current. Opening checks the round against the route, starts loading
 * the parent event without waiting for it, and fills the page; later changes of the game refill it
 * through the same method. Removing a round depends on the parent event's number of rounds, so
 * that path waits for the event before it goes on.
 */
#include "Core/Hub.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/RoundPages/MatchGroupings.h"
#include "Lark/RedVsBlue/Screens/Rounds/RvBRoundConfig.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundManagementPage.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using namespace GameSession;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Shell::Router;
using Texts::ScriptLocalization::Get;
using Tournaments::RoundConfigPage;
using Tournaments::RoundManagementPage;
namespace EventScreens = Tournaments::EventScreens;

// The organiser's page of one round of a Red-vs-Blue event.
class RvBRoundManagementView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    static RvBService& Events() { return Services::Need<GameService>().RvBService; }
    // Reads the current game and round at the moment of the call, so it has to run while they are
    // still loaded. "AdjustCourse" is logged as "RvBRoundManagement_AdjustCourse".
    static void Track(std::string const& action)
    {
        Services::Need<GameService>().Analytics.Log(
            GameManager::Current(), GameManager::CurrentRound(), "RvBRoundManagement_" + action);
    }

    using GameView::OnClose;
    using GameView::OnOpen;

    void OnOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const& round,
        Game::RoundGroupPtr const& group) override
    {
        // A round other than the one in the route counts as none: with 12 in the route and 15
        // current, null goes to NeedRound and the page is not filled.
        bool const isLoaded = StringExtensions::AsLong(context.GetParam("roundid")) == GameManager::CurrentRoundId();
        if (!EventScreens::NeedRound(isLoaded ? round : nullptr, "RvBRoundManagementView::OnOpen"))
            return;
        Hub::Publish(Tournaments::OverlayRefreshMessage());
        // The page can be shown from the game and round alone, so nothing waits here.
        // OnClick_RemoveRound makes the same call again and reports its error.
        TaskUtils::Forget(LoadEvent());
        OnCurrentGameChanged(game, round, group);
    }

    static Task<ErrorPtr> LoadEvent()
    {
        int64_t const parentId = GameManager::Current()->Parent.Id;
        // An event that is already loaded is kept, which makes repeated calls cheap. A null error
        // means success.
        if (Events().CurrentSuperGameEvent()->Id() == parentId)
            co_return nullptr;
        auto const event = co_await Events().LoadSuperEvent(parentId, /*configVersion=*/0);
        co_return event.Error();
    }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        // Without a round, the title and page keep what they last showed.
        if (!round)
            return;
        _title->SetText(EventScreens::RoundTitle(round->Order));
        _page->Show(game, round, GetMatchGroupings(game, round));
    }

    void OnClose() override { _page->Close(); }

    Task<> OnClick_RemoveRound()
    {
        // The load begun on opening may have failed or still be running. Without this wait, the
        // count below could be taken from another event.
        if (auto const error = co_await _action.Only(LoadEvent()))
            co_return EventScreens::ShowAndReport(error, "RvBRoundManagementView::OnClick_RemoveRound");
        // The last round cannot be removed: an event with one round stops here, one with two goes
        // on to the confirmation.
        if (Events().CurrentSuperGameEvent()->Children.size() < 2) {
            Shell::PopupManager::Ok(
                Get("RvBRoundManagement_CannotRemoveRound_Title"), Get("RvBRoundManagement_CannotRemoveRound_Content"));
            co_return;
        }
        Track("RemoveRound");
        if (co_await _action.Only(RoundManagementPage::ConfirmRemoval()))
            co_await RemoveRound();
        else
            Track("RemoveRound_Cancel");
    }

    Task<> RemoveRound()
    {
        // Lives until the coroutine ends, so input stays blocked during the request and the
        // navigation after it.
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        // Read up front, because the route at the end is built after LeaveEvent.
        int64_t const eventId = GameManager::Current()->Parent.Id;
        // Each round is a game of its own under the event, so removing the round means deleting
        // that game for everybody.
        auto const error = co_await _action.Only(Services::Need<Results::UserRoundsService>().DeleteGame(
            GameManager::Current()->Id(), /*deleteForAll=*/true, /*newCreatorId=*/0));
        if (error)
            co_return EventScreens::ShowAndReport(error, "RvBRoundManagementView::RemoveRound");
        // Logged before leaving, while there is still a current game and round for Track to read.
        Track("RoundRemoved");
        // Going back is enough unless the user came from the game view. That view belongs to the
        // round just deleted, so in that case the whole history is dropped and the event's landing
        // page is opened instead.
        if (!RoundManagementPage::CameFromGameView())
            co_return EventScreens::GoBack();
        EventScreens::LeaveEvent(); // So that the event is fetched anew.
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/rvb/landingpage/" + std::to_string(eventId));
    }

    Task<> OnClick_ToggleRoundClosed(bool close)
    {
        // Declining leaves no trace in the analytics, unlike a declined removal, which is logged
        // as a cancel.
        if (!co_await _action.Only(RoundManagementPage::ConfirmToggle(close)))
            co_return;
        Track(close ? "CloseRound" : "OpenRound");
        co_await RoundManagementPage::ToggleRoundClosed(close);
    }

    void OnClick_AdjustCourse()
    {
        Track("AdjustCourse");
        // Differs from OnClick_EditGameFormats only in the page at which the configuration opens.
        RvBRoundConfig::Open(GameManager::Current(), GameManager::CurrentRound(), RoundConfigPage::Course, {});
    }

    void OnClick_EditGameFormats()
    {
        Track("EditGameFormats");
        RvBRoundConfig::Open(GameManager::Current(), GameManager::CurrentRound(), RoundConfigPage::GameFormats, {});
    }

    void OnClick_Share()
    {
        Track("ShareGame");
        _page->Share();
    }

    void OnClick_Previous() { EventScreens::GoBack(); }

    Handle<RoundManagementPage> _page;
    Handle<Stage::Label> _title;

    Stage::LatestLoad _action{this};
};

MemberTable const& RvBRoundManagementView::Members()
{
    static auto const table = MemberTable::Of<RvBRoundManagementView, GameView>({
        Field<&RvBRoundManagementView::_page>(),
        Field<&RvBRoundManagementView::_title>(),
        Handler<&RvBRoundManagementView::OnClick_RemoveRound>(),
        Handler<&RvBRoundManagementView::OnClick_ToggleRoundClosed>(),
        Handler<&RvBRoundManagementView::OnClick_AdjustCourse>(),
        Handler<&RvBRoundManagementView::OnClick_EditGameFormats>(),
        Handler<&RvBRoundManagementView::OnClick_Share>(),
        Handler<&RvBRoundManagementView::OnClick_Previous>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBRoundManagementView>("RvBRoundManagementView");

}
