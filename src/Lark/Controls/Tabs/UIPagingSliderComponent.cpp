/*
 * Shows the open page of pagers that do without UIPagingComponent. UIPagingSliderComponent gives
 * PagingBase its positions as the anchored x of a content that slides along a viewport, and turns
 * swipes into ScrollToPage. ScrollSnapIndicators moves no pages itself: RefreshPages ties it to a
 * SnapPager, whose two events then call OnPageChanged to show the pager's target page in the row.
 */
#include "Lark/Controls/Tabs/UIPagingSliderComponent.h"

#include <algorithm>

#include "Stage/Controls/SnapPager.h"
#include "Stage/Input/Gestures.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// ---- UIPagingSliderComponent

void UIPagingSliderComponent::OnCreate()
{
    auto const recognizer = GetNode()->GetOrAddComponent<SwipeGesture>();
    recognizer->HasDiagonals = true;
    _swipes = recognizer->OnGesture.Add([this](Gesture const& swipe) {
        auto const step = _viewport ? StepOf(swipe, _viewport.Get()) : std::nullopt;
        // A step past either end becomes a scroll to the open page, so the pages stay where they
        // are.
        if (step)
            ScrollToPage(IsValidPage(CurrentPage + *step) ? CurrentPage + *step : CurrentPage);
    });
}

int UIPagingSliderComponent::PageCount() const
{
    return _content
        ? int(std::ranges::count_if(_content->Children(), [](NodePtr const& page) { return page->IsSelfActive(); }))
        : 0;
}

float UIPagingSliderComponent::GetPosForPage(int page) const
{
    // Page 2 in a viewport 800 wide lies at -1600, as the content moves left for higher pages. The
    // width is read at each call, so a resized viewport counts from the next placing on.
    return page == 0 || PageCount() < 2 || !_viewport ? 0 : -float(page) * _viewport->Width();
}

float UIPagingSliderComponent::Position() const { return _content ? _content->AnchoredPosition().X : 0; }

void UIPagingSliderComponent::SetPosition(float position)
{
    if (_content)
        _content->SetAnchoredX(position);
}

MemberTable const& UIPagingSliderComponent::Members()
{
    static auto const table = MemberTable::Of<UIPagingSliderComponent, PagingBase>({
        Field<&UIPagingSliderComponent::_viewport>(),
        Field<&UIPagingSliderComponent::_content>(),
    });
    return table;
}

// ---- ScrollSnapIndicators

PageIndicator::Place ScrollSnapIndicators::GetPlace() const
{
    return {_scrollSnap ? _scrollSnap->TargetPage() : 0, _lastPage};
}

void ScrollSnapIndicators::RefreshPages(SnapPager* scrollSnap)
{
    // Lets go of the former pager first. It may be the same one again, after its pages have
    // changed, and must not stay subscribed twice.
    if (_scrollSnap) {
        _scrollSnap->OnPageCentering.Remove(this, &ScrollSnapIndicators::OnPageChanged);
        _scrollSnap->OnPageCentered.Remove(this, &ScrollSnapIndicators::OnPageChanged);
    }
    _scrollSnap = Handle<SnapPager>(scrollSnap);
    _indicators.Template = pageIndicatorObject;
    _indicators.Holder = pageIndicatorHolder;
    _indicators.MaxIndicators = _maxIndicators;
    _indicators.Clear();
    PoolingSystem::ReleaseChildren(pageIndicatorHolder.Get());
    // Without a pager the row stays empty.
    if (!scrollSnap)
        return;
    scrollSnap->OnPageCentering.Add(this, &ScrollSnapIndicators::OnPageChanged);
    scrollSnap->OnPageCentered.Add(this, &ScrollSnapIndicators::OnPageChanged);
    _indicators.Build(scrollSnap->PageCount(), GetPlace());
}

void ScrollSnapIndicators::OnPageChanged()
{
    // Members offers this as a handler too, so a call can come before RefreshPages has set a
    // pager.
    if (!_scrollSnap)
        return;
    _lastPage = _scrollSnap->TargetPage();
    _indicators.ShowPage(_scrollSnap->PageCount(), GetPlace());
}

MemberTable const& ScrollSnapIndicators::Members()
{
    static auto const table = MemberTable::Of<ScrollSnapIndicators>({
        Field<&ScrollSnapIndicators::pageIndicatorObject>(),
        Field<&ScrollSnapIndicators::pageIndicatorHolder>(),
        Field<&ScrollSnapIndicators::_maxIndicators>(),
        Handler<&ScrollSnapIndicators::OnPageChanged>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<UIPagingSliderComponent>("UIPagingSliderComponent"),
    ComponentType::Add<ScrollSnapIndicators>("ScrollSnapIndicators"),
};

}
