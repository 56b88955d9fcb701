#pragma once

#include <vector>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Account {

// Cards that pop up one after the other, as notifications do.
class NotificationsGraphicAnimation : public Stage::Component {
public:
    static MemberTable const& Members();

    void Play(); // From the beginning.

private:
    std::vector<Handle<Stage::Node>> _notifications; // In the order in which they appear.
    float _animationDuration = 0.3f; // Of each card.
    float _animationStartPos = -80;

    std::vector<float> _restingPositions;
    Stage::TweenSlot _movement;
};

}
