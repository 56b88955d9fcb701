#pragma once

#include "Stage/ControlEvent.h"
#include "Stage/Input/Pointer.h"
#include "Stage/Layout/Layout.h"

#include <optional>

namespace Lark::Stage {

enum class ScrollMovement {
    Free, // No limits.
    Elastic, // Can be pulled past its ends and springs back.
    Clamped, // Stops at its ends.
};
EnumNames const& NamesOf(ScrollMovement);

// Scrolls content that is larger than the view. Overrides of its virtual methods must call the base version.
//
// The content's anchored y is how far it is scrolled down, when it is anchored and pivoted at the top. Normalised
// positions: vertical 1 = top, 0 = bottom; horizontal 0 = left, 1 = right.
class ScrollView : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    static MemberTable const& Members();

    Handle<Node> Content;
    Handle<Node> Viewport; // Defaults to this node.
    bool IsHorizontal = false;
    bool IsVertical = true;
    ScrollMovement Movement = ScrollMovement::Elastic;
    float Elasticity = 0.1f; // Approximate seconds to spring back.
    bool HasInertia = true;
    float DecelerationRate = 0.135f; // Fraction of the speed that is left after a second.
    float ScrollSensitivity = 160; // Units per notch of the mouse wheel.
    // A drag that starts perpendicular to the scroll axis is passed to the enclosing scroll views and pagers.
    bool RoutesAcrossDrags = false;
    ControlEvent<Vec2> OnValueChanged; // Normalised position; once for every real change of the content's place.

    // Pixels at the screen's lower edge that the phone needs for itself. Content shows there while it scrolls, but its
    // end comes to rest above.
    static inline float CoveredPixels = 0;

    Vec2 Velocity() const { return _velocity; } // Units per second.
    void SetVelocity(Vec2 velocity) { _velocity = velocity; }
    void StopMovement() { _velocity = {}; }
    bool IsDragging() const { return _isDragging; }

    Vec2 NormalizedPosition() const { return {HorizontalPosition(), VerticalPosition()}; }
    float HorizontalPosition() const { return PositionAlong(0); }
    float VerticalPosition() const { return PositionAlong(1); }
    void SetNormalizedPosition(Vec2 position);
    void SetHorizontalPosition(float position) { SetPositionAlong(0, position); }
    void SetVerticalPosition(float position) { SetPositionAlong(1, position); }

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override; // Inertia and spring, then the event when the place has changed.
    virtual void OnAfterLayout(); // Before every drawn frame, when the layout is done.

    virtual void SetContentPosition(Vec2 anchoredPosition); // Keeps the coordinate of an axis that doesn't scroll.
    Node* ViewNode() const { return Viewport ? Viewport.Get() : GetNode(); }
    virtual float CoveredHeight() const; // Of the view, in its own units.
    // Moves the content without that counting as movement: a drag goes on from there, and the speed stays.
    void ShiftContent(Vec2 amount);
    // How much of its speed in the last frame the content takes over while it is dragged.
    virtual float SpeedShare(float seconds) const;

private:
    struct Bounds {
        Rect View;
        Rect Content;
    };
    Bounds GetBounds() const; // Both in the view's space.
    Vec2 OffsetToEnds(Bounds const& bounds, Vec2 delta) const;
    float PositionAlong(int axis) const;
    void SetPositionAlong(int axis, float position);
    void ReportChange();
    bool IsAcross(PointerEvent const& event) const;

    Subscription _beforeDraw;
    Handle<Component> _touchArea;
    bool _isDragging = false;
    std::optional<PointerEvent> _routeToParent; // The current drag is passed to the ancestors.
    Vec2 _velocity;
    float _restingSeconds = 0; // Of the finger, during a drag.
    Vec2 _dragStart; // Finger, in the view's space.
    Vec2 _contentStart; // Anchored position.
    Vec2 _previousPosition; // Of the content, a frame ago.
    Vec2 _reportedPosition;
    Vec2 _reportedSizes;
    bool _hasReported = false;
};

}
