#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class CanvasGroup;

}

namespace Lark::Maps {

// The hint over a measured shot. It goes by itself, or at the first touch.
class MeasureShotTip final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init();
    void Hide();

protected:
    void OnUpdate() override;

private:
    Stage::TweenPtr Fade(float from, float to);
    void FadeOut(float delay);

    Handle<Stage::CanvasGroup> _canvasGroup;
    float _minimumSize = 0.8f;
    float _fadeOutAfterSeconds = 3;
    float _fadeDuration = 0.24f;

    bool _isTouched = false;
    Stage::TweenSlot _fade;
};

}
