/*
 * Shows one round and sends its visitor on to scoring, groups, course or leaderboards. Opening and
 * later changes both go through OnTournamentChanged, which fills the page. The page's status is
 * the shared piece: once Show has run, it decides whether the visitor counts as a spectator, what
 * the analytics report and where OnClick_OpenGame leads.
 */
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundStatusPage.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfig.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace GameSession;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Shell::Router;

// A round of a tournament, from where its players go on to score.
class MultiroundRoundStatusView final : public MultiroundViewLayer, public IRefreshable {
public:
    static MemberTable const& Members();

    // Starts the reload and returns at once; nothing here waits for it.
    void Refresh() override { TaskUtils::Forget(EventScreens::RefreshGame("MultiroundRoundStatusView::Refresh")); }

private:
    void OnTournamentOpen(Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round,
        Game::RoundGroupPtr const& group) override
    {
        if (!EventScreens::NeedRound(round, "MultiroundRoundStatusView::OnOpen"))
            return;
        _page->Open();
        OnTournamentChanged(game, round, group);
        // Comes last, because the status it names is that of the page just filled.
        Services::Need<GameService>().Analytics.TrackUserTournamentRoundView(game, round, _page->Status().Name());
    }

    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        if (!round || LeavesRemovedRound(*game, *round))
            return;
        // Kept for OnClick_CourseInfo, which gets no round.
        _courseId = round->CourseId();
        _page->Show(game, round, {.CanEdit = CanEdit(), .Groupings = RoundGroupings::OfTournament(*game, *round)});
        // Must follow Show, which brings the status up to date. Someone whose status is only to
        // watch becomes a spectator, but not if they can edit: true and true give false here, and
        // OnClick_OpenGame makes up for it.
        GameManager::UpdateSpectateState(_page->Status().OnlyWatches() && !CanEdit());
    }

    void OnClose() override { _page->Close(); }

    void OnClick_OpenGame()
    {
        auto& routing = Services::Need<GameService>().Routing;
        auto const& status = _page->Status();
        // The first case that fits wins. An editor without a group goes to choose one, even before
        // the round is tested for being playable. Whoever can play goes to enter scores, and all
        // others end at the leaderboards.
        if (CanEdit() && status.Status == RoundStatus::NoAssignedGroup)
            return routing.RouteToMultiroundGroupSelect();
        if (status.IsPlayable())
            return routing.RouteToEnterScore();
        // OnTournamentChanged never makes an editor a spectator, so it is done here, before the
        // leaderboards open.
        if (CanEdit())
            GameManager::UpdateSpectateState(/*forceSpectate=*/true);
        routing.RouteToLeaderboards();
    }

    void OnClick_EditRound() { Services::Need<GameService>().Routing.RouteToMultiroundRoundManagement(); }
    void OnClick_ViewGroups() { Services::Need<GameService>().Routing.RouteToMultiroundGroupsList(); }
    void OnClick_CourseInfo() { Router::Next("/courses/show/" + std::to_string(_courseId)); }
    void OnClick_ViewTournament() { Router::Next("/multiround/landingpage"); }
    void OnClick_OpenGameSettings() { MultiroundRoundConfig::Open(RoundConfigPage::GameFormats, {}); }

    Handle<RoundStatusPage> _page;

    int64_t _courseId = 0;
};

MemberTable const& MultiroundRoundStatusView::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundStatusView, MultiroundViewLayer>({
        Field<&MultiroundRoundStatusView::_page>(),
        Handler<&MultiroundRoundStatusView::OnClick_OpenGame>(),
        Handler<&MultiroundRoundStatusView::OnClick_EditRound>(),
        Handler<&MultiroundRoundStatusView::OnClick_ViewGroups>(),
        Handler<&MultiroundRoundStatusView::OnClick_CourseInfo>(),
        Handler<&MultiroundRoundStatusView::OnClick_ViewTournament>(),
        Handler<&MultiroundRoundStatusView::OnClick_OpenGameSettings>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundRoundStatusView>("MultiroundRoundStatusView");

}
