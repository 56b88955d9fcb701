/*
 * Scrolls a content node under a view by drag, wheel, inertia and calls from code. GetBounds
 * measures both in the view's coordinates, and OffsetToEnds tells how far a position lies beyond
 * the ends; the ways of moving build on these two. A drag sets the position directly, while
 * OnLateUpdate measures its speed and, after the release, lets the content glide or spring back.
 * Once per frame before drawing, OnAfterLayout corrects a clamped view for what the layout
 * changed. Both end in ReportChange, which raises the event only if position or sizes differ from
 * the last report.
 */
#include "Stage/Controls/ScrollView.h"

#include "Stage/Drawing/Redraw.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

namespace {

constexpr float Tolerance = 0.01f; // Units, for what rounding leaves.
constexpr float MaxSpeedForTaps = 200; // Units per second. Nobody aims at a row that passes faster.

// The further it is pulled the harder it gets; it never comes further than the view is long.
float RubberDistance(float pulled, float viewSize)
{
    // In a view of 1000 units, a pull of 100 gives about 52 and a pull of 1000 about 355. The sign
    // of the pull is kept.
    return (1 - 1 / (std::fabs(pulled) * 0.55f / viewSize + 1)) * viewSize * (pulled < 0 ? -1.f : 1.f);
}

// Lets the view be dragged between its rows and below them too.
class TouchArea : public Graphic {
protected:
    // It has nothing to draw; it is there to be touched.
    void BuildMesh(Mesh&, float) override {}
};

}

void ScrollView::OnEnable()
{
    // Only a node without graphics needs the area. It is kept when disabled and switched on again
    // at the next enabling.
    if (GetNode()->Graphics().empty())
        _touchArea = GetNode()->AddComponent<TouchArea>();
    if (_touchArea)
        _touchArea->SetEnabled(true);
    _beforeDraw = GetScene().OnBeforeDraw.Add([this] { OnAfterLayout(); });
}

void ScrollView::OnDisable()
{
    _beforeDraw.End();
    if (_touchArea)
        _touchArea->SetEnabled(false);
    // The drag and the glide end here, so enabling the view again doesn't continue them.
    _isDragging = false;
    _velocity = {};
    // Those above would wait for the end of the drag for ever.
    if (auto event = std::exchange(_routeToParent, {}))
        Pointers::SendToAncestors(GetNode(), &EndDragHandler::OnEndDrag, *event);
}

float ScrollView::CoveredHeight() const
{
    if (CoveredPixels <= 0 || !IsVertical)
        return 0;
    auto const view = ViewNode();
    auto const place = view->WorldRect();
    // What lies below the screen, as a sheet does before it slides in, isn't covered.
    auto const covered = CoveredPixels - std::max(0.f, place.Bottom());
    // Turns the covered part from world size into the view's own units: 80 covered of a view 400
    // high in the world and 800 in units gives 160. A view that is covered completely counts as
    // not covered.
    return covered > 0 && place.Height > covered ? covered * view->Height() / place.Height : 0;
}

ScrollView::Bounds ScrollView::GetBounds() const
{
    auto const view = ViewNode();
    Bounds result{view->LocalRect(), {}};
    auto const covered = CoveredHeight();
    // Y points up, so this raises the bottom edge and leaves the top where it was.
    result.View.Y += covered;
    result.View.Height -= covered;
    if (!Content)
        return result;
    auto const rect = Content->LocalRect();
    if (Content->Parent() == view) {
        // The usual case, without detours.
        auto const position = Content->LocalPosition();
        auto const scale = Content->LocalScale();
        result.Content = {
            position.X + rect.X * scale.X, position.Y + rect.Y * scale.Y, rect.Width * scale.X, rect.Height * scale.Y};
    } else {
        auto const matrix = view->LocalToWorld().Inverse() * Content->LocalToWorld();
        result.Content = Rect::FromCorners(matrix.Apply(rect.Min()), matrix.Apply(rect.Max()));
    }
    // A content that is smaller than the view rests at the side of its pivot: counted as large as the view.
    auto const pivot = Content->Pivot();
    // A content of 200 in a view of 300 with its pivot at 0.5 is missing 100: it is counted from
    // 50 further left and as 300 wide. So content is never smaller than view in the result, which
    // OffsetToEnds relies on.
    if (auto const missing = result.View.Width - result.Content.Width; missing > 0) {
        result.Content.X -= missing * pivot.X;
        result.Content.Width = result.View.Width;
    }
    if (auto const missing = result.View.Height - result.Content.Height; missing > 0) {
        result.Content.Y -= missing * pivot.Y;
        result.Content.Height = result.View.Height;
    }
    return result;
}

