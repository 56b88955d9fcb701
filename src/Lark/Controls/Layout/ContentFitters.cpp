/*
 * Sizes nodes from their content, their parent or other nodes, in several independent components.
 * CustomContentSizeFitter takes part in layout runs: its setters and rect changes mark the node,
 * and the next run calls Fit for each axis. ParentContentSizeFitter reacts to changes of its own
 * rect, while ElementHeightToMinHeight works through Follow. The remaining three compute only when
 * they are called, so their results go stale until the caller asks again.
 */
#include "Lark/Controls/Layout/ContentFitters.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TransformExtensions.h"

namespace Lark::Controls {

using namespace Stage;

// ---- CustomContentSizeFitter

void CustomContentSizeFitter::SetHorizontalFit(FitMode fit)
{
    // The exchange stores the new mode and returns the old one, so setting the same mode again
    // costs no layout run.
    if (std::exchange(m_HorizontalFit, fit) != fit)
        SetDirty();
}

void CustomContentSizeFitter::SetVerticalFit(FitMode fit)
{
    if (std::exchange(m_VerticalFit, fit) != fit)
        SetDirty();
}

void CustomContentSizeFitter::SetMaxSize(float size)
{
    _maxSize = size;
    SetDirty();
}

void CustomContentSizeFitter::SetDirty()
{
    // A fitter that is off asks for nothing here; OnEnable catches up on what changed meanwhile.
    // OnDisable marks the node directly because it must not depend on this check.
    if (IsActiveAndEnabled())
        Layout::MarkForRebuild(GetNode());
}

void CustomContentSizeFitter::OnRectChanged()
{
    // Fit resizes the node during a layout run. Reacting to that would have each run ask for
    // another one.
    if (!Layout::IsRunning())
        SetDirty();
}

void CustomContentSizeFitter::Fit(int axis, FitMode mode)
{
    auto const node = GetNode();
    // Fit sets a size only on the axis it is given, so the two axes can have different modes.
    auto const preferred = Layout::PreferredSize(node, axis);
    auto const set = [=](float size) { node->SetSizeAlong(axis, size); };
    switch (mode) {
    case FitMode::Unconstrained:
        break;
    case FitMode::MinSize:
        set(Layout::MinSize(node, axis));
        break;
    case FitMode::PreferredSize:
        set(preferred);
        break;
    case FitMode::PreferredSizeWithLimits: {
        // The upper limit is applied last and wins if it is below the lower one. With limits of
        // 100 and 300, a preferred size of 40 becomes 100 and one of 500 becomes 300.
        auto const size = std::max(preferred, _minSize);
        set(_maxSize == 0 ? size : std::min(size, _maxSize));
        break;
    }
    case FitMode::EnvelopeParent: {
        // Without a parent the other size is zero and the preferred size stands. With a preferred
        // width of 200 and a parent's of 320 the result is 320.
        auto const parent = node->Parent() ? node->Parent()->SizeDelta() : Vec2();
        set(std::max(preferred, axis == 0 ? parent.X : parent.Y));
        break;
    }
    }
}

EnumNames const& NamesOf(CustomContentSizeFitter::FitMode)
{
    using enum CustomContentSizeFitter::FitMode;
    static EnumNames const names{{"Unconstrained", Unconstrained}, {"MinSize", MinSize},
        {"PreferredSize", PreferredSize}, {"PreferredSizeWithLimits", PreferredSizeWithLimits},
        {"EnvelopeParent", EnvelopeParent}};
    return names;
}

MemberTable const& CustomContentSizeFitter::Members()
{
    static auto const table = MemberTable::Of<CustomContentSizeFitter>({
        Field<&CustomContentSizeFitter::m_HorizontalFit>("HorizontalFit"),
        Field<&CustomContentSizeFitter::m_VerticalFit>("VerticalFit"),
        Field<&CustomContentSizeFitter::_minSize>(),
        Field<&CustomContentSizeFitter::_maxSize>(),
    });
    return table;
}

// ---- ParentContentSizeFitter

void ParentContentSizeFitter::OnCreate()
{
    if (!_sourceRect)
        _sourceRect = Handle<Node>(GetNode());
}

void ParentContentSizeFitter::OnRectChanged()
{
    if (!_sourceRect)
        return; // It is still being put together.
    // Only the axes that are switched on are copied. The layout element, where there is one, gets
    // the same value as its preferred size, so that a layout going by it agrees with the size set
    // directly.
    auto const size = _sourceRect->SizeDelta();
    if (_setX) {
        TransformExtensions::SetSizeDeltaX(_rectToAdjust.Get(), size.X);
        if (_layoutToAdjust)
            _layoutToAdjust->SetPreferredWidth(size.X);
    }
    if (_setY) {
        TransformExtensions::SetSizeDeltaY(_rectToAdjust.Get(), size.Y);
        if (_layoutToAdjust)
            _layoutToAdjust->SetPreferredHeight(size.Y);
    }
    SetDirty();
}

Task<> ParentContentSizeFitter::SetDirty()
{
    // Nothing is scheduled for a node that is inactive, be it by itself or through a parent.
    if (!GetNode()->IsActiveInHierarchy())
        co_return;
    co_await TaskUtils::SafeDelay(1);
    // Tested after the wait rather than before it, as the handle may have changed in the meantime.
    if (_layoutRoot)
        Layout::MarkForRebuild(_layoutRoot.Get());
}

MemberTable const& ParentContentSizeFitter::Members()
{
    static auto const table = MemberTable::Of<ParentContentSizeFitter>({
        Field<&ParentContentSizeFitter::_sourceRect>().Optional(),
        Field<&ParentContentSizeFitter::_rectToAdjust>().Optional(),
        Field<&ParentContentSizeFitter::_layoutToAdjust>().Optional(),
        Field<&ParentContentSizeFitter::_layoutRoot>().Optional(),
        Field<&ParentContentSizeFitter::_setX>(),
        Field<&ParentContentSizeFitter::_setY>(),
    });
    return table;
}

// ---- ElementHeightToMinHeight

void ElementHeightToMinHeight::Follow()
{
    // Needs both handles, otherwise the minimum stays as it was. The offset may be negative: a
    // height of 120 and an offset of -20 give a minimum of 100.
    if (_targetElement && _targetLayoutElement)
        _targetLayoutElement->SetMinHeight(_targetElement->Height() + _heightOffset);
}

MemberTable const& ElementHeightToMinHeight::Members()
{
    static auto const table = MemberTable::Of<ElementHeightToMinHeight>({
        Field<&ElementHeightToMinHeight::_targetElement>(),
        Field<&ElementHeightToMinHeight::_targetLayoutElement>(),
        Field<&ElementHeightToMinHeight::_heightOffset>(),
    });
    return table;
}

// ---- ElementSizeByTextContentScaler

void ElementSizeByTextContentScaler::UpdateLayout()
{
    // Starts anew from the base height on every call, so calls don't add up. A base of 20 and
    // texts of 30 and 50 give 100; an empty handle in the list adds nothing.
    auto height = _baseHeight;
    for (auto const& text : _texts)
        height += text ? text->PreferredHeight() : 0;
    if (_rect)
        _rect->SetHeight(height);
}

MemberTable const& ElementSizeByTextContentScaler::Members()
{
    static auto const table = MemberTable::Of<ElementSizeByTextContentScaler>({
        Field<&ElementSizeByTextContentScaler::_baseHeight>(),
        Field<&ElementSizeByTextContentScaler::_rect>(),
        Field<&ElementSizeByTextContentScaler::_texts>(),
    });
    return table;
}

// ---- TextBackgroundScaler

void TextBackgroundScaler::UpdateSize(std::string_view text)
{
    constexpr float CharWidth = 22.2f;
    // A text of length 10 with a horizontal base of 40 gives 10 * 22.2 + 40 = 262. An empty text
    // leaves just the base size, and the height never depends on the text.
    GetNode()->SetSizeDelta({float(Text::Length(text)) * CharWidth + _horizontalBaseSize, _verticalBaseSize});
}

MemberTable const& TextBackgroundScaler::Members()
{
    static auto const table = MemberTable::Of<TextBackgroundScaler>({
        Field<&TextBackgroundScaler::_horizontalBaseSize>(),
        Field<&TextBackgroundScaler::_verticalBaseSize>(),
    });
    return table;
}

// ---- ListScrollRectLayoutFitter

void ListScrollRectLayoutFitter::CalculateLayout()
{
    if (!_scrollRectTransform)
        return;
    bool const isHorizontal = _directionToFit == Direction::Left || _directionToFit == Direction::Right;
    // Sums the padding and the elements' sizes along the axis of the chosen edge. Padding 10 with
    // elements 40 and 50 high makes 100 for Up or Down. Empty handles count as zero.
    auto room = _padding;
    for (auto const& element : _elementsForOffset)
        room += element ? (isHorizontal ? element->SizeDelta().X : element->SizeDelta().Y) : 0;
    auto const min = _scrollRectTransform->OffsetMin();
    auto const max = _scrollRectTransform->OffsetMax();
    // Each case replaces one coordinate of one corner and writes the other back as it was. The
    // offset is set, not added to, so calling this twice gives the same result. With a room of
    // 100, Up sets the upper offset to -100 and Down the lower one to 100.
    switch (_directionToFit) {
    case Direction::Up:
        _scrollRectTransform->SetOffsetMax({max.X, -room});
        break;
    case Direction::Down:
        _scrollRectTransform->SetOffsetMin({min.X, room});
        break;
    case Direction::Left:
        _scrollRectTransform->SetOffsetMin({-room, min.Y});
        break;
    case Direction::Right:
        _scrollRectTransform->SetOffsetMax({room, max.Y});
        break;
    }
}

MemberTable const& ListScrollRectLayoutFitter::Members()
{
    static auto const table = MemberTable::Of<ListScrollRectLayoutFitter>({
        Field<&ListScrollRectLayoutFitter::_scrollRectTransform>(),
        Field<&ListScrollRectLayoutFitter::_elementsForOffset>(),
        Field<&ListScrollRectLayoutFitter::_padding>(),
        Field<&ListScrollRectLayoutFitter::_directionToFit>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<CustomContentSizeFitter>("CustomContentSizeFitter"),
    ComponentType::Add<ParentContentSizeFitter>("ParentContentSizeFitter"),
    ComponentType::Add<ElementHeightToMinHeight>("ElementHeightToMinHeight"),
    ComponentType::Add<ElementSizeByTextContentScaler>("ElementSizeByTextContentScaler"),
    ComponentType::Add<TextBackgroundScaler>("TextBackgroundScaler"),
    ComponentType::Add<ListScrollRectLayoutFitter>("ListScrollRectLayoutFitter"),
};

}
