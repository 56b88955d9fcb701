#include "Lark/Controls/Lists/DragRouting.h"

#include <cmath>

#include "Core/EnumNames.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"

namespace Lark::Controls {

using namespace Stage;

// ---- BlockScrollRect

bool BlockScrollRect::FindParent()
{
    auto const parent = GetNode()->Parent();
    _parentScroll = Handle<ScrollView>(parent ? parent->GetComponentInParent<ScrollView>() : nullptr);
    return bool(_parentScroll);
}

void BlockScrollRect::OnBeginDrag(PointerEvent& event)
{
    if (!FindParent())
        return; // Looked for each time: rows are used again in other lists.
    auto const x = std::fabs(event.Delta.X);
    auto const y = std::fabs(event.Delta.Y);
    routeToParent = _horizontal ? x < y : x > y;
    if (routeToParent)
        Pointers::Send(_parentScroll->GetNode(), &BeginDragHandler::OnBeginDrag, event);
}

void BlockScrollRect::OnDrag(PointerEvent& event)
{
    if (routeToParent && _parentScroll)
        Pointers::Send(_parentScroll->GetNode(), &DragHandler::OnDrag, event);
}

void BlockScrollRect::OnEndDrag(PointerEvent& event)
{
    if (std::exchange(routeToParent, false) && _parentScroll)
        Pointers::Send(_parentScroll->GetNode(), &EndDragHandler::OnEndDrag, event);
}

MemberTable const& BlockScrollRect::Members()
{
    static auto const table = MemberTable::Of<BlockScrollRect>({Field<&BlockScrollRect::_horizontal>()});
    return table;
}

// ---- ScrollRectInputFieldFixer

void ScrollRectInputFieldFixer::OnStart()
{
    _scrollRect = Handle<ScrollView>(GetNode()->GetComponentInParent<ScrollView>());
    _input = Handle<EditableText>(GetComponent<EditableText>());
    SwitchOff();
}

void ScrollRectInputFieldFixer::SwitchOff()
{
    if (!_input)
        return;
    _input->Deselect();
    _input->SetEnabled(false);
}

void ScrollRectInputFieldFixer::OnBeginDrag(PointerEvent& event)
{
    if (!_scrollRect || !_input)
        return;
    _isDragging = true;
    SwitchOff();
    _scrollRect->OnBeginDrag(event);
}

void ScrollRectInputFieldFixer::OnDrag(PointerEvent& event)
{
    if (_scrollRect && _input)
        _scrollRect->OnDrag(event);
}

void ScrollRectInputFieldFixer::OnEndDrag(PointerEvent& event)
{
    _isDragging = false;
    if (_scrollRect && _input)
        _scrollRect->OnEndDrag(event);
}

void ScrollRectInputFieldFixer::OnPointerClick(PointerEvent& event)
{
    if (!_scrollRect || !_input || _isDragging || event.IsDragging || _input->IsSelected())
        return;
    _input->SetEnabled(true);
    _input->Select();
}

// ---- ScrollRectAutoScroller

void ScrollRectAutoScroller::OnEnable()
{
    _scrollRect = Handle<ScrollView>(GetComponent<ScrollView>());
    StartAnimation();
}

void ScrollRectAutoScroller::OnDisable()
{
    StopAnimation();
    _animationStopped = !_autoRestart;
}

void ScrollRectAutoScroller::StartAnimation()
{
    if (_animationStopped || !_scrollRect)
        return;
    StopAnimation();
    _animation = StartRoutine(AnimateScrollView());
}

void ScrollRectAutoScroller::StopAnimation()
{
    _animationStopped = true;
    StopRoutine(_animation);
}

Routine ScrollRectAutoScroller::AnimateScrollView()
{
    co_await WaitGameSeconds(_delayInSeconds);
    while (_scrollRect && !IsAtTarget()) {
        ScrollContent();
        co_await NextFrame();
    }
}

void ScrollRectAutoScroller::ScrollContent()
{
    auto const step = _scrollSpeed * GetScene().GameDelta();
    if (_axis == Axis::X)
        _scrollRect->SetHorizontalPosition(_scrollRect->HorizontalPosition() + (_reverseScroll ? -step : step));
    else
        _scrollRect->SetVerticalPosition(_scrollRect->VerticalPosition() + (_reverseScroll ? step : -step));
}

bool ScrollRectAutoScroller::IsAtTarget() const
{
    auto const position = _axis == Axis::X ? _scrollRect->HorizontalPosition() : _scrollRect->VerticalPosition();
    bool const isGrowing = (_axis == Axis::X) != _reverseScroll;
    return isGrowing ? position > _scrollTarget : position < _scrollTarget;
}

EnumNames const& NamesOf(ScrollRectAutoScroller::Axis)
{
    static EnumNames const names{{"X", ScrollRectAutoScroller::Axis::X}, {"Y", ScrollRectAutoScroller::Axis::Y}};
    return names;
}

MemberTable const& ScrollRectAutoScroller::Members()
{
    static auto const table = MemberTable::Of<ScrollRectAutoScroller>({
        Field<&ScrollRectAutoScroller::_delayInSeconds>(),
        Field<&ScrollRectAutoScroller::_scrollSpeed>(),
        Field<&ScrollRectAutoScroller::_scrollTarget>(),
        Field<&ScrollRectAutoScroller::_axis>(),
        Field<&ScrollRectAutoScroller::_autoRestart>(),
        Field<&ScrollRectAutoScroller::_reverseScroll>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<BlockScrollRect>("BlockScrollRect"),
    ComponentType::Add<ScrollRectInputFieldFixer>("ScrollRectInputFieldFixer"),
    ComponentType::Add<ScrollRectAutoScroller>("ScrollRectAutoScroller"),
};

}
