/*
 * Opens a sheet with all cards as pages and gives each of them the same data. Setup fills the
 * cards first and then turns to the requested page. OnPageChanged reports each newly viewed page
 * once, with _viewedPage telling it what was reported last.
 */
#include "Lark/Statistics/Screens/Cards/StatisticsWidgetsOverlay.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Statistics/Screens/StatsHint.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

#include <array>
#include <utility>

namespace Lark::Statistics {

using namespace Stage;

// Indexed by page like _widgets, so both need the same order.
static constexpr std::array PageNames{
    "Scores", "Fairways", "GIRs", "GreenMisses", "Putts", "PuttLength", "ChipsBunkersPenalties"};

void StatisticsWidgetsOverlay::Open(CardData const& data, int page)
{
    Take<StatisticsWidgetsOverlay>("UI/Statistics/Cards/Overlay")->Setup(data, page);
}

void StatisticsWidgetsOverlay::Setup(CardData const& data, int page)
{
    // While this is empty, OnPageChanged does nothing, so page changes during setup aren't logged
    // as views.
    _viewedPage.reset();
    _onboarding->Hide();
    SlideIn();
    for (auto const& widget : _widgets) {
        widget->Setup(data);
        widget->GetNode()->GetComponentInParent<ScrollView>()->SetVerticalPosition(1);
    }
    _paging->RefreshPageCount();
    // Matches no page, so the next change is logged even if it is to page 0.
    _viewedPage = -1;
    _paging->SetPage(page);
}

void StatisticsWidgetsOverlay::OnOpened() { _onboarding->TryShowOnboarding(); }

void StatisticsWidgetsOverlay::OnPageChanged()
{
    int const page = _paging->CurrentPage;
    // The exchange stores the new page while comparing it with the last: 2, 2, 3 logs two views.
    if (!_viewedPage || std::exchange(_viewedPage, page) == page)
        return;
    _widgets.at(size_t(page))->TrackAdImpression();
    Analytics::Log("StatisticsCategoriesOpen", {{"Type", PageNames.at(size_t(page))}});
}

MemberTable const& StatisticsWidgetsOverlay::Members()
{
    static auto const table = MemberTable::Of<StatisticsWidgetsOverlay, SheetOverlay>({
        Field<&StatisticsWidgetsOverlay::_paging>(),
        Field<&StatisticsWidgetsOverlay::_widgets>(),
        Field<&StatisticsWidgetsOverlay::_onboarding>(),
        Handler<&StatisticsWidgetsOverlay::OnPageChanged>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsWidgetsOverlay>("StatisticsWidgetsOverlay");

}
