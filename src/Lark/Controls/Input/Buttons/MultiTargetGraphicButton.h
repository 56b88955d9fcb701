#pragma once

#include <vector>

#include "Stage/Controls/Control.h"
#include "Stage/Tween.h"

namespace Lark::Controls {

// A button that shows its state on everything that it consists of, not only on its plate.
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
