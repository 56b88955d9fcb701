/*
 * Shows one round to the organiser, who can remove it, close or reopen it, and go on to its
 * settings. Opening and later changes both fill the page through OnTournamentChanged. Removal is
 * the delicate path, because deleting the round also changes the tournament that this page is
 * showing: _isRemoving keeps that change from being handled as a removal made elsewhere, and
 * OnClick_RemoveRound then picks the next page itself.
 */
#include "Core/Hub.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundGroupingsButton.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundManagementPage.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfig.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Game::EventRoundPtr;
using Game::GameEventPtr;
using Shell::Router;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

// The organiser's page of one round of a tournament.
class MultiroundRoundManagementView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members();

private:
    void OnTournamentOpen(Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round,
        Game::RoundGroupPtr const& group) override
    {
        if (!EventScreens::NeedRound(round, "MultiroundRoundManagementView::OnOpen"))
            return;
        // Sent on opening alone, not with each change.
        Hub::Publish(OverlayRefreshMessage());
        OnTournamentChanged(game, round, group);
    }

    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        // The order counts. The round may be null and is tested before it is dereferenced, and
        // while this page removes the round, LeavesRemovedRound isn't called at all, so the page
        // is not left twice.
        if (round && (_isRemoving || !LeavesRemovedRound(*game, *round)))
            _page->Show(game, round, RoundGroupings::OfTournament(*game, *round));
    }

    void OnClose() override
    {
        _page->Close();
        // The next opening has to react again to a round that was removed elsewhere.
        _isRemoving = false;
    }

    Task<> OnClick_RemoveRound()
    {
        // The last round can't be removed: with one round the popup ends the matter, with two the
        // removal goes on to the confirmation.
        if (GameManager::Current()->Rounds.size() < 2) {
            Shell::PopupManager::Ok(
                Get("Popup_CannotDeleteLastRound_Title"), Get("Popup_CannotDeleteLastRound_Content"));
            co_return;
        }
        if (!co_await _action.Only(RoundManagementPage::ConfirmRemoval()))
            co_return;
        // Created after the confirmation, so that input is still free for the prompt. It lives
        // until the coroutine ends, which covers the delete, the error path and the navigation.
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        // Has to be set before the delete, since the change may arrive while this is still waiting
        // for the answer.
        _isRemoving = true;
        auto const error = co_await _action.Only(GameManager::DeleteRound(GameManager::CurrentRoundId()));
        if (error)
            co_return EventScreens::ShowAndReport(error, "MultiroundRoundManagementView::OnClick_RemoveRound");
        if (RoundManagementPage::CameFromGameView()) {
            // Emptied before moving on, so that going back from the landing page doesn't lead to
            // pages of the deleted round.
            Router::History().Clear(/*keepLatest=*/false);
            Router::Next("/multiround/landingpage");
        } else {
            Router::PreviousOrDefault();
        }
    }

    Task<> OnClick_ToggleRoundClosed(bool close)
    {
        // One handler serves both ways, true to close and false to open again. Without a yes to
        // the prompt nothing happens.
        if (co_await _action.Only(RoundManagementPage::ConfirmToggle(close)))
            co_await RoundManagementPage::ToggleRoundClosed(close);
    }

    void OnClick_AdjustCourse() { MultiroundRoundConfig::Open(RoundConfigPage::Course, {}); }
    void OnClick_EditGameFormats() { MultiroundRoundConfig::Open(RoundConfigPage::GameFormats, {}); }
    void OnClick_Share() { _page->Share(); }

    Handle<RoundManagementPage> _page;

    bool _isRemoving = false; // By this page, which then leads on itself.
    Stage::LatestLoad _action{this};
};

MemberTable const& MultiroundRoundManagementView::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundManagementView, MultiroundViewLayer>({
        Field<&MultiroundRoundManagementView::_page>(),
        Handler<&MultiroundRoundManagementView::OnClick_RemoveRound>(),
        Handler<&MultiroundRoundManagementView::OnClick_ToggleRoundClosed>(),
        Handler<&MultiroundRoundManagementView::OnClick_AdjustCourse>(),
        Handler<&MultiroundRoundManagementView::OnClick_EditGameFormats>(),
        Handler<&MultiroundRoundManagementView::OnClick_Share>(),
    });
    return table;
}

static auto const Registered =
    Stage::ComponentType::Add<MultiroundRoundManagementView>("MultiroundRoundManagementView");

}
