/*
 * Draws one badge of the strip, choosing between the sprite for something new and the sprite of
 * the highest unlocked level.
 */
#include "Lark/Achievements/Screens/Widgets/AchievementsWidgetBadgeElement.h"

#include "Lark/Achievements/Model/AchievementsData.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void AchievementsWidgetBadgeElement::Setup(Achievement const& achievement, bool isCurrentUser)
{
    auto const& data = AchievementsData::Packaged();
    // New means that no level has been collected yet. With level 1 collected and level 2 just
    // unlocked, the badge shows the level 2 sprite without the chip.
    bool const isNew = isCurrentUser && achievement.HasUnlockedLevels() && !achievement.HasCollectedLevels();
    _iconImage->SetSprite(isNew ? data.GetCategoryUnlockedSprite(achievement, 1)
                                : data.GetSprite(achievement.Type, achievement.GetHighestUnlockedLevel()));
    // Set in both cases, because a badge reused from the pool may still show the chip of its last
    // achievement.
    _newChipNode->SetActive(isNew);
}

MemberTable const& AchievementsWidgetBadgeElement::Members()
{
    static auto const table = MemberTable::Of<AchievementsWidgetBadgeElement>({
        Field<&AchievementsWidgetBadgeElement::_iconImage>(),
        Field<&AchievementsWidgetBadgeElement::_newChipNode>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementsWidgetBadgeElement>("AchievementsWidgetBadgeElement");

}
