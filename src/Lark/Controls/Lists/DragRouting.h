#pragma once

#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {

class EditableText;
class ScrollView;

}

// Drags inside of pages that scroll.
namespace Lark::Controls {

// For an element that is dragged along one axis inside a view that scrolls along the other: passes perpendicular drags
// to the view.
class BlockScrollRect : public Stage::Component,
                        public Stage::BeginDragHandler,
                        public Stage::DragHandler,
                        public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;

protected:
    void OnCreate() override { FindParent(); }

private:
    bool FindParent();

    Handle<Stage::ScrollView> _parentScroll;
    bool _horizontal = true; // How the strip is dragged.
    bool routeToParent = false;
};

// On a text field inside of a scroll view: a drag scrolls the view, only a clean tap starts the editing.
class ScrollRectInputFieldFixer : public Stage::Component,
                                  public Stage::BeginDragHandler,
                                  public Stage::DragHandler,
                                  public Stage::EndDragHandler,
                                  public Stage::PointerClickHandler {
public:
    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;
    void OnPointerClick(Stage::PointerEvent& event) override;

protected:
    void OnStart() override;

private:
    void SwitchOff();

    Handle<Stage::EditableText> _input;
    Handle<Stage::ScrollView> _scrollRect;
    bool _isDragging = false;
};

// Slowly scrolls its scroll view after it is shown, as a hint that there is more. A touch stops it.
class ScrollRectAutoScroller : public Stage::Component,
                               public Stage::PointerClickHandler,
                               public Stage::BeginDragHandler {
public:
    static MemberTable const& Members();

    enum class Axis { X, Y };

    void StartAnimation();
    void StopAnimation();

    void OnPointerClick(Stage::PointerEvent&) override { StopAnimation(); }
    void OnBeginDrag(Stage::PointerEvent&) override { StopAnimation(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Stage::Routine AnimateScrollView();
    void ScrollContent();
    bool IsAtTarget() const;

    float _delayInSeconds = 0.7f;
    float _scrollSpeed = 0.01f; // Of the normalised position, a second.
    float _scrollTarget = 0.25f;
    Axis _axis = Axis::Y;
    bool _autoRestart = false; // Each time that it is shown.
    bool _reverseScroll = false; // Upwards, or to the left.
    Handle<Stage::ScrollView> _scrollRect;
    Stage::RoutineHandle _animation;
    bool _animationStopped = false;
};
EnumNames const& NamesOf(ScrollRectAutoScroller::Axis);

}
