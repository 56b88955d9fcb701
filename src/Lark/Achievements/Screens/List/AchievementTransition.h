#pragma once

#include <functional>

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class UIGradient;

}

namespace Lark::Achievements {

// A sheet in the colours of an achievement's page. It covers the list on the way there, and uncovers it on the way back.
class AchievementTransition final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Cover(AchievementCategory category, std::function<void()> whenCovered);
    void Uncover(); // Nothing unless it covers.
    void Park();
    bool IsShown() const { return GetNode()->IsSelfActive(); }

private:
    Handle<Stage::Node> _animatedOverlay;
    Handle<Stage::UIGradient> _background;
    float _duration = 0.5f;
    Stage::Ease _ease = Stage::Ease::InCubic;

    Stage::TweenSlot _slide;
};

}
