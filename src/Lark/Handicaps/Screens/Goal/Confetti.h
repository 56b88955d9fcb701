#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Handicaps {

// Throws coloured scraps from its node, up and towards the middle of the screen.
class Confetti final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Play();

private:
    void OnDisable() override;

    float _direction = 1; // To the right; -1 to the left.
    Stage::TweenSlot _flight;
};

}
