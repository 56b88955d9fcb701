#pragma once

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Achievements {

// A bar with a label for its state: UI/Challenges/Progress.
class ChallengeProgressComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class ChallengeState { Progress, Complete, Uncomplete };

    void Show(Challenge const& challenge); // Hides itself unless the challenge is joined and has a target.
    void SetProgress(float progress, ChallengeState state = ChallengeState::Complete);
    // The bar and a signed value move from their starts to their ends.
    void SetProgress(float startProgress, float endProgress, int startValue, int endValue, ChallengeState state);

private:
    void ShowState(ChallengeState state);
    void ShowFill(float progress);

    Handle<Stage::Label> _progressStatus;
    Handle<Stage::Label> _progressValue;
    Handle<Stage::Graphic> _gradient;
    Stage::Color _inProgressColor{0.96f, 0.65f, 0.1372f, 1};
    Stage::Color _completedColor{0.102f, 0.659f, 0.365f, 1};

    Stage::TweenSlot _animation;
};

}
