#pragma once

#include <functional>
#include <vector>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Box;

}

namespace Lark::Achievements {

// Dots that fly from the middle of the node, shrink and fade.
class UiParticles final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Play(std::function<void()> whenStopped = {});
    void Clear();

private:
    void Show(float share);
    void OnDisable() override { Clear(); }

    int _count = 24;
    float _size = 24;
    float _distance = 400; // Of the fastest.
    float _fall = 0; // How far all have sunk at the end.
    float _duration = 0.8f;
    Stage::Color _color;

    struct Particle {
        Handle<Stage::Box> Dot;
        Stage::Vec2 End;
    };
    std::vector<Particle> _particles;
    Stage::TweenSlot _flight;
};

}
