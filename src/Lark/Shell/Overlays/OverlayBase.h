#pragma once

#include <functional>

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Shell {

class DimmerImage;

// An overlay that fades in when it is opened, and goes back to the pool once it has faded out.
class OverlayBase : public Stage::Component {
public:
    static MemberTable const& Members();

    virtual void Open() { FadeIn(); }
    virtual void Close(std::function<void()> callback = {}) { FadeOut(std::move(callback)); }

    void FadeIn();
    Task<> FadeOut(std::function<void()> callback);

private:
    void Fade(bool isIn);

    // Each may be missing.
    Handle<DimmerImage> _dimmerImage;
    Handle<Stage::Graphic> _dimmer;
    Handle<Stage::CanvasGroup> _contentCanvas;
    Handle<Stage::Node> _contentRect;
    float _targetDimmerAlpha = 0.6f;
    float _contentScale = 0.7f;
    float _fadeDuration = 0.2f;
    Stage::Ease _ease = Stage::Ease::OutCubic;
    std::vector<Stage::TweenPtr> _tweens;
};

}
