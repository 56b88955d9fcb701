#pragma once

#include <string>

#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// Fades the screen to a colour, changes the view behind it, and fades back.
class RoutingOverlay : public Stage::Component {
public:
    static MemberTable const& Members();

    // Without a route it goes back.
    static void Open(std::string const& route, Stage::Color const& fadeColor = Stage::Color::White());

private:
    void Setup(std::string const& route, Stage::Color const& color);
    void OnFadeInComplete();

    Handle<Stage::Graphic> _image;
    float _fadeInDuration = 0.15f;
    float _fadeOutDuration = 0.24f;
    float _delay = 0;
    float _fadeHoldDuration = 0.1f; // Covered, after the view has changed.
    Stage::Ease _easeIn = Stage::Ease::Linear;
    Stage::Ease _easeOut = Stage::Ease::OutCubic;
    std::string _route;
    Stage::TweenSlot _fade;
};

}
