#pragma once

#include "Stage/Tween.h"
#include "Stage/Component.h"

namespace Lark::Stage {

// Pulses the opacity of its node's CanvasGroup while enabled, to show that something is loading.
class Breathing : public Component {
public:
    float LowestAlpha = 0.6f;
    float Seconds = 1.6f; // For one full cycle.

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    TweenPtr _tween;
};

}
