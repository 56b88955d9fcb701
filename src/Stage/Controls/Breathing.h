#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class CanvasGroup;

// Pulses the opacity of its node's CanvasGroup while enabled, to show that something is loading.
class Breathing : public Component {
public:
    float LowestAlpha = 0.6f;
    float Seconds = 1.6f; // For one full cycle.

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    Handle<CanvasGroup> _group;
    float _time = 0;
};

}
