#pragma once

#include "Stage/Tween.h"
#include "Stage/Component.h"

namespace Lark::Stage {

// Fades its node's group out a little and in again, for as long as it is enabled: something is being loaded.
class Breathing : public Component {
public:
    float LowestAlpha = 0.6f;
    float Seconds = 1.6f; // Down and up.

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    TweenPtr _tween;
};

}
