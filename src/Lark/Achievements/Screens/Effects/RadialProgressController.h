#pragma once

#include "Stage/Component.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Arc;

}

namespace Lark::Achievements {

// Fills a ring.
class RadialProgressController final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetProgress(float value);
    void PlayAnimation(bool reset); // From empty up to the progress. With reset the ring stays empty.

private:
    Handle<Stage::Arc> _image;
    Stage::Ease _animationEase = Stage::Ease::OutCubic;
    float _duration = 0.5f;
    float _delay = 0;

    float _desiredProgress = 0;
    Stage::TweenSlot _currentTween;
};

}
