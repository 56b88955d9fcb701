/*
 * Treats the children of a scroll view's content as pages and brings one to rest in view after a
 * drag or swipe. OnStart sets up the indicators and both gestures, and every page turn goes
 * through ScrollToPage. While its tween runs, _isAnimating makes it drop further requests instead
 * of queueing them, so one gesture can't turn two pages.
 */
#include "Lark/Controls/Tabs/UIPageView.h"

#include <algorithm>

#include "Stage/Controls/ScrollView.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

int UIPageView::GetPageCount() const
{
    return scrollRect && scrollRect->Content ? scrollRect->Content->ChildCount() : 0;
}

float UIPageView::GetPosForPage(int page) const
{
    // Spreads the pages evenly from 0 to 1: with 5 pages, page 2 stands at 2 / 4 = 0.5. A single
    // page would divide by zero, so it gets 0.
    return GetPageCount() > 1 ? float(page) / float(GetPageCount() - 1) : 0;
}

void UIPageView::OnStart()
{
    if (!scrollRect || !scrollRect->Content)
        return;
    _pageIndicators.Template = pageIndicatorObject;
    _pageIndicators.Holder = pageIndicatorHolder;
    // Holds a Handle and tests it, in case an indicator is used after the view is gone.
    std::function<void(int)> const open = [view = Handle<UIPageView>(this)](int page) {
        if (view)
            view->ScrollToPage(page, 1);
    };
    _pageIndicators.Build(GetPageCount(), GetPlace(), InputEnabled ? open : std::function<void(int)>());
    Layout::Rebuild(scrollRect->Content.Get());
    scrollRect->HasInertia = false;
    scrollRect->ScrollSensitivity = 0; // A mouse wheel would leave it between two pages.
    scrollRect->SetHorizontalPosition(GetPosForPage(CurrentPage));

    // Asked first, so that the end of the drag finds the page turning already.
    auto const swipes = GetNode()->GetOrAddComponent<SwipeGesture>();
    swipes->EndsAtOnce = false;
    _gestures += swipes->OnGesture.Add([this](Gesture const& swipe) { OnSwipe(swipe); });
    _gestures +=
        GetNode()->GetOrAddComponent<DragGesture>()->OnGesture.Add([this](Gesture const& drag) { OnDrag(drag); });
}

void UIPageView::NextPage()
{
    if (IsValidPage(CurrentPage + 1))
        ScrollToPage(CurrentPage + 1, 1);
}

void UIPageView::PrevPage()
{
    if (IsValidPage(CurrentPage - 1))
        ScrollToPage(CurrentPage - 1, 1);
}

void UIPageView::ScrollToPage(int page, float speed)
{
    if (_isAnimating || !scrollRect)
        return;
    _isAnimating = true;
    LastPage = CurrentPage;
    CurrentPage = page;
    _pageIndicators.ShowPage(GetPageCount(), GetPlace());
    Tweens::Value(scrollRect->HorizontalPosition(), GetPosForPage(page), speed,
        [this](float position) {
            if (scrollRect)
                scrollRect->SetHorizontalPosition(position);
        })
        ->SetEase(Ease::Linear)
        ->SetOwner(this)
        ->OnComplete([this] {
            // Both flags are cleared before OnPageChanged, so its listeners can start the next
            // turn. It also follows a drag that slides back, with LastPage equal to CurrentPage.
            _isAnimating = false;
            _swipe = false;
            OnPageChanged(LastPage, CurrentPage);
        });
}

void UIPageView::OnDrag(Gesture const& drag)
{
    if (!scrollRect || !ShouldUpdate())
        return;
    if (drag.Phase == GesturePhase::Started && !_isAnimating) {
        _dragStartPosition = scrollRect->HorizontalPosition();
        scrollRect->IsHorizontal = true;
    }
    // The exchange ends horizontal scrolling and lets the release count if it was on.
    if (drag.Phase != GesturePhase::Ended || !std::exchange(scrollRect->IsHorizontal, false))
        return;
    auto const position = scrollRect->HorizontalPosition();
    auto const place = GetPosForPage(CurrentPage);
    // With 5 pages this is 0.125. Dragged onwards from page 2 at 0.5, a release at 0.63 turns to
    // page 3, while one at 0.6 slides back.
    auto const half = GetPosForPage(1) / 2;
    auto page = CurrentPage;
    if (position <= _dragStartPosition)
        page -= !_swipe && position <= place - half;
    else
        page += position >= place + half;
    // Needed even if the page stays the same, to bring the content back into place. If a swipe has
    // already begun a turn, this call is dropped.
    ScrollToPage(IsValidPage(page) ? page : CurrentPage, 1);
}

void UIPageView::OnSwipe(Gesture const& swipe)
{
    // A movement that takes over a second doesn't count as a swipe, so OnDrag decides by distance.
    if (_isAnimating || swipe.Seconds > 1 || !ShouldUpdate())
        return;
    _swipe = true;
    if (swipe.Direction == SwipeDirection::Left)
        NextPage();
    else if (swipe.Direction == SwipeDirection::Right)
        PrevPage();
}

MemberTable const& UIPageView::Members()
{
    static auto const table = MemberTable::Of<UIPageView, ViewBase>({
        Field<&UIPageView::pageIndicatorObject>().Optional(),
        Field<&UIPageView::pageIndicatorHolder>().Optional(),
        Field<&UIPageView::scrollRect>(),
        Field<&UIPageView::InputEnabled>(),
        Field<&UIPageView::CurrentPage>(),
        Handler<&UIPageView::NextPage>(),
        Handler<&UIPageView::PrevPage>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<UIPageView>("UIPageView");

}
