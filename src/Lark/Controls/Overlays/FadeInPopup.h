#pragma once

#include <functional>

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// A popup whose body grows while it fades in. The code that fades it out must also release it.
class FadeInPopup : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> FadeIn(std::function<void()> onComplete = {});
    void FadeOut(std::function<void()> onComplete = {});

private:
    void FadeTo(float alpha, std::function<void()> onComplete);

    Handle<Stage::Node> _rect;
    Handle<Stage::CanvasGroup> _dimmer; // Over the whole popup.
    Stage::Vec3 _openingScale{0.8f, 0.8f, 0.8f};
    int _startDelay = 0; // Milliseconds.
    float _animTime = 0.35f;
    Stage::TweenSlot _fade;
    Stage::TweenSlot _growth;
};

}
