#pragma once

#include <optional>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Controls/Tabs/PageIndicator.h"
#include "Stage/ControlEvent.h"

namespace Lark::Stage {

struct Gesture;
class ScrollView;

}

namespace Lark::Controls {

// Base class of pagers: pages side by side, one of them open, and a row of indicators.
class PagingBase : public Stage::Component {
public:
    static MemberTable const& Members();

    Stage::ControlEvent<int, int, int> OnPageChanged; // Last page, new page, count. At the end of a movement.

    int CurrentPage = 0;
    int LastPage() const { return _lastPage; }
    virtual int PageCount() const = 0;
    bool IsLastPage() const { return CurrentPage + 1 >= PageCount(); }
    bool IsValidPage(int page) const { return page >= 0 && page < PageCount(); }
    virtual float GetPosForPage(int page) const = 0;
    int CurrentIndicator() const { return _indicators.IndicatorFor(CurrentPage, PageCount()); }

    void RefreshPageCount(); // After pages were added or removed, while it is active.
    void SetPage(int page); // Without animation.
    // Seconds; a delay in milliseconds. The page isn't clamped.
    Task<> ScrollToPage(int page, std::optional<float> duration = {}, int delay = 0);
    void NextPage();
    void PrevPage();

protected:
    void OnStart() override { Initialize(); }
    void OnEnable() override;

    void Initialize();
    virtual void RefreshPages();
    virtual void Prepare() {} // Before the pages are first placed.
    virtual float Position() const = 0;
    virtual void SetPosition(float position) = 0;
    virtual std::function<void(int)> TapAction() { return {}; }
    // Of a swipe that began on these pages: -1 and 1 go back and on, 0 stays.
    static std::optional<int> StepOf(Stage::Gesture const& swipe, Stage::Node* area);
    PageIndicator::Place GetPlace() const { return {CurrentPage, _lastPage}; }
    void StopMovement() { _tween.Kill(); }

    PageIndicatorRow _indicators;
    float _scrollDuration = 0.25f;
    Stage::Ease _ease = Stage::Ease::Linear;

private:
    Handle<PageIndicator> pageIndicatorObject; // The prototype of an indicator.
    Handle<Stage::Node> pageIndicatorHolder;
    int _maxIndicators = 0; // 0 = one for each page.
    int _lastPage = 0;
    bool _initialized = false;
    Stage::TweenSlot _tween;
};

// Makes a pager of the scroll view on its node. The active children of the content are the pages, all of one width; the
// items of a ListScrollRect do as well.
class UIPagingComponent : public PagingBase, public Stage::BeginDragHandler, public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    int PageCount() const override;
    float GetPosForPage(int page) const override;
    Stage::ScrollView* ScrollRect() const { return scrollRect.Get(); }
    bool InputEnabled = false; // A tap on an indicator opens its page.

    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;

protected:
    void OnCreate() override;
    void RefreshPages() override;
    void Prepare() override;
    float Position() const override;
    void SetPosition(float position) override;
    std::function<void(int)> TapAction() override;

private:
    Handle<Stage::ScrollView> scrollRect;
    bool _useDragEvents = false; // The end of a drag turns the page, else a swipe does.
    float _swipeTreshold = 0; // Pixels. Defaults to a twentieth of the screen's width.
    Subscription _swipes;
};

}
