/*
 * Shows a golfer's main averages and rates under a filter. Load does the work: it fetches the
 * filtered list, tells a filter without matches from a golfer without rounds, and fills the
 * labels. A filter chosen in the widget or in the overlay goes through UpdateFilter, which stores
 * it and has the data loaded again. The list is kept, since the overlay with the cards opens on
 * it.
 */
#include "Core/Task.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/StatsFilter.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatisticsWidgetsOverlay.h"
#include "Lark/Statistics/Screens/Filter/StatsFilterOverlay.h"
#include "Lark/Statistics/Screens/Filter/StatsFilterWidget.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Screens/StatisticsSubView.h"
#include "Lark/Statistics/Screens/StatsHint.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

// The seven main figures under a filter. Each opens its card.
class StatisticsCategoriesView final : public StatisticsSubView {
public:
    static MemberTable const& Members();

private:
    void OnOpen() override;
    // One golfer's filter isn't carried over to the next.
    void OnUserChanged() override { _filter = {}; }
    Task<> Load(Api::UserObjectPtr user) override;
    void UpdateFilter(StatsFilter const& filter);
    void PopulateView(StatsObject const& record);

    void OnClick_OpenfiltersView();
    void OnClick_OpenWidgetsView(int tab);

    Handle<Label> _scoring;
    Handle<Label> _fairways;
    Handle<Label> _greens;
    Handle<Label> _upDown;
    Handle<Label> _sandsaves;
    Handle<Label> _putting;
    Handle<Label> _penalties;
    Handle<StatsFilterWidget> _statsFilterWidget;
    Handle<Node> _noFilterMatches;
    Handle<Ads::AdElement> _adElement;

    // Empty until a load succeeds. A failed load leaves the former list in place.
    StatsListPtr _stats;
    StatsFilter _filter;
};

void StatisticsCategoriesView::OnOpen()
{
    // Only the number of rounds is set on opening; whatever else the filter holds stays as it was.
    _filter.Rounds = 20;
    if (_adElement->TryShow())
        _adElement->TrackImpression();
    Analytics::Log("StatisticsCategoriesView");
}

void StatisticsCategoriesView::UpdateFilter(StatsFilter const& filter)
{
    _filter = filter;
    UpdateData();
}

Task<> StatisticsCategoriesView::Load(Api::UserObjectPtr user)
{
    // Comes before the fetch, so that the widget shows the new filter while its figures are still
    // loading.
    _statsFilterWidget->Setup(_filter, [this](StatsFilter const& filter) { UpdateFilter(filter); });
    _state->ShowLoading();
    auto const stats = co_await _load.Only(StatsAPI::FetchUserStatsById(user->UserId, _filter));
    if (stats.HasError())
        co_return _state->ShowFailed(stats.Error());
    _stats = stats.Value();

    // RoundsPlayed is optional, and an empty optional is never greater than 0. So a missing list,
    // record or count is no match either.
    bool const hasMatches = RecordOf(_stats).RoundsPlayed > 0;
    if (!hasMatches) {
        // No match can have two reasons, so a second request, without the filter, asks for the
        // total. A total of 0 leads to the empty state. With a total of 12 the filter is the
        // reason, and the content appears with the note that nothing matches. If this request
        // fails, the page does the same as with 12.
        auto const totals =
            co_await _load.Only(Services::Need<Results::UserRoundsService>().StatsAPI.UserGameStats(user->UserId));
        if (!totals.HasError() && totals.Value().TotalRoundsPlayed == 0)
            co_return _state->ShowEmpty();
    }
    _noFilterMatches->SetActive(!hasMatches);
    PopulateView(RecordOf(_stats));
    _state->ShowContent();
    if (hasMatches)
        _onboarding->TryShowOnboarding();
}

// The rates are fractions: under "0%" a rate of 0.456 shows as 46%. The averages get one decimal.
// A missing figure shows as a plain "-" in the label's own colour, not as the grey default of
// StatText.
void StatisticsCategoriesView::PopulateView(StatsObject const& record)
{
    _scoring->SetText(StatText(record.StrokesPerRound, "N1", "-"));
    _fairways->SetText(StatText(record.FairwayHitRate, "0%", "-"));
    _greens->SetText(StatText(record.GIRRate, "0%", "-"));
    _upDown->SetText(StatText(record.UpAndDownRate, "0%", "-"));
    _sandsaves->SetText(StatText(record.BunkerSaveRate, "0%", "-"));
    _putting->SetText(StatText(record.PuttsPerRound, "N1", "-"));
    _penalties->SetText(StatText(record.PenaltiesPerRound, "N1", "-"));
}

void StatisticsCategoriesView::OnClick_OpenfiltersView()
{
    // The overlay works on a list of golfers with a filter each. Just one goes in here, so the
    // chosen filter is read from the front.
    if (auto const user = Shell::SignedInUser())
        StatsFilterOverlay::Open(
            {{user, _filter}}, [this](auto const& players) { UpdateFilter(players.front().Filter); });
}

void StatisticsCategoriesView::OnClick_OpenWidgetsView(int tab)
{
    StatisticsWidgetsOverlay::Open({Shell::SignedInUserId(), _stats, StatsDataType::Categories, _filter}, tab);
}

MemberTable const& StatisticsCategoriesView::Members()
{
    static auto const table = MemberTable::Of<StatisticsCategoriesView, StatisticsSubView>({
        Field<&StatisticsCategoriesView::_scoring>(),
        Field<&StatisticsCategoriesView::_fairways>(),
        Field<&StatisticsCategoriesView::_greens>(),
        Field<&StatisticsCategoriesView::_upDown>(),
        Field<&StatisticsCategoriesView::_sandsaves>(),
        Field<&StatisticsCategoriesView::_putting>(),
        Field<&StatisticsCategoriesView::_penalties>(),
        Field<&StatisticsCategoriesView::_statsFilterWidget>(),
        Field<&StatisticsCategoriesView::_noFilterMatches>(),
        Field<&StatisticsCategoriesView::_adElement>(),
        Handler<&StatisticsCategoriesView::OnClick_OpenfiltersView>(),
        Handler<&StatisticsCategoriesView::OnClick_OpenWidgetsView>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsCategoriesView>("StatisticsCategoriesView");

}
