#pragma once

#include <functional>
#include <optional>

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Tween.h"

namespace Lark::Shell {

class DimmerImage;
enum class DimmerPreset;

}

namespace Lark::Stage {

class DragGesture;
struct Gesture;

}

namespace Lark::Controls {

class SlideAnimationComponent;

enum class OverlayPanelState { None = -1, Closed = 0, Open = 1, Toggled = 2 };
EnumNames const& NamesOf(OverlayPanelState);

// Lets the user drag a sheet. Flicked towards its hidden side it closes, or parks there if it is toggleable; otherwise
// it springs back. The sheet's slide component defines its shown and hidden positions.
class DraggablePanel : public Stage::Component {
public:
    static MemberTable const& Members();

    // The owner is told when the panel has closed; of a toggleable one each time it has settled.
    void Setup(
        std::function<void()> closeView, Shell::DimmerImage* dimmer = nullptr, bool useTransparentBackground = false);
    void ResetOriginalPosition();

    OverlayPanelState GetOverlayPanelState() const { return _overlayPanelState; }
    // Without animation.
    void SetOverlayPanelState(OverlayPanelState state) { _overlayPanelState = state; }
    void ToggleOverlayPanelState();
    void SetBlock(bool isBlocked) { _blockDrag = isBlocked; }
    void SetRestricted(bool isRestricted) { _isRestrictedDrag = isRestricted; }

protected:
    void OnCreate() override;

private:
    void OnGesture(Stage::Gesture& gesture);
    bool IsForContent(Stage::Gesture const& gesture, Stage::Node const* hit) const;
    void Follow(float movement);
    void OnEndDrag(Stage::Gesture const& gesture);
    bool ShouldClosePanel(Stage::Gesture const& gesture) const;
    float GetTransitionDuration(float current, float end) const;
    void SetState(OverlayPanelState state, Stage::Vec2 from, Stage::Vec2 to, float duration);
    void Settle(OverlayPanelState state);
    void UpdateDimmerAlpha(float displacement, bool isResetting);
    bool IsHeld() const { return _isRestrictedDrag && !_allowFreeToggle; }

    float AlongAxis(Stage::Vec2 value) const; // Of the slide's direction.
    Stage::Vec2 ClosedPosition() const;
    float RectHiddenPosition() const; // The panel's size, towards its hidden side.

    Handle<Stage::Node> _rectTransform;
    Handle<Stage::Node> _dragHandleRectTransform; // Where a drag must begin. Defaults to the whole panel.
    Handle<SlideAnimationComponent> _slideComponent;
    Handle<Shell::DimmerImage> _dimmerImage;
    bool _toggleable = false;
    bool _allowFreeToggle = false;
    bool _useTransparentBackground = false;
    bool _fadeObjects = false; // Those of the slide component fade with the drag.
    float _resistanceMultiplier = 0.01f; // What is left of the movement beyond the ends.
    float _speedToCloseView = 5; // Pixels per frame.
    float _distanceToCloseView = 0; // Pulled further than this, it closes without speed too. 0 for never.
    float _minAnimationDuration = 0.25f;
    float _maxAnimationDuration = 0.35f;
    Stage::Ease _easeReset = Stage::Ease::OutCubic;

    OverlayPanelState _overlayPanelState = OverlayPanelState::None;
    std::function<void()> _closeView;
    bool _isTransparent = false;
    std::optional<Shell::DimmerPreset> _preset; // The dimmer's own.
    Stage::Vec2 _originalPosition;
    bool _blockDrag = false; // The drag began elsewhere.
    bool _pressedClose = false;
    bool _isRestrictedDrag = false;
    float _screenScale = 1; // Pixels per unit.
    Subscription _drags;
};

}
