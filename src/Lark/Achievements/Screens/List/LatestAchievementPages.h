/*
 * Declares the pager that heads the achievement list. The owner hands Setup the whole response and
 * a tap callback, and reads or sets the current page through Page and SetPage. The handles refer
 * to parts of the view, while _latestElements is a separate list of elements.
 */
#pragma once

#include <functional>
#include <vector>

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// Forward declarations are enough here, since the header holds nothing but handles to these types.
// Code that calls into them needs their full headers.
class UIPagingComponent;
class UiPagingColorChanger;
class UiPagingTextChanger;

}

namespace Lark::Achievements {

class AchievementViewLatestElement;
class AchievementsOverviewElement;

// The pager at the head of the list. The page's background and subtitle follow it.
class LatestAchievementPages final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(FetchAllAchievementsResponse const& all, bool isCurrentUser,
        std::function<void(Achievement const&)> const& onClick);
    void Clear();

    int Page() const;
    void SetPage(int page); // Or the last one.

private:
    // Takes the list by value, so reordering or trimming it cannot change the caller's response.
    std::vector<Achievement> ChooseLatest(std::vector<Achievement> achievements, bool isCurrentUser) const;

    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Controls::UiPagingColorChanger> _achievementsPagingColorChanger;
    Handle<Controls::UiPagingTextChanger> _achievementsPagingTextChanger;
    Handle<AchievementViewLatestElement> _latestElement;
    Handle<Stage::Node> _latestContainer;
    Handle<Stage::Node> _pageIndicatorHolder;
    Handle<AchievementsOverviewElement> _achievementsOverviewElement;
    Stage::Color _overviewTopColor;
    Stage::Color _overviewBottomColor;
    int _minimumShowLatestCount = 3;

    std::vector<Handle<AchievementViewLatestElement>> _latestElements;
};

}
