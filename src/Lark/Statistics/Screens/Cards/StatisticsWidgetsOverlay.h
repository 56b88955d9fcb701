#pragma once

#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"

#include <optional>
#include <vector>

namespace Lark::Controls {
class UIPagingComponent;
}

namespace Lark::Statistics {

class StatsHint;

// A sheet with all cards side by side.
class StatisticsWidgetsOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();

    // The pages are: scores, fairways, greens, green misses, putts, first putts, short game.
    static void Open(CardData const& data, int page);

private:
    void Setup(CardData const& data, int page);
    void OnOpened() override;
    void OnPageChanged();

    Handle<Controls::UIPagingComponent> _paging;
    std::vector<Handle<StatsWidgetBase>> _widgets;
    Handle<StatsHint> _onboarding;
    std::optional<int> _viewedPage; // None while it is being set up.
};

}
