#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeProgressComponent.h"

#include <algorithm>

#include "Core/Format.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeProgressComponent::Show(Challenge const& challenge)
{
    using enum ChallengeState;
    GetNode()->SetActive(challenge.HasJoined && challenge.TargetScore != 0);
    float const progress = challenge.ProgressPercentage / 100;
    SetProgress(progress, progress > 0.99f ? Complete : challenge.HasEnded() ? Uncomplete : Progress);
}

void ChallengeProgressComponent::SetProgress(float progress, ChallengeState state)
{
    _animation.Kill();
    ShowState(state);
    _gradient->SetColor(state == ChallengeState::Complete ? _completedColor : _inProgressColor);
    ShowFill(std::clamp(progress, 0.f, 1.f));
}

void ChallengeProgressComponent::SetProgress(
    float startProgress, float endProgress, int startValue, int endValue, ChallengeState state)
{
    ShowState(state);
    auto const show = [=, this](float share) {
        ShowFill(startProgress + (endProgress - startProgress) * share);
        if (_progressValue)
            _progressValue->SetText(
                Format::Number(startValue + int(float(endValue - startValue) * share), "+0.#;-0.#;+0"));
    };
    show(0);
    _animation = Tweens::Value(0, 1, 1.5f, show)->SetDelay(0.5f)->SetEase(Ease::Linear)->SetOwner(this);
}

void ChallengeProgressComponent::ShowState(ChallengeState state)
{
    using enum ChallengeState;
    if (!_progressStatus)
        return;
    _progressStatus->SetTerm(state == Progress ? "Progress"
            : state == Complete                ? "ChallengeStatus_Complete"
                                               : "ChallengeStatus_Uncomplete");
}

void ChallengeProgressComponent::ShowFill(float progress) { _gradient->GetNode()->SetAnchorMax({progress, 1}); }

MemberTable const& ChallengeProgressComponent::Members()
{
    static auto const table = MemberTable::Of<ChallengeProgressComponent>({
        Field<&ChallengeProgressComponent::_progressStatus>().Optional(),
        Field<&ChallengeProgressComponent::_progressValue>().Optional(),
        Field<&ChallengeProgressComponent::_gradient>(),
        Field<&ChallengeProgressComponent::_inProgressColor>(),
        Field<&ChallengeProgressComponent::_completedColor>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeProgressComponent>("ChallengeProgressComponent");

}
