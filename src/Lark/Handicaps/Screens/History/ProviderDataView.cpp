/*
 * Keeps a view of the federation's rounds in step with the provider manager. Opening it subscribes
 * to changes and starts LoadData, which shows the known rounds at once and again after fetching.
 * ShowRounds chooses between content and the empty state, and a derived view fills in the content
 * through PopulateWHSHistory.
 */
#include "Lark/Handicaps/Screens/History/ProviderDataView.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void ProviderDataView::OnOpen(Shell::ViewContext const&, bool)
{
    auto& manager = Whs().Manager;
    // Opening again without a close in between must not leave two sets of subscriptions.
    _subscriptions.Clear();
    _subscriptions += manager.OnProviderChange.Add([this] { TaskUtils::Forget(LoadData()); });
    _subscriptions += manager.OnProviderDataChanged.Add([this] {
        // During a load the change is passed over, as LoadData shows the rounds itself once its
        // wait is over.
        if (!_load.IsWaiting())
            ShowRounds();
    });
    TaskUtils::Forget(LoadData());
}

void ProviderDataView::OnClose(bool) { _subscriptions.Clear(); }

Task<> ProviderDataView::LoadData()
{
    auto& manager = Whs().Manager;
    if (!ProviderAPI::IsReady()) { // Nobody knows whether there are rounds.
        _state->ShowLoading();
        auto const accounts = co_await _load.Only(ProviderAPI::SyncLinkedAccounts());
        if (accounts.HasError()) {
            _state->ShowFailed(accounts.Error());
            co_return;
        }
    }
    ShowRounds();
    if (!manager.IsLoggedIn())
        co_return;
    // ShowRounds has just shown the empty state, which would be premature while the fetch may
    // still bring rounds.
    if (manager.RoundHistory().empty())
        _state->ShowLoading();
    auto const error = co_await _load.Only(manager.UpdateAllData());
    // Runs after a failure too. The failed state then replaces the empty one, but only if there
    // are no rounds to keep.
    ShowRounds();
    ReportError(error, "WHSHistoryView::LoadData");
    if (error && manager.RoundHistory().empty()) // Else the rounds that are known stay.
        _state->ShowFailed(error);
}

void ProviderDataView::ShowRounds()
{
    auto const& manager = Whs().Manager;
    if (!manager.IsLoggedIn() || manager.RoundHistory().empty())
        return ShowEmpty();
    PopulateWHSHistory(manager.RoundHistory());
    _state->ShowContent();
}

// A golfer who has linked an account only has to play.
void ProviderDataView::ShowEmpty()
{
    _state->GetNode()->FindDeep("EmptyButton")->SetActive(!Whs().Manager.IsLoggedIn());
    _state->ShowEmpty();
}

void ProviderDataView::OnClick_Back() { Shell::Router::PreviousOrDefault(); }

MemberTable const& ProviderDataView::Members()
{
    static auto const table = MemberTable::Of<ProviderDataView, ViewBase>({
        Field<&ProviderDataView::_state>(),
        Handler<&ProviderDataView::LoadData>(),
        Handler<&ProviderDataView::OnClick_Back>(),
    });
    return table;
}

}