// How far the content, moved by delta, would have to go back to lie within its ends.
Vec2 ScrollView::OffsetToEnds(Bounds const& bounds, Vec2 delta) const
{
    Vec2 offset;
    // A free view has no ends, so nothing ever has to go back.
    if (Movement == ScrollMovement::Free)
        return offset;
    auto const content = bounds.Content;
    auto const view = bounds.View;
    if (IsHorizontal) {
        // As the content is at least as large as the view, it can't fall short on both sides, and
        // one correction per axis is enough.
        auto const left = content.Left() + delta.X;
        auto const right = content.Right() + delta.X;
        if (left > view.Left() + Tolerance)
            offset.X = view.Left() - left;
        else if (right < view.Right() - Tolerance)
            offset.X = view.Right() - right;
    }
    if (IsVertical) {
        auto const top = content.Top() + delta.Y;
        auto const bottom = content.Bottom() + delta.Y;
        // A content top at 480 under a view top at 500 gives +20, which moves the content up.
        if (top < view.Top() - Tolerance)
            offset.Y = view.Top() - top;
        else if (bottom > view.Bottom() + Tolerance)
            offset.Y = view.Bottom() - bottom;
    }
    return offset;
}

void ScrollView::SetContentPosition(Vec2 position)
{
    if (!Content)
        return;
    auto const present = Content->AnchoredPosition();
    // An axis that doesn't scroll keeps its present position, whatever the caller worked out for
    // it.
    Content->SetAnchoredPosition({IsHorizontal ? position.X : present.X, IsVertical ? position.Y : present.Y});
}

void ScrollView::ShiftContent(Vec2 amount)
{
    if (!Content || amount == Vec2{})
        return;
    Content->SetAnchoredPosition(Content->AnchoredPosition() + amount);
    // The start of the drag and the last position move along. Otherwise the next drag event would
    // undo the shift, and the shift would be measured as speed of the finger.
    _contentStart += amount;
    _previousPosition += amount;
}

// The weight of the newest speed in the average: about 0.17 at 60 frames per second, and 1 from a
// tenth of a second on.
float ScrollView::SpeedShare(float seconds) const { return std::min(1.f, seconds * 10); }

float ScrollView::PositionAlong(int axis) const
{
    auto const bounds = GetBounds();
    // The result is 0 at the left or bottom and 1 at the right or top. With 1000 of content in a
    // view of 400, 600 are hidden; if the content starts 150 before the view, the position is
    // 0.25. Pulled beyond an end, it leaves the range.
    auto const hidden = bounds.Content.Size()[axis] - bounds.View.Size()[axis];
    auto const scrolled = bounds.View.Min()[axis] - bounds.Content.Min()[axis];
    // With nothing to scroll it stands at its beginning: left, or top.
    if (hidden <= 0.001f)
        return axis == 0 ? (scrolled > 0.001f ? 1 : 0) : (scrolled < -0.001f ? 0 : 1);
    return scrolled / hidden;
}

void ScrollView::SetPositionAlong(int axis, float position)
{
    if (!Content)
        return;
    auto const bounds = GetBounds();
    auto const hidden = bounds.Content.Size()[axis] - bounds.View.Size()[axis];
    if (hidden <= 0.001f)
        return;
    // The reverse of PositionAlong: where the content's lower edge on this axis has to lie.
    auto const wanted = bounds.View.Min()[axis] - position * hidden;
    auto anchored = Content->AnchoredPosition();
    auto const change = wanted - bounds.Content.Min()[axis];
    if (std::fabs(change) < 0.01f)
        return;
    anchored[axis] += change;
    Content->SetAnchoredPosition(anchored);
    // A glide would carry the content away from the place just set. The other axis keeps its
    // speed.
    _velocity[axis] = 0;
}

void ScrollView::SetNormalizedPosition(Vec2 position)
{
    SetPositionAlong(0, position.X);
    SetPositionAlong(1, position.Y);
}

// ---- Steps

