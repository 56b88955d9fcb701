#pragma once

#include <functional>
#include <vector>

#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Control;

}

namespace Lark::Controls {

class DragEventSender;
class ListScrollRect;

// A row that is swiped sideways to reveal its actions. It can also slide out of its list to be removed.
class ListElementSidewaysSwipeComponent : public Stage::Component,
                                          public Stage::DragHandler,
                                          public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void Init() { Reset(); } // When the row gets its data.
    void Reset(); // Closed, and as large as it was made.
    void ToggleSideContent(bool show, bool skipAnimation = false);
    float GetWidth() const; // How far it slides, with its sign.

    // The rows below close the gap.
    void SlideOffElement(ListScrollRect* scrollRect, std::function<void()> onComplete = {});

    void OnDrag(Stage::PointerEvent&) override {}
    void OnEndDrag(Stage::PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override { Reset(); }

private:
    bool _openToLeft = true;
    float _menuWidth = 300;
    float _animationDuration = 0.25f;
    std::vector<Handle<Stage::Control>> _inputsToDisable; // While it is open.
    bool _controlElementSize = true;
    float _originalHeight = 0;
    Stage::TweenSlot _tween;
};

// On the row of a played round: swiped aside it offers to delete the round.
class SlideToDelete : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Handlers {
        // Gives the delete button what to call when the deletion was confirmed or cancelled.
        std::function<void(std::function<void()> confirmed, std::function<void()> cancelled)> InitButton;
        std::function<void()> OnDelete; // The row has gone.
    };
    void Setup(Handlers handlers, ListScrollRect* scrollRect);
    void Disable(); // In lists that may not be edited.

private:
    Handle<ListElementSidewaysSwipeComponent> _slider;
    Handle<DragEventSender> _dragEventSender;
};

}
