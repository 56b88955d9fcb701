/*
 * Declares a component that shows progress towards a target with a slider and a label, and that is
 * hidden as a whole by switching off its parent node.
 */
#pragma once

#include "Stage/Component.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;
class Slider;

}

namespace Lark::Achievements {

// A bar that fills towards a level's target: UI/Achievements/Progress.
class AchievementsProgressionBar final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(int progress, int target, bool descending, float animationDelay);
    void Hide() { _visualParent->SetActive(false); }

    // Static, so the share can be worked out without a bar at hand.
    static float DetermineProgressValue(int progress, int target, bool descending);

private:
    Handle<Stage::Node> _visualParent;
    Handle<Stage::Slider> _progressBar;
    Handle<Stage::Label> _progressText;
    float _animationDuration = 0.5f;
    Stage::Ease _animationEase = Stage::Ease::OutCubic;

    Stage::TweenSlot _fill;
};

}
