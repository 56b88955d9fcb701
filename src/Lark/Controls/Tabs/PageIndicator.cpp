/*
 * Shows the place in a pager as a row of page marks, and keeps that row short when there are many
 * pages. PageIndicatorRow maps a page to a position with IndicatorFor and updates its pooled marks
 * through Setup, SetPage and Toggle. Toggle derives the size from the distance between the mark's
 * page and the open one, so the page has to be set before it runs. When the row scrolls, its list
 * is rotated at once, but the node changes places among its siblings only after it has shrunk
 * away.
 */
#include "Lark/Controls/Tabs/PageIndicator.h"

#include <algorithm>
#include <cstdlib>

#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

// ---- PageIndicator

void PageIndicator::Setup(int thisPage, bool isActive, bool isLastPage, Place place, std::function<void(int)> onTap)
{
    _page = thisPage;
    _onTap = std::move(onTap);
    // Pages count from 0 but are shown from 1, and the last one gets a plus: index 4 of five pages
    // reads "5+".
    if (_pageText)
        _pageText->SetText(std::to_string(thisPage + 1) + (isLastPage ? "+" : ""));
    Toggle(isActive, place);
}

void PageIndicator::Toggle(bool isActive, Place place, bool scroll)
{
    SceneNodeExtensions::SetActiveIfNeeded(_activeImage, isActive);
    if (_pageText)
        _pageText->SetColor(isActive ? Color::White() : Shell::ColorManager::GetColor("CV_TEXT_DARK_GRAY"));
    auto const& controls = _sizeControls;
    if (controls.ControlWidth && controls.LayoutElement)
        controls.LayoutElement->SetPreferredWidth(
            isActive ? controls.ActivePreferredWidth : controls.InactivePreferredWidth);
    if (!controls.ControlScale)
        return;

    auto const distance = std::abs(_page - place.CurrentPage);
    // The size falls with the distance: with a MinScale of 0.5 the open page gets 1, its
    // neighbours 0.75 and those further away 0.5.
    auto const scale = distance == 0 ? 1 : distance == 1 ? (1 + controls.MinScale) / 2 : controls.MinScale;
    // The one that leaves the row shrinks away, and comes back at its other end.
    auto const siblings = GetNode()->Parent() ? GetNode()->Parent()->ChildCount() : 1;
    bool const isGoingBack = place.CurrentPage < place.LastPage;
    // Going forward the first sibling leaves, going back the last one, which matches the end from
    // which ScrollIndicators rotates the list.
    if (scroll && GetNode()->SiblingIndex() == (isGoingBack ? siblings - 1 : 0))
        ScaleTo({}, controls.ScrollDuration, [=, this] { SetIndicatorTransformIndex(isGoingBack); });
    else
        ScaleTo({isActive && controls.ControlWidth ? controls.ActivePreferredWidth : controls.Size.X * scale,
                    controls.Size.Y * scale},
            scroll ? controls.ScrollDuration : controls.ScaleDuration);
}

void PageIndicator::SetIndicatorTransformIndex(bool isFirst)
{
    if (isFirst)
        GetNode()->SetAsFirstSibling();
    else
        GetNode()->SetAsLastSibling();
    // The size has just reached zero, so the mark grows from nothing at its new end.
    ScaleTo(_sizeControls.Size * _sizeControls.MinScale, _sizeControls.ScrollDuration);
}

void PageIndicator::ScaleTo(Vec2 size, float duration, std::function<void()> whenDone)
{
    auto const element = _sizeControls.LayoutElement;
    if (!element)
        return;
    auto const set = [element](Vec2 value) {
        if (!element)
            return;
        element->SetPreferredWidth(value.X);
        element->SetPreferredHeight(value.Y);
    };
    // Negative preferred sizes are raised to zero, so the tween does not start below it.
    Vec2 const from{std::max(0.f, element->PreferredWidth()), std::max(0.f, element->PreferredHeight())};
    // The running animation has to stop first, or two would write to the same layout element.
    _scaling.Kill();
    if (!GetNode()->IsActiveInHierarchy())
        set(size);
    else
        _scaling = Tweens::Value(from, size, duration, set)->SetOwner(this)->OnComplete(std::move(whenDone));
}

void PageIndicator::OnPointerClick(PointerEvent&)
{
    // Calls a copy, since the tap may rebuild the row and so replace _onTap during the call.
    if (auto const onTap = _onTap)
        onTap(_page);
}

