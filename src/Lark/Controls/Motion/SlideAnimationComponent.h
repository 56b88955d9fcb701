#pragma once

#include <optional>
#include <vector>

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Tween.h"

namespace Lark::Shell {

class DimmerImage;

}

namespace Lark::Controls {

// Where something moves to.
enum class Direction { Up, Down, Left, Right };
EnumNames const& NamesOf(Direction);

// Slides a panel in from one side of its parent, and out again.
class SlideAnimationComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    // A direction counts for later calls, too.
    void Open(bool skipAnimation = false, std::optional<Controls::Direction> direction = {});
    void Close(bool skipAnimation = false);
    void CloseAndHide() { Close(/*skipAnimation=*/false); }
    void Hide(bool skipMovementAnimation);

    void OnClick_Open();
    void OnClick_Close();
    void OnClick_ToggleElement();
    void OnToggleElement(bool skipAnimation);

    Stage::ControlEvent<> OnOpen; // Raised when the animation ends; not raised when opening or closing without one.
    Stage::ControlEvent<> OnClose; // Also raised by Hide without movement.

    bool IsOpen = false;
    Controls::Direction GetDirection() const { return _direction; }
    void SetDirection(Controls::Direction direction) { _direction = direction; }
    bool IsLeaving() const { return _isLeaving && !IsOpen; }
    bool IsHorizontal() const { return _direction == Direction::Left || _direction == Direction::Right; }
    Stage::Node* RectToTween() const { return _targetRect ? _targetRect.Get() : GetNode(); }
    float OpenDuration() const { return _openDuration; }
    float CloseDuration() const { return _closeDuration; }

    // Anchored positions of the moving node.
    Stage::Vec2 GetHiddenPosition() const;
    Stage::Vec2 GetOpenPosition() const;
    void SetHiddenPosition();

    // For code that moves the panel itself.
    void FadeStateElementUpdater(float alpha);
    void UpdateStateSpecificElements(bool skipAnimation);

protected:
    void OnEnable() override { UpdateStateSpecificElements(/*skipAnimation=*/false); }
    void OnDisable() override { _isLeaving = false; }

private:
    void SlideTo(float position, float duration, Stage::Ease ease, Stage::ControlEvent<> const& whenDone);

    Handle<Stage::Node> _targetRect; // Defaults to this node.
    Handle<Shell::DimmerImage> _dimmer;
    std::vector<Handle<Stage::Node>> _openedStateElements;
    std::vector<Handle<Stage::Node>> _closedStateElements;
    std::vector<Handle<Stage::CanvasGroup>> _fadeWithStateElements;
    float _openDuration = 0.4f;
    float _closeDuration = 0.4f;
    float _tweenDelay = 0;
    float _offsetForHiddenRect = 0; // How much further than its size it goes.
    Stage::Ease _easeIn = Stage::Ease::OutCubic;
    Stage::Ease _easeOut = Stage::Ease::OutCubic;
    Controls::Direction _direction = Direction::Up;
    float YPosition = 0; // Where a panel that slides up rests.
    bool _isLeaving = false; // Closing but still visible: opening it now reverses the slide from where it is.
};

}
