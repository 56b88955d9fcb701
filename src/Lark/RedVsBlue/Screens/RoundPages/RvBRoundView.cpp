/*
 * Shows a round to its players and organisers and chooses from its status where the main button
 * leads. Opening checks the route, refreshes a game that lags behind its event, and turns away
 * users who neither edit nor play before the page is opened. After that, every change of the game
 * passes through OnCurrentGameChanged, which refills the page, updates the spectate state and
 * stores the admin flag and course id that the click handlers read.
 */
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/RoundPages/MatchGroupings.h"
#include "Lark/RedVsBlue/Screens/Rounds/RvBRoundConfig.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundStatusPage.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using namespace GameSession;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Shell::Router;
using Tournaments::RoundStatus;
namespace EventScreens = Tournaments::EventScreens;

// A round of a Red-vs-Blue event, from where its players go on to score. Others are sent to its leaderboard.
class RvBRoundView final : public GameSession::GameView, public IRefreshable {
public:
    static MemberTable const& Members();

    void Refresh() override
    {
        Games().Analytics.Log("RvBRoundView_Refresh");
        TaskUtils::Forget(EventScreens::RefreshGame("RvBRoundView::Refresh"));
    }

private:
    static GameService& Games() { return Services::Need<GameService>(); }

    using GameView::OnClose;
    using GameView::OnOpen;

    void OnOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const& round,
        Game::RoundGroupPtr const&) override
    {
        // This route names the game, not the round. If another game is loaded, null is passed on
        // and the page is not opened.
        bool const isLoaded = StringExtensions::AsLong(context.GetParam("gameid")) == game->Id();
        if (EventScreens::NeedRound(isLoaded ? round : nullptr, "RvBRoundView::OnOpen"))
            TaskUtils::Forget(UpdateAndOpen(game));
    }

    // Takes the pointer by value, since the coroutine can still be running after the reference
    // given to OnOpen has gone.
    Task<> UpdateAndOpen(GameEventPtr game)
    {
        auto const event = Games().RvBService.CurrentSuperGameEvent();
        // The game carries its parent's configuration version from when it was loaded. An event at
        // version 7 against 6 in the game forces a refresh; equal versions, or a loaded event that
        // is not the parent, do not.
        if (event->Id() == game->Parent.Id && event->ConfigVersion > game->Parent.ConfigVersion)
            co_await _updating.Only(GameManager::ForceRefreshCurrentGame());

        // Read after the wait, so that a refreshed round is the one used.
        auto const round = GameManager::CurrentRound();
        if (!GamePermissions::IsAllowedToEditAppTournament(game) && !IsParticipant(*game)) {
            // Takes this page out of the history first; otherwise going back from the leaderboard
            // would land here and be redirected again.
            Router::History().RemoveLatest();
            co_return Games().Routing.RouteToLeaderboards();
        }
        _page->Open();
        OnCurrentGameChanged(game, round, nullptr);
        // Comes last because the status it logs is the one worked out for the game just shown.
        Games().Analytics.TrackRvBTournamentRoundView(game, round, _page->Status().Name());
    }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        if (!round)
            return;
        _isAdmin = GamePermissions::IsAllowedToEditAppTournament(game);
        _courseId = round->CourseId();
        _roundOrder->SetText(EventScreens::RoundTitle(round->Order));
        _page->Show(
            game, round, {.CanEdit = _isAdmin, .Groupings = GetMatchGroupings(game, round), .HasMatches = true});

        // Read after Show, so that it describes this game and round rather than the previous ones.
        auto const& status = _page->Status();
        bool const isWaiting = status.Status == RoundStatus::NoAssignedGroup;
        // A user still waiting for a group has none that could be closed, so the group is only
        // asked about otherwise.
        bool const isOver = status.Status == RoundStatus::Finished || (!isWaiting && status.IsGroupClosed());
        // An organiser spectates once the round is finished or their group is closed, and not
        // while waiting for a group. For others the status alone decides.
        GameManager::UpdateSpectateState(_isAdmin ? isOver : status.OnlyWatches());
        // Meant for a player left without a group. An organiser in the same state is sent to
        // choose one by OnClick_OpenGame.
        if (!_isAdmin && isWaiting && !status.Group && IsParticipant(*game))
            _page->OfferViewing();
    }

    void OnClose() override { _page->Close(); }

    static bool IsParticipant(Game::GameEvent const& game) { return game.HasPlayer(Shell::SignedInUserId()); }

    void OnClick_OpenGame()
    {
        // The first match wins: an organiser without a group chooses one, a playable round leads
        // to score entry, and whatever remains goes to the leaderboard. A finished round that is
        // not playable therefore ends at the leaderboard for everyone.
        auto const& status = _page->Status();
        if (_isAdmin && status.Status == RoundStatus::NoAssignedGroup)
            return Games().Routing.RouteToRvBGroupSelect();
        if (status.IsPlayable())
            return Games().Routing.RouteToEnterScore();
        // Organisers are switched to spectating before the leaderboard opens, whatever
        // OnCurrentGameChanged had set.
        if (_isAdmin)
            GameManager::UpdateSpectateState(/*forceSpectate=*/true);
        Games().Routing.RouteToLeaderboards();
    }

    void OnClick_CourseInfo()
    {
        Games().Analytics.Log("RvBRoundView_OpenCourseInfo");
        // Uses the course of the round last shown; the id is 0 until a round has been shown.
        Router::Next("/courses/show/" + std::to_string(_courseId));
    }

    void OnClick_OpenGameSettings()
    {
        RvBRoundConfig::Open(
            GameManager::Current(), GameManager::CurrentRound(), Tournaments::RoundConfigPage::GameFormats, {});
    }

    // The management page compares the id in its route with the current round, so the current id
    // is what has to be passed.
    void OnClick_EditRound() { Router::Next("/rvb/roundmanagement/" + std::to_string(GameManager::CurrentRoundId())); }
    void OnClick_ViewGroups() { Router::Next("/rvb/groupslist"); }
    void OnClick_ViewTournament() { Games().Routing.RouteToRvBLandingPage(GameManager::Current()->Parent.Id); }
    void OnClick_Previous() { EventScreens::GoBack(); }

    Handle<Tournaments::RoundStatusPage> _page;
    Handle<Stage::Label> _roundOrder;

    bool _isAdmin = false;
    int64_t _courseId = 0;
    Stage::LatestLoad _updating{this};
};

MemberTable const& RvBRoundView::Members()
{
    static auto const table = MemberTable::Of<RvBRoundView, GameView>({
        Field<&RvBRoundView::_page>(),
        Field<&RvBRoundView::_roundOrder>(),
        Handler<&RvBRoundView::OnClick_OpenGame>(),
        Handler<&RvBRoundView::OnClick_CourseInfo>(),
        Handler<&RvBRoundView::OnClick_OpenGameSettings>(),
        Handler<&RvBRoundView::OnClick_EditRound>(),
        Handler<&RvBRoundView::OnClick_ViewGroups>(),
        Handler<&RvBRoundView::OnClick_ViewTournament>(),
        Handler<&RvBRoundView::OnClick_Previous>(),
    });
    return table;
}

// The variable itself is not read here; its initialiser registers the view under this name during
// static initialisation.
static auto const Registered = Stage::ComponentType::Add<RvBRoundView>("RvBRoundView");

}
