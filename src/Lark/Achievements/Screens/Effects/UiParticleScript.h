#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Canvas;

}

namespace Lark::Achievements {

class UiParticles;

// A burst from the pool, which goes back there when it is over. Whoever takes it places it.
class UiParticleScript final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Play(bool setToFront);
    void Return();

private:
    Handle<UiParticles> _uiParticle;
    Handle<Stage::Canvas> _canvas;
};

}
