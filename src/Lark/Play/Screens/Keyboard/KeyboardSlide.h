#pragma once

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Play {

// Slides a keyboard in and out at the lower edge of its parent. It takes no presses on its way out.
class KeyboardSlide final : public Stage::Component {
public:
    static MemberTable const& Members();

    bool IsShown() const { return _isShown; } // Or on its way in.
    void SlideTo(bool isShown);
    void JumpTo(bool isShown);
    float VisibleHeight() const { return _share * GetNode()->Height(); }

    Stage::ControlEvent<> OnMoved;

private:
    void Place(float share);

    Handle<Stage::CanvasGroup> _keys;
    bool _isShown = false;
    float _share = 0;
    Stage::TweenSlot _slide;
};

}