bool ScrollView::IsAcross(PointerEvent const& event) const
{
    // Both comparisons are strict, so an exact diagonal isn't across and stays with this view.
    auto const x = std::fabs(event.Delta.X);
    auto const y = std::fabs(event.Delta.Y);
    return (!IsHorizontal && x > y) || (!IsVertical && x < y);
}

void ScrollView::OnPotentialDrag(PointerEvent& event)
{
    // At the touch it isn't known yet which way the finger will go, so the ancestors are prepared
    // as well.
    if (RoutesAcrossDrags)
        Pointers::SendToAncestors(GetNode(), &PotentialDragHandler::OnPotentialDrag, event);
    // A touch stops it, and does nothing else.
    if (std::exchange(_velocity, {}).Length() > MaxSpeedForTaps)
        event.IsEligibleForClick = false;
}

void ScrollView::OnBeginDrag(PointerEvent& event)
{
    _routeToParent.reset();
    // Decided once, at the beginning. The whole drag then belongs to the ancestors, even if the
    // finger turns. The copy of the event is kept so that OnDisable can still end their drag.
    if (RoutesAcrossDrags && IsAcross(event)) {
        _routeToParent = event;
        Pointers::SendToAncestors(GetNode(), &BeginDragHandler::OnBeginDrag, event);
        return;
    }
    if (!IsActiveAndEnabled() || !Content)
        return;
    // Taken in the view's coordinates, which don't move with the content.
    _dragStart = ViewNode()->ToLocal(event.Position);
    _contentStart = Content->AnchoredPosition();
    _isDragging = true;
}

void ScrollView::OnDrag(PointerEvent& event)
{
    if (_routeToParent) {
        _routeToParent = event;
        Pointers::SendToAncestors(GetNode(), &DragHandler::OnDrag, event);
        return;
    }
    if (!_isDragging || !Content)
        return;
    // Worked out from the start of the drag, not added up event by event, so a finger that comes
    // back from beyond an end finds the content where it was.
    auto const moved = ViewNode()->ToLocal(event.Position) - _dragStart;
    auto position = _contentStart + moved;
    auto const bounds = GetBounds();
    auto const offset = OffsetToEnds(bounds, position - Content->AnchoredPosition());
    // This puts the position at the end; an elastic view then gives part of the pull back. Pulled
    // 100 too far in a view of 1000, it stands about 52 beyond its end.
    position += offset;
    if (Movement == ScrollMovement::Elastic) {
        if (offset.X != 0)
            position.X -= RubberDistance(offset.X, bounds.View.Width);
        if (offset.Y != 0)
            position.Y -= RubberDistance(offset.Y, bounds.View.Height);
    }
    SetContentPosition(position);
}

void ScrollView::OnEndDrag(PointerEvent& event)
{
    _isDragging = false;
    if (std::exchange(_routeToParent, {}))
        Pointers::SendToAncestors(GetNode(), &EndDragHandler::OnEndDrag, event);
}

void ScrollView::OnScroll(PointerEvent& event)
{
    // A wheel that turns across a strip or a pager is meant for the page around it.
    bool const isVerticalWheel = std::fabs(event.ScrollDelta.Y) > std::fabs(event.ScrollDelta.X);
    if (!(isVerticalWheel ? IsVertical : IsHorizontal)) {
        // If nothing above handles the wheel, this view uses it after all.
        if (auto const above = Pointers::FindHandler<ScrollHandler>(GetNode()->Parent())) {
            Pointers::Send<ScrollHandler, PointerEvent&>(above, &ScrollHandler::OnScroll, event);
            return;
        }
    }
    if (!Content)
        return;
    auto delta = event.ScrollDelta * ScrollSensitivity;
    // A wheel with one axis moves whichever the view has.
    if (IsHorizontal && !IsVertical && delta.X == 0)
        delta.X = delta.Y;
    // The wheel's Y is turned round, while X is taken as it is.
    auto const position = Content->AnchoredPosition() + Vec2{delta.X, -delta.Y};
    auto const offset = OffsetToEnds(GetBounds(), position - Content->AnchoredPosition());
    // No rubber here: even an elastic view stops at its end under the wheel.
    SetContentPosition(position + offset);
}

