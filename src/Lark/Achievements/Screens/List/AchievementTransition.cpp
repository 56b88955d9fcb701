/*
 * Slides a coloured sheet over the screen and away again. The node's active state doubles as the
 * record of whether the sheet is in use: Cover sets it, and Park clears it at the end of Uncover
 * or at once.
 */
#include "Lark/Achievements/Screens/List/AchievementTransition.h"

#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Stage/Effects/UIGradient.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void AchievementTransition::Cover(AchievementCategory category, std::function<void()> whenCovered)
{
    GetNode()->SetActive(true);
    ShowGradient(*_background, category);
    // Starts one full height away from rest, so a node 2000 high slides from -2000 to 0.
    _animatedOverlay->SetAnchoredY(-GetNode()->Height());
    _slide =
        Tweens::AnchoredY(_animatedOverlay.Get(), 0, _duration)->SetEase(_ease)->OnComplete(std::move(whenCovered));
}

void AchievementTransition::Uncover()
{
    // IsShown stays true during the whole slide back, until Park runs on completion.
    if (IsShown())
        _slide = Tweens::AnchoredY(_animatedOverlay.Get(), -GetNode()->Height(), _duration)
                     ->SetEase(_ease)
                     ->OnComplete([this] { Park(); });
}

void AchievementTransition::Park()
{
    _slide.Kill();
    GetNode()->SetActive(false);
}

MemberTable const& AchievementTransition::Members()
{
    static auto const table = MemberTable::Of<AchievementTransition>({
        Field<&AchievementTransition::_animatedOverlay>(),
        Field<&AchievementTransition::_background>(),
        Field<&AchievementTransition::_duration>(),
        Field<&AchievementTransition::_ease>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementTransition>("AchievementTransition");

}
