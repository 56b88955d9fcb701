#pragma once

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class Slider;
}

namespace Lark::Handicaps {

// The bar that runs while a card is sent: quickly to three quarters, then slowly until the answer comes.
class WHSLoadingWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void StartLoading();
    Task<> FinishLoading(); // Fills the rest, and hides it.
    void CancelLoading();

private:
    Stage::TweenPtr FillTo(float progress, float seconds);

    Handle<Stage::Slider> _progressBar;
    Stage::TweenSlot _fill;
};

}
