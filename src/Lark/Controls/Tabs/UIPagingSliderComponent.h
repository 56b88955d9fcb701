#pragma once

#include "Lark/Controls/Tabs/UIPagingComponent.h"

namespace Lark::Stage {

class SnapPager;

}

namespace Lark::Controls {

// A pager without a scroll view: it moves a content inside a viewport, whose width is a page. Swipes turn the pages.
class UIPagingSliderComponent : public PagingBase {
public:
    static MemberTable const& Members();

    int PageCount() const override;
    float GetPosForPage(int page) const override; // Anchored x of the content.

protected:
    void OnCreate() override;
    float Position() const override;
    void SetPosition(float position) override;

private:
    Handle<Stage::Node> _viewport;
    Handle<Stage::Node> _content;
    Subscription _swipes;
};

// The indicators of a pager that comes to rest by itself.
class ScrollSnapIndicators : public Stage::Component {
public:
    static MemberTable const& Members();

    void RefreshPages(Stage::SnapPager* scrollSnap); // After its pages have changed.
    void OnPageChanged();

private:
    PageIndicator::Place GetPlace() const;

    Handle<PageIndicator> pageIndicatorObject;
    Handle<Stage::Node> pageIndicatorHolder;
    int _maxIndicators = 0;
    Handle<Stage::SnapPager> _scrollSnap;
    PageIndicatorRow _indicators;
    int _lastPage = 0;
};

}