MemberTable const& PagingIndicatorSizeControls::Members()
{
    using Controls = PagingIndicatorSizeControls;
    static auto const table = MemberTable::Of<Controls>({
        Field<&Controls::ControlWidth>(),
        Field<&Controls::ActivePreferredWidth>(),
        Field<&Controls::InactivePreferredWidth>(),
        Field<&Controls::LayoutElement>(),
        Field<&Controls::ControlScale>(),
        Field<&Controls::MinScale>(),
        Field<&Controls::Size>(),
        Field<&Controls::ScaleDuration>(),
        Field<&Controls::ScrollDuration>(),
    });
    return table;
}

MemberTable const& PageIndicator::Members()
{
    static auto const table = MemberTable::Of<PageIndicator>({
        Field<&PageIndicator::_activeImage>(),
        Field<&PageIndicator::_pageText>().Optional(),
        Field<&PageIndicator::_sizeControls>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PageIndicator>("PageIndicator");

// ---- PageIndicatorRow

int PageIndicatorRow::IndicatorFor(int page, int pageCount) const
{
    auto const count = MaxIndicators;
    if (count < 1 || pageCount <= count)
        return page;
    // The first and the last pages have their own ones; those in the middle share one or two.
    auto const centres = count % 2 == 0 ? 2 : 1;
    // With an odd number of marks, a single one stands for the middle pages. Five marks and ten
    // pages give a side of 2: pages 0 and 1 keep marks 0 and 1, pages 2 to 7 share mark 2, and
    // page 8 gets 5 + 8 - 10 = 3.
    auto const side = (count - centres) / 2;
    if (page < side)
        return page;
    if (page >= pageCount - side)
        return count + page - pageCount;
    return centres == 1 ? side : side + (page - side) / ((pageCount - 2 * side) / 2);
}

void PageIndicatorRow::Clear() { PoolingSystem::Release(_indicators, /*clearList=*/true); }

void PageIndicatorRow::Build(int pageCount, PageIndicator::Place place, std::function<void(int)> const& onTap)
{
    Clear();
    auto const count = MaxIndicators > 0 ? std::min(MaxIndicators, pageCount) : pageCount;
    if (count < 2 || !Template || !Holder)
        return;
    auto const current = IndicatorFor(place.CurrentPage, pageCount);
    for (int i = 0; i < count; ++i) {
        auto const indicator = PoolingSystem::Get(Template);
        if (!indicator)
            return;
        indicator->GetNode()->SetParent(Holder.Get());
        indicator->GetNode()->SetLocalScale(1);
        // Numbers the marks around the open page: with five marks, ten pages and page 4 open, the
        // current mark is 2 and the row stands for pages 2 to 6.
        auto const page = i + place.CurrentPage - current;
        indicator->Setup(page, page == place.CurrentPage, page + 1 == pageCount, place, onTap);
        indicator->GetNode()->SetActive(true);
        _indicators.emplace_back(indicator);
    }
    Holder->SetActive(true);
}

void PageIndicatorRow::ShowPage(int pageCount, PageIndicator::Place place)
{
    auto const current = IndicatorFor(place.CurrentPage, pageCount);
    for (int i = 0; i < Count(); ++i)
        _indicators[std::size_t(i)]->Toggle(i == current, place);
}

void PageIndicatorRow::ScrollToPage(int pageCount, PageIndicator::Place place)
{
    auto const current = IndicatorFor(place.CurrentPage, pageCount);
    // Another page with the same indicator: the row moves instead.
    bool const scroll = place.LastPage != place.CurrentPage && IndicatorFor(place.LastPage, pageCount) == current;
    // With five marks and ten pages, pages 4 and 5 both map to mark 2, so the row scrolls; from
    // page 1 to 2 the mark itself changes and the row stays. The count is tested because rotating
    // an empty list would step outside it.
    if (scroll && Count() > 1) {
        ScrollIndicators(place.LastPage < place.CurrentPage);
        RefreshIndicators(pageCount, place.CurrentPage);
    }
    for (int i = 0; i < Count(); ++i)
        _indicators[std::size_t(i)]->Toggle(i == current, place, scroll);
}

void PageIndicatorRow::ScrollIndicators(bool scrollForward)
{
    if (scrollForward)
        std::ranges::rotate(_indicators, _indicators.begin() + 1);
    else
        std::ranges::rotate(_indicators, _indicators.end() - 1);
}

void PageIndicatorRow::RefreshIndicators(int pageCount, int currentPage)
{
    // Pages are worked out anew from the positions, so they fit even after a jump of several
    // pages, for which the list is still rotated by just one. From page 4 to 5 in the example,
    // pages 2 to 6 become 3 to 7.
    auto const current = IndicatorFor(currentPage, pageCount);
    for (int i = 0; i < Count(); ++i)
        _indicators[std::size_t(i)]->SetPage(i + currentPage - current);
}

}
