/*
 * Fills one page about a single achievement, in one of two forms. If the signed-in golfer has yet
 * to collect the highest unlocked level, the page invites them to collect it; otherwise it
 * describes that level. One flag, isCollectable, picks the texts, picture, button and picture
 * height, so they change together.
 */
#include "Lark/Achievements/Screens/List/AchievementViewLatestElement.h"

#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::ScriptLocalization::Get;

void AchievementViewLatestElement::Setup(
    Achievement const& achievement, bool isCurrentUser, std::function<void()> onClick)
{
    auto const& data = AchievementsData::Packaged();
    // Dereferenced without a check, which is why the caller has to pass an achievement with an
    // unlocked level.
    auto const& level = *achievement.GetHighestUnlockedLevelData();
    // Only the highest unlocked level counts here. Another golfer's uncollected level is shown in
    // the descriptive form.
    bool const isCollectable = isCurrentUser && !level.IsCollected();
    // OnClick_Open calls this without testing it, so it must not be empty.
    _onClick = std::move(onClick);
    _titleText->SetText(achievement.GetLocalizedTitle());
    _levelText->SetColor(data.GetCategoryTextColor(achievement.Category));
    _levelText->SetText(
        isCollectable ? Get("Achievement_NewBallMarkerUnlocked") : achievement.GetLocalizedLevel(level.Level));
    _descriptionText->SetText(achievement.GetLocalizedDescription(&level));
    // The description and the collect button exclude each other: exactly one of them is active.
    _descriptionText->GetNode()->SetActive(!isCollectable);
    _collectButtonContainer->SetActive(isCollectable);
    _iconImage->SetSprite(isCollectable ? data.GetCategoryUnlockedSprite(achievement, level.Level)
                                        : data.GetSprite(achievement.Type, level.Level));
    // By default the picture is 461 high beside the collect button and 518 with the description.
    // Set each time, so that a reused page doesn't keep the height of its former form.
    _imageLayoutElement->SetGiven(/*axis=*/1, isCollectable ? _imageHeightUncollected : _imageHeightCollected);
}

MemberTable const& AchievementViewLatestElement::Members()
{
    static auto const table = MemberTable::Of<AchievementViewLatestElement>({
        Field<&AchievementViewLatestElement::_iconImage>(),
        Field<&AchievementViewLatestElement::_levelText>(),
        Field<&AchievementViewLatestElement::_titleText>(),
        Field<&AchievementViewLatestElement::_descriptionText>(),
        Field<&AchievementViewLatestElement::_collectButtonContainer>(),
        Field<&AchievementViewLatestElement::_imageLayoutElement>(),
        Field<&AchievementViewLatestElement::_imageHeightCollected>(),
        Field<&AchievementViewLatestElement::_imageHeightUncollected>(),
        Handler<&AchievementViewLatestElement::OnClick_Open>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementViewLatestElement>("AchievementViewLatestElement");

}
