/*
 * Runs the page with the two challenge tabs and congratulates the golfer on completed challenges.
 * OnOpen sets up the tabs and starts a load; LoadAndPopulateContent draws the stored data, then
 * asks for progress, completions and the list, in that order, and draws again. UpdateData passes
 * the challenges to the content filler, which filters them by tab, and writes the tab titles.
 * Completions wait in a per-user list, shared by all instances of the view, until one can show
 * them.
 */
#include <utility>

#include "Core/Format.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeCompletedView.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeListType.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengesContentFiller.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;
using Texts::ScriptLocalization::Get;

namespace {

// The server reports a completion only once. A golfer who has gone to another page meanwhile is congratulated at the
// next visit.
PerUser<ChallengeList> s_completed;

}

// The running and the ended challenges. It shows the stored ones at once, and then has the server count again.
class ChallengesView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnLanguageChanged() override { Refresh(); } // Their texts come from the server.
    Task<> LoadAndPopulateContent(bool forceRefresh);
    void UpdateData(ChallengesById const& challenges);
    void Refresh() { TaskUtils::Forget(LoadAndPopulateContent(/*forceRefresh=*/true)); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Node> _backButton;
    Handle<Controls::SlidingTabIndicator> _tabController;
    Handle<Label> _activeTitle;
    Handle<Label> _inactiveTitle;
    Handle<ChallengesContentFiller> _contentFiller;

    bool _hasOpened = false;
    bool _areKnown = false; // Else nobody can count them.
    LatestLoad _load{this, LatestLoad::Until::Released}; // For the completions.
};

void ChallengesView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    // A refresh of an already opened page only scrolls up and loads nothing. On the first opening
    // the flag was still false, so IsRefresh is ignored.
    if (std::exchange(_hasOpened, true) && context.IsRefresh)
        return _contentFiller->ScrollUp();
    _backButton->SetActive(context.GetParamOrDefault("nobottombar") == "true");
    // Coming back keeps the tab that was selected; a fresh visit starts at 0, the active one.
    int const tab = isPrevious ? _tabController->ActiveTabIndex() : 0;
    _tabController->Init(tab, [this](int newTab, int) { _contentFiller->SetListType(ChallengeListType(newTab)); });
    _contentFiller->SetListType(ChallengeListType(tab));
    TaskUtils::Forget(LoadAndPopulateContent(/*forceRefresh=*/false));
}

Task<> ChallengesView::LoadAndPopulateContent(bool forceRefresh)
{
    auto& api = Services::Need<ChallengesAPI>();
    auto const stored = api.Challenges();
    _areKnown = !stored.empty();
    UpdateData(stored);
    // UpdateData has just drawn an empty list, so the loading state must come after it.
    if (stored.empty())
        _contentFiller->ShowLoading();

    // Taken before the first wait. IsCurrent is asked before anything is shown, as the signed-in
    // user may change during the waits.
    auto const unshown = s_completed.Hold();
    auto const refreshError = co_await _load.Also(api.RefreshProgress());
    if (!refreshError && ShouldUpdate()) {
        auto const completed = co_await _load.Also(api.CheckCompleted(Shell::SignedInUserId()));
        unshown->insert(unshown->end(), completed.Value().begin(), completed.Value().end());
    }
    // Runs even after a failed refresh, to show leftovers from an earlier visit. The exchange
    // empties the list, so nothing is shown twice.
    if (ShouldUpdate() && unshown.IsCurrent())
        ChallengeCompletedView::Open(std::exchange(*unshown, {}));
    auto const fetchError = co_await _load.Also(api.Fetch(forceRefresh));
    if (fetchError) {
        fetchError->DebugLog("ChallengesView::Fetch: ");
        // With stored challenges on screen a failed fetch is only logged.
        if (stored.empty())
            _contentFiller->ShowFailed(fetchError);
        co_return;
    }
    if (!ShouldUpdate())
        co_return;
    auto const seenError = co_await _load.Also(api.MarkAllAsSeen());
    // Not fatal: the fetched challenges are still shown.
    if (seenError)
        seenError->DebugLog("ChallengesView::MarkAllAsSeen: ");
    // Must precede UpdateData, so that an empty tab now reads "(0)" instead of showing no count.
    _areKnown = true;
    UpdateData(api.Challenges());
}

void ChallengesView::UpdateData(ChallengesById const& challenges)
{
    auto const title = [&](char const* term, ChallengeListType type) {
        if (!_areKnown)
            return Get(term);
        // Uses the same ListChallenges as the content filler, so the number matches the cards in
        // the tab.
        return Format::Text("{0} ({1})", Get(term), int(ListChallenges(challenges, type).size()));
    };
    _contentFiller->SetChallenges(challenges);
    _activeTitle->SetText(title("ChallengesActive", ChallengeListType::Active));
    _inactiveTitle->SetText(title("ChallengesEnded", ChallengeListType::Past));
    _tabController->UpdateIndicatorNextFrame();
}

MemberTable const& ChallengesView::Members()
{
    static auto const table = MemberTable::Of<ChallengesView, ViewBase>({
        Field<&ChallengesView::_backButton>(),
        Field<&ChallengesView::_tabController>(),
        Field<&ChallengesView::_activeTitle>(),
        Field<&ChallengesView::_inactiveTitle>(),
        Field<&ChallengesView::_contentFiller>(),
        Handler<&ChallengesView::Refresh>(),
        Handler<&ChallengesView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesView>("ChallengesView");

}
