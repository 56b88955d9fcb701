/*
 * Fills the shareable picture of one achievement level. The texts come from the achievement and
 * its level, while the sprite and the category colour come from the packaged data. Setup checks
 * the level before it touches a label, so a refused call leaves the previous picture as it was.
 */
#include "Lark/Achievements/Screens/Share/AchievementElement.h"

#include "Core/Format.h"
#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Effects/UIGradient.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

ErrorPtr AchievementElement::Setup(Achievement const& achievement, int level)
{
    // Null means the achievement has no such level. The check must stay ahead of the setters,
    // since the description and rarity are read from this level.
    auto const shown = achievement.GetLevel(level);
    if (!shown)
        return Error::InvalidParameters()->SetMessage(Format::Text("There is no level {0}.", level));
    auto const& data = AchievementsData::Packaged();
    _level->SetText(achievement.GetLocalizedLevel(level));
    _title->SetText(achievement.GetLocalizedTitle());
    _description->SetText(achievement.GetLocalizedDescription(shown));
    _rarity->SetText(shown->GetLocalizedRarity());
    _level->SetColor(data.GetCategoryTextColor(achievement.Category));
    // Reads the colour back from the level label, so the line above has to run first for the two
    // labels to match.
    _rarity->SetColor(_level->Color());
    _icon->SetSprite(data.GetSprite(achievement.Type, level));
    ShowGradient(*_background, achievement.Category);
    return nullptr;
}

void AchievementElement::SetMask(bool isEnabled) { _cornerMask->SetEnabled(isEnabled); }

MemberTable const& AchievementElement::Members()
{
    static auto const table = MemberTable::Of<AchievementElement>({
        Field<&AchievementElement::_cornerMask>(),
        Field<&AchievementElement::_background>(),
        Field<&AchievementElement::_icon>(),
        Field<&AchievementElement::_level>(),
        Field<&AchievementElement::_title>(),
        Field<&AchievementElement::_description>(),
        Field<&AchievementElement::_rarity>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementElement>("AchievementElement");

}
