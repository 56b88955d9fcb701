/*
 * Moves a marker to the selected tab, restyles the tab texts and tells a callback about the
 * change. SetActiveTab stores the index, reports it before or after the slide depending on
 * _lateCallback, and starts the slide. Slide reads the stored index, so it can run again on its
 * own when only the layout has changed. TabLayoutHandler works apart from this and divides a fixed
 * width among the visible tabs.
 */
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"

#include <algorithm>

#include "Lark/Controls/Layout/ContentFitters.h"
#include "Lark/Controls/Tabs/TabLooks.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TransformExtensions.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

// ---- SlidingTabIndicator

void SlidingTabIndicator::Init(Callback callback, bool lateCallback)
{
    _callback = std::move(callback);
    _lateCallback = lateCallback;
}

void SlidingTabIndicator::Init(int tabIndex, Callback callback, bool lateCallback)
{
    Clear();
    TransformExtensions::ForceRebuildContent(GetNode());
    // Comes before the callback is handed over: with _lateCallback off at this point, the new
    // callback does not hear of the starting tab.
    SetActiveTab(tabIndex);
    Init(std::move(callback), lateCallback);
    TransformExtensions::ForceRebuildContentDelayed(GetNode(), 0);
}

void SlidingTabIndicator::SetActiveTab(int tabIndex)
{
    if (!IsTab(tabIndex))
        return;
    // The index is stored before the callback runs, so if the callback picks another tab, Slide
    // and ShowTexts below follow that newer index. Choosing the open tab again still reports, with
    // both arguments equal.
    auto const previous = std::exchange(_activeTabIndex, tabIndex);
    auto const tell = [=, this] {
        // The callback is looked up at the time of the report and called as a copy, so it may
        // replace itself through Init.
        if (auto const callback = _callback)
            callback(tabIndex, previous);
    };
    if (!_lateCallback)
        tell();
    Slide(_lateCallback ? std::function<void()>(tell) : std::function<void()>());
    ShowTexts();
}

void SlidingTabIndicator::ShowTexts()
{
    TabLooks::Colour(_tabTextElements, _activeTabIndex, _activeTextColor, _inactiveTextColor);
    TabLooks::SetWeights(_tabTextElements, _activeTabIndex, 700, 500);
}

void SlidingTabIndicator::Slide(std::function<void()> whenDone)
{
    if (!_indicator || !IsTab(_activeTabIndex))
        return;
    auto const tab = _tabs[std::size_t(_activeTabIndex)];
    // There may be fewer texts than tabs; without one the indicator keeps its width and only
    // moves.
    auto const text = _activeTabIndex < int(_tabTextElements.size()) ? _tabTextElements[std::size_t(_activeTabIndex)]
                                                                     : Handle<Label>();
    // The old animation has to stop before the start values are read, or it would keep pulling the
    // indicator elsewhere.
    TweenHelpers::Kill(_indicator.Get());
    TransformExtensions::ForceRebuildContent(_indicator.Get());
    if (text)
        TransformExtensions::ForceRebuildContent(text->GetNode());
    auto const startX = _indicator->LocalPosition().X;
    auto const startWidth = _indicator->Width();
    // The target is read anew each time: the tabs may still be laid out.
    auto const step = [=, this](float value, bool) {
        // From 100 to a tab at 300, a share of 0.25 gives 150; if the layout then moves the tab to
        // 340, the same share gives 160, and a share of 1 still ends on the tab.
        auto const share = std::clamp(value, 0.f, 1.f);
        if (text)
            _indicator->SetWidth(startWidth + share * (text->GetNode()->Width() - startWidth));
        if (tab)
            _indicator->SetLocalPosition(
                {startX + share * (tab->LocalPosition().X - startX), _indicator->LocalPosition().Y});
    };
    TweenHelpers::To(0, 1, _animDuration, 0, step, _indicator.Get(), Ease::Linear, std::move(whenDone));
}

void SlidingTabIndicator::ToggleTab(int tabIndex, bool enable)
{
    if (!IsTab(tabIndex) || !_tabs[std::size_t(tabIndex)] || _tabs[std::size_t(tabIndex)]->IsSelfActive() == enable)
        return;
    _tabs[std::size_t(tabIndex)]->SetActive(enable);
    // Showing or hiding a tab can shift the others, so the indicator slides to where the active
    // one is now.
    Slide();
}

void SlidingTabIndicator::UpdateIndicator() { Slide(); }

void SlidingTabIndicator::UpdateIndicatorNextFrame()
{
    ComponentExtensions::RunActionAfterFrames(this, 1, [this] { Slide(); });
}

MemberTable const& SlidingTabIndicator::Members()
{
    static auto const table = MemberTable::Of<SlidingTabIndicator>({
        Field<&SlidingTabIndicator::_indicator>(),
        Field<&SlidingTabIndicator::_tabs>(),
        Field<&SlidingTabIndicator::_tabTextElements>(),
        Field<&SlidingTabIndicator::_activeTextColor>(),
        Field<&SlidingTabIndicator::_inactiveTextColor>(),
        Field<&SlidingTabIndicator::_animDuration>(),
        Field<&SlidingTabIndicator::_activeTabIndex>("ActiveTabIndex"),
        Handler<&SlidingTabIndicator::SetActiveTab>(),
    });
    return table;
}

// ---- TabLayoutHandler

void TabLayoutHandler::UpdateLayout()
{
    // Counts the tabs at the time of the call, so it has to run again after one is shown or
    // hidden.
    auto const visible = std::ranges::count_if(
        tabContainers, [](auto const& container) { return container && container->GetNode()->IsActiveInHierarchy(); });
    // An area of 900 with three visible tabs gives 300 each. With none visible the full width is
    // used, which avoids dividing by zero.
    auto const width = visible > 0 ? tabAreaMaxWidth / float(visible) : tabAreaMaxWidth;
    for (auto const& text : tabTextElements)
        if (text)
            text->SetMaxSize(width);
    for (auto const& container : tabContainers)
        if (container)
            container->SetMaxSize(width + tabContainerPadding);
}

MemberTable const& TabLayoutHandler::Members()
{
    static auto const table = MemberTable::Of<TabLayoutHandler>({
        Field<&TabLayoutHandler::tabContainers>(),
        Field<&TabLayoutHandler::tabTextElements>(),
        Field<&TabLayoutHandler::tabAreaMaxWidth>(),
        Field<&TabLayoutHandler::tabContainerPadding>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<SlidingTabIndicator>("SlidingTabIndicator"),
    ComponentType::Add<TabLayoutHandler>("TabLayoutHandler"),
};

}
