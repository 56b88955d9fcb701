/*
 * Keeps the scale of the pages, a gradient and a text in step with a pager's scroll position. Each
 * component reads the position, leaves early when it has hardly changed since the last time, and
 * otherwise turns it into a place between two neighbouring entries, which it mixes. The last
 * position is kept per component and starts outside the range 0 to 1, so that the first update
 * gets through. A forced update skips the comparison, for when pages or texts change while the
 * position stays.
 */
#include "Lark/Controls/Tabs/PagingFollowers.h"

#include <algorithm>
#include <cmath>

#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Effects/UIGradient.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// The tolerance is relative to the larger value; the equality test is there for two zeros, where 0
// < 0 would fail.
bool IsNearly(float a, float b) { return std::fabs(a - b) < 1e-6f * std::max(std::fabs(a), std::fabs(b)) || a == b; }

float PositionOf(ScrollView const& view)
{
    return view.IsHorizontal ? view.HorizontalPosition() : view.VerticalPosition();
}

// Where a position lies among so many entries: between the first and the second, this far.
struct Between {
    std::size_t First = 0;
    std::size_t Second = 0;
    float Share = 0;

    Between(float position, int count)
    {
        // With five entries, a position of 0.3 gives 0.3 * 4 = 1.2, so First is 1, Second 2 and
        // Share 0.2. Exactly on an entry both indexes are equal and Share is 0. The clamp keeps
        // overscrolling inside the list; count must be at least 1, and the callers return earlier
        // when it is below 2.
        auto const place = std::clamp(position, 0.f, 1.f) * float(count - 1);
        First = std::size_t(std::floor(place));
        Second = std::size_t(std::ceil(place));
        Share = place - float(First);
    }
};

}

// ---- UIPagingScaler

void UIPagingScaler::OnEnable()
{
    if (!_pagingComponent)
        _pagingComponent = Handle<UIPagingComponent>(GetComponent<UIPagingComponent>());
    if (!_pagingComponent)
        return;
    UpdatePageScales(/*force=*/true);
    Follower::OnEnable();
    _pagingComponent->OnPageChanged.Add(this, &UIPagingScaler::ForceUpdate);
}

void UIPagingScaler::OnDisable()
{
    Follower::OnDisable();
    if (_pagingComponent)
        _pagingComponent->OnPageChanged.Remove(this, &UIPagingScaler::ForceUpdate);
}

void UIPagingScaler::UpdatePageScales(bool force)
{
    auto const view = _pagingComponent ? _pagingComponent->ScrollRect() : nullptr;
    auto const count = view && view->Content ? _pagingComponent->PageCount() : 0;
    if (count < 2)
        return;
    auto const position = view->HorizontalPosition();
    // The exchange comes before the test of force, so that a forced update stores the position
    // too.
    if (IsNearly(position, std::exchange(_lastScrollPosition, position)) && !force)
        return;
    // Stops at the smaller of page count and child count, so that no missing child is asked for.
    for (int i = 0; i < std::min(count, view->Content->ChildCount()); ++i) {
        auto const page = view->Content->Child(i);
        // With five pages at position 0.3 the place is 1.2: page 1 is 0.2 away and gets a scale of
        // 0.96 by default, page 2 is 0.8 away and gets 0.84. From one page away onwards it stays
        // 0.8.
        auto const distance = std::min(std::fabs(float(i) - position * float(count - 1)), 1.f);
        if (page->IsSelfActive())
            page->SetLocalScale(Lerp(_currentPageScale, _otherPageScale, distance));
    }
}

MemberTable const& UIPagingScaler::Members()
{
    static auto const table = MemberTable::Of<UIPagingScaler>({
        Field<&UIPagingScaler::_pagingComponent>().Optional(),
        Field<&UIPagingScaler::_otherPageScale>(),
        Field<&UIPagingScaler::_currentPageScale>(),
    });
    return table;
}

// ---- UiPagingColorChanger

