#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class CanvasGroup;
}

namespace Lark::Courses {

// The box that asks for the position above a course list: UI/Courses/GpsHint. It first makes room, and then fades its
// content in.
class GpsHint final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Toggle(bool isShown);
    void Collapse(); // At once.

private:
    void SetOpening(float opening);

    Handle<Stage::CanvasGroup> _content;
    float _widgetHeight = 0;

    bool _isShown = false;
    float _opening = 0; // Up to 1 the box grows; from there to 2 the content comes.
    Stage::TweenSlot _animation;
};

}
