#pragma once

#include <vector>

#include "Stage/Controls/Control.h"
#include "Stage/Tween.h"

namespace Lark::Controls {

// A button that tints all its graphics to show its state, not only its background.
class MultiTargetGraphicButton : public Stage::Button {
public:
    static MemberTable const& Members();

protected:
    void OnStart() override;
    void ShowState() override;

private:
    std::vector<Handle<Stage::Graphic>> _childGraphics;
    float _fadeDuration = 0.1f;
    Stage::TweenPtr _fade;
};

}
