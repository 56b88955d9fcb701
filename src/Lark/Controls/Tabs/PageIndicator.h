#pragma once

#include <functional>
#include <vector>

#include "Core/Record.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;
class LayoutElement;

}

namespace Lark::Controls {

// How an indicator shows by its size which page is open.
struct PagingIndicatorSizeControls {
    bool ControlWidth = false;
    float ActivePreferredWidth = 0;
    float InactivePreferredWidth = 0;
    Handle<Stage::LayoutElement> LayoutElement; // Gets the size.
    bool ControlScale = false;
    float MinScale = 0; // Of those that are two pages away or more.
    Stage::Vec2 Size;   // In full.
    float ScaleDuration = 0;
    float ScrollDuration = 0;

    static MemberTable const& Members();
};

// The dot or number of a page.
class PageIndicator : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    // A pager's current and previous position.
    struct Place {
        int CurrentPage = 0;
        int LastPage = 0;
    };

    // Without an action it takes no taps.
    void Setup(int thisPage, bool isActive, bool isLastPage, Place place, std::function<void(int)> onTap = {});
    void Toggle(bool isActive, Place place, bool scroll = false);
    int Page() const { return _page; }
    void SetPage(int page) { _page = page; }

    void OnPointerClick(Stage::PointerEvent& event) override;

private:
    void ScaleTo(Stage::Vec2 size, float duration, std::function<void()> whenDone = {});
    void SetIndicatorTransformIndex(bool isFirst);

    Handle<Stage::Node> _activeImage;
    Handle<Stage::Label> _pageText;
    PagingIndicatorSizeControls _sizeControls;
    int _page = 0;
    std::function<void(int)> _onTap;
    Stage::TweenSlot _scaling;
};

// The indicators of a pager. When there are more pages than it may show, the row moves along with the page.
class PageIndicatorRow {
public:
    Handle<PageIndicator> Template;
    Handle<Stage::Node> Holder;
    int MaxIndicators = 0; // 0 = one for each page.

    // Which indicator stands for the page.
    int IndicatorFor(int page, int pageCount) const;

    void Clear();
    void Build(int pageCount, PageIndicator::Place place, std::function<void(int)> const& onTap = {});
    void ShowPage(int pageCount, PageIndicator::Place place); // Without animation.
    void ScrollToPage(int pageCount, PageIndicator::Place place);
    int Count() const { return int(_indicators.size()); }

private:
    void ScrollIndicators(bool scrollForward);
    void RefreshIndicators(int pageCount, int currentPage);

    std::vector<Handle<PageIndicator>> _indicators;
};

}
