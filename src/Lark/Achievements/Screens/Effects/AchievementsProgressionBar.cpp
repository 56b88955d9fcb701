/*
 * Shows an achievement's progress as text and as a bar that fills from empty. Show sets the bar to
 * 0, writes the text and starts a tween towards the fraction worked out by DetermineProgressValue.
 */
#include "Lark/Achievements/Screens/Effects/AchievementsProgressionBar.h"

#include "Core/Format.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void AchievementsProgressionBar::Show(int progress, int target, bool descending, float animationDelay)
{
    // Empties the bar now, as the tween may wait for its delay first.
    _progressBar->SetValue(0);
    if (_progressText) {
        // Where low is good, the figure is the golfer's best so far.
        _progressText->SetText(!descending ? Format::Text("{0}/{1}", progress, target)
                : progress > 0             ? Texts::ScriptLocalization::Get("Achievements_Best", "Best {0}", progress)
                                           : "");
    }
    _visualParent->SetActive(true);
    auto const value = DetermineProgressValue(progress, target, descending);
    _fill = Tweens::Value(0, value, _animationDuration, [this](float fill) { _progressBar->SetValue(fill); })
                ->SetEase(_animationEase)
                ->SetDelay(animationDelay)
                ->SetOwner(this);
}

float AchievementsProgressionBar::DetermineProgressValue(int progress, int target, bool descending)
{
    // Where low is good the fraction is turned round: a best of 80 against a target of 72 gives
    // 72/80, or 0.9.
    if (descending)
        std::swap(progress, target);
    // After the swap a progress of 0 is the divisor, so no result yet gives an empty bar.
    return target == 0 ? 0 : float(progress) / float(target);
}

MemberTable const& AchievementsProgressionBar::Members()
{
    // Only _progressText is optional, hence its null check in Show.
    static auto const table = MemberTable::Of<AchievementsProgressionBar>({
        Field<&AchievementsProgressionBar::_visualParent>(),
        Field<&AchievementsProgressionBar::_progressBar>(),
        Field<&AchievementsProgressionBar::_progressText>().Optional(),
        Field<&AchievementsProgressionBar::_animationDuration>(),
        Field<&AchievementsProgressionBar::_animationEase>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementsProgressionBar>("AchievementsProgressionBar");

}
