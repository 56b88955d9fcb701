#pragma once

#include <vector>

#include "Core/Event.h"
#include "Lark/Controls/Tabs/PageIndicator.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Stage {

struct Gesture;
class ScrollView;

}

namespace Lark::Controls {

// A screen of two pages or more, with an indicator for each.
class UIPageView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    static inline Event<int, int> OnPageChanged; // Last and new page, of any such screen.

    int GetPageCount() const;
    bool IsValidPage(int page) const { return page >= 0 && page < GetPageCount(); }
    void NextPage();
    void PrevPage();
    void ScrollToPage(int page, float speed); // Seconds. Ignored while it moves.

protected:
    void OnStart() override;

private:
    void OnDrag(Stage::Gesture const& drag);
    void OnSwipe(Stage::Gesture const& swipe);
    float GetPosForPage(int page) const;
    PageIndicator::Place GetPlace() const { return {CurrentPage, LastPage}; }

    Handle<PageIndicator> pageIndicatorObject;
    Handle<Stage::Node> pageIndicatorHolder;
    Handle<Stage::ScrollView> scrollRect;
    bool InputEnabled = false; // A tap on an indicator opens its page.
    PageIndicatorRow _pageIndicators;
    int CurrentPage = 0;
    int LastPage = 0;
    bool _isAnimating = false;
    bool _swipe = false;
    float _dragStartPosition = 0;
    Subscriptions _gestures;
};

}
