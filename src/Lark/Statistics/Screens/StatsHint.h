#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

#include <string>

namespace Lark::Stage {
class CanvasGroup;
}

namespace Lark::Statistics {

// Explains a screen once, while the user has its trigger: UI/Statistics/Hint.
class StatsHint final : public Stage::Component {
public:
    static MemberTable const& Members();

    void TryShowOnboarding();
    void Hide();

private:
    void OnClick_CloseOnboarding();

    Handle<Stage::CanvasGroup> _group;
    std::string _trigger;
    float _fadeDuration = 0.5f;
    Stage::TweenSlot _fade;
};

}