void UiPagingColorChanger::SetColors(std::vector<Colors> colors)
{
    _gradients = std::move(colors);
    // No position from 0 to 1 is near -1, so the next late update blends anew even if the pager
    // stands still.
    _lastScrollPosition = -1;
    if (!_gradients.empty())
        Show(_gradients.front());
}

void UiPagingColorChanger::Show(Colors const& colors) { _targetEffect->ApplyChanges(colors.Start, colors.End); }

void UiPagingColorChanger::OnLateUpdate()
{
    auto const view = _pagingComponent->ScrollRect();
    if (_gradients.empty() || !view)
        return;
    auto const position = PositionOf(*view);
    if (IsNearly(position, std::exchange(_lastScrollPosition, position)))
        return;
    // The smaller count keeps both indexes inside _gradients.
    auto const count = std::min(_pagingComponent->PageCount(), int(_gradients.size()));
    if (count < 2) {
        Show(_gradients.front());
        return;
    }
    Between const place(position, count);
    auto const share =
        _customEaseCurve.IsEmpty() ? Evaluate(_colorBlendEase, place.Share) : _customEaseCurve.Evaluate(place.Share);
    auto const& first = _gradients[place.First];
    auto const& second = _gradients[place.Second];
    Show({Lerp(first.Start, second.Start, share), Lerp(first.End, second.End, share)});
}

MemberTable const& UiPagingColorChanger::Colors::Members()
{
    static auto const table = MemberTable::Of<Colors>({Field<&Colors::Start>(), Field<&Colors::End>()});
    return table;
}

MemberTable const& UiPagingColorChanger::Members()
{
    static auto const table = MemberTable::Of<UiPagingColorChanger>({
        Field<&UiPagingColorChanger::_targetEffect>(),
        Field<&UiPagingColorChanger::_pagingComponent>(),
        Field<&UiPagingColorChanger::_gradients>(),
        Field<&UiPagingColorChanger::_colorBlendEase>(),
        Field<&UiPagingColorChanger::_customEaseCurve>(),
    });
    return table;
}

// ---- UiPagingTextChanger

void UiPagingTextChanger::OnCreate()
{
    if (_alphaCurve.IsEmpty())
        _alphaCurve = AnimationCurve({{0, 1, -2, -2}, {0.5f, 0, -2, 2}, {1, 1, 2, 2}});
}

void UiPagingTextChanger::SetTexts(std::vector<std::string> texts)
{
    _texts = std::move(texts);
    // Forced, because the position may not have moved since the old texts were shown.
    UpdateLabel(/*force=*/true);
}

void UiPagingTextChanger::UpdateLabel(bool force)
{
    auto const view = _pagingComponent->ScrollRect();
    if (_texts.empty() || !view)
        return;
    auto const position = PositionOf(*view);
    if (IsNearly(position, std::exchange(_lastScrollPosition, position)) && !force)
        return;
    auto const count = std::min(_pagingComponent->PageCount(), int(_texts.size()));
    if (count < 2) {
        SetText(_texts.front(), 1);
        return;
    }
    Between const place(position, count);
    auto const& first = _texts[place.First];
    auto const& second = _texts[place.Second];
    // The text is swapped halfway, where the default curve has faded it out. Equal neighbours stay
    // fully visible, so the label does not blink between them.
    SetText(place.Share < 0.5f ? first : second, first == second ? 1 : _alphaCurve.Evaluate(place.Share));
}

void UiPagingTextChanger::SetText(std::string const& text, float alpha)
{
    _targetText->SetText(text);
    _targetText->SetAlpha(alpha);
}

MemberTable const& UiPagingTextChanger::Members()
{
    static auto const table = MemberTable::Of<UiPagingTextChanger>({
        Field<&UiPagingTextChanger::_targetText>(),
        Field<&UiPagingTextChanger::_pagingComponent>(),
        Field<&UiPagingTextChanger::_texts>(),
        Field<&UiPagingTextChanger::_alphaCurve>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<UIPagingScaler>("UIPagingScaler"),
    ComponentType::Add<UiPagingColorChanger>("UiPagingColorChanger"),
    ComponentType::Add<UiPagingTextChanger>("UiPagingTextChanger"),
};

}