void ScrollView::OnLateUpdate()
{
    // While it is hidden it listens to nothing.
    bool const isListening = _beforeDraw.IsActive();
    // A view that still glides goes on while hidden and rests first; only then does it stop
    // listening.
    if (_velocity == Vec2{} && IsHidden(*GetNode())) {
        if (isListening)
            _beforeDraw.End();
        return;
    }
    if (!isListening)
        _beforeDraw = GetScene().OnBeforeDraw.Add([this] { OnAfterLayout(); });
    if (!Content)
        return;
    auto const seconds = GetScene().RealDelta();
    // The speed below is divided by this time, so a frame without any is skipped.
    if (seconds <= 0)
        return;
    auto const offset = OffsetToEnds(GetBounds(), {});
    if (!_isDragging && (offset != Vec2{} || _velocity != Vec2{})) {
        auto position = Content->AnchoredPosition();
        for (int axis = 0; axis < 2; ++axis) {
            if (Movement == ScrollMovement::Elastic && offset[axis] != 0) {
                // Back to the end, as a spring without swinging.
                auto const target = position[axis] + offset[axis];
                // Elasticity sets the pace; the lower limit avoids a division by zero. At 0.1,
                // omega is 20: a content that rests 50 beyond its end is still about 20 beyond it
                // after 0.1 seconds.
                auto const omega = 2 / std::max(0.0001f, Elasticity);
                auto const decay = std::exp(-omega * seconds);
                auto const change = position[axis] - target;
                auto const momentum = (_velocity[axis] + omega * change) * seconds;
                position[axis] = target + (change + momentum) * decay;
                _velocity[axis] = (_velocity[axis] - omega * momentum) * decay;
                // The decay alone only comes ever closer, so the last bit is a jump that lets the
                // view rest.
                if (std::fabs(position[axis] - target) < 0.1f && std::fabs(_velocity[axis]) < 1) {
                    position[axis] = target;
                    _velocity[axis] = 0;
                }
            } else if (HasInertia) {
                // DecelerationRate is the share of speed left after one second, whatever the frame
                // rate: at 0.135, a speed of 1000 falls to 135.
                _velocity[axis] *= std::pow(DecelerationRate, seconds);
                if (std::fabs(_velocity[axis]) < 1)
                    _velocity[axis] = 0;
                position[axis] += _velocity[axis] * seconds;
            } else {
                _velocity[axis] = 0;
            }
        }
        if (Movement == ScrollMovement::Clamped)
            position += OffsetToEnds(GetBounds(), position - Content->AnchoredPosition());
        SetContentPosition(position);
    }
    if (_isDragging && HasInertia) {
        auto const newest = (Content->AnchoredPosition() - _previousPosition) / seconds;
        // Any movement starts the count again. Up to 0.08 seconds without one only slow the
        // average down, as a frame may pass without a new touch position.
        _restingSeconds = newest == Vec2() ? _restingSeconds + seconds : 0;
        // A finger that rests before it is lifted flings nothing.
        _velocity = _restingSeconds > 0.08f ? Vec2() : Lerp(_velocity, newest, SpeedShare(seconds));
    }
    ReportChange();
    // A handler of the event may have taken the content away, so it is checked again.
    if (Content)
        _previousPosition = Content->AnchoredPosition();
}

void ScrollView::OnAfterLayout()
{
    // A hidden view isn't corrected and reports nothing.
    if (IsHidden(*GetNode()))
        return;
    // The content may have shrunk or grown under a view that rests.
    if (Content && !_isDragging && Movement == ScrollMovement::Clamped)
        SetContentPosition(Content->AnchoredPosition() + OffsetToEnds(GetBounds(), {}));
    if (Content)
        ReportChange(); // What code has moved since.
}

void ScrollView::ReportChange()
{
    auto const position = Content->AnchoredPosition();
    // One number per axis holds both sizes. The factor keeps opposite changes from cancelling out:
    // content 10 smaller and view 10 larger makes 60 more.
    Vec2 const sizes{Content->Size().X + ViewNode()->Size().X * 7, Content->Size().Y + ViewNode()->Size().Y * 7};
    // The first call only records where things stand and raises no event.
    bool const hasChanged = _hasReported && (position != _reportedPosition || sizes != _reportedSizes);
    _hasReported = true;
    // Stored before the event is raised, so a move made by its handler counts as a new change at
    // the next report.
    _reportedPosition = position;
    _reportedSizes = sizes;
    if (hasChanged)
        OnValueChanged(NormalizedPosition());
}

}
