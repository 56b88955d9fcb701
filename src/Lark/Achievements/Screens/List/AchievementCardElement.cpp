/*
 * Fills a card with one achievement and plays the change from waiting to collected. Both setups
 * pass through SetupCommon, which puts the card in its plain collected look; TryShowUncollected
 * and ShowOwnProgress then lay their changes over it. The order matters, since SetCollected hides
 * and disables what the later steps turn on again. PlayCollectAnimation ends in the same collected
 * look, reading the achievement that the last setup stored.
 */
#include "Lark/Achievements/Screens/List/AchievementCardElement.h"

#include <random>

#include "Core/CollectionExtensions.h"
#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Screens/Effects/AchievementsProgressionBar.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void AchievementCardElement::Setup(Achievement const& achievement, bool isCurrentUser, Callback onClick)
{
    // For another golfer the card stays as SetupCommon leaves it. For the signed-in one, a level
    // that waits to be collected takes precedence, and progress appears only when there is none.
    SetupCommon(achievement, std::move(onClick));
    if (isCurrentUser && !TryShowUncollected())
        ShowOwnProgress();
}

void AchievementCardElement::SetupForOverlay(Achievement const& achievement, Callback onClick)
{
    // Unlike Setup, this never shows progress: without an uncollected level the card keeps its
    // collected look.
    SetupCommon(achievement, std::move(onClick));
    TryShowUncollected();
}

void AchievementCardElement::SetupCommon(Achievement const& achievement, Callback onClick)
{
    // A card can be set up again in the middle of its animation, when it may be moved up to 300
    // units away and scaled down to 0. The sequence is stopped first, so that it can't overwrite
    // the position and scale restored here.
    _animSequence.Kill();
    _animTransform->SetAnchoredY(0);
    _animTransform->SetLocalScale(1);
    _achievement = achievement;
    _onClick = std::move(onClick);
    _titleText->SetText(achievement.GetLocalizedTitle());
    _levelText->GetNode()->SetActive(false);
    // Reads _achievement, so it must follow the assignment above. It also disables the button,
    // which is why the button is enabled after it.
    SetCollected();
    _button->SetInteractable(true);
}

void AchievementCardElement::SetCollected()
{
    _button->SetInteractable(false);
    _collectImageNode->SetActive(false);
    _achievementsProgressionBar->Hide();
    _iconImage->SetSprite(
        AchievementsData::Packaged().GetSprite(_achievement.Type, _achievement.GetHighestUnlockedLevel()));
}

bool AchievementCardElement::TryShowUncollected()
{
    // An empty result leaves the card untouched and returns false, which Setup takes as the sign
    // to show progress.
    auto const level = _achievement.TryGetHighestUncollectedLevel();
    if (!level)
        return false;
    _collectImageNode->SetActive(true);
    _iconImage->SetSprite(AchievementsData::Packaged().GetCategoryUnlockedSprite(_achievement, level->Level));
    return true;
}

void AchievementCardElement::ShowOwnProgress()
{
    auto const& data = AchievementsData::Packaged();
    auto const type = _achievement.Type;
    bool const isUnlocked = _achievement.HasUnlockedLevels();
    auto const next = isUnlocked ? _achievement.TryGetNextLevelToUnlock() : _achievement.GetHighestUnlockedLevelData();
    if (!isUnlocked && next)
        _iconImage->SetSprite(data.GetLockedSprite(type, next->Level));

    // The bar needs a level to aim at, and the level text needs a one-time achievement with an
    // unlocked level and more than one level in all. In other cases both stay hidden, as
    // SetupCommon left them.
    auto const progress = data.GetProgressType(type);
    if (progress == AchievementProgressType::Progression && next) {
        bool const isDescending = data.GetProgressionOrder(type) == AchievementProgressionOrder::Descending;
        _achievementsProgressionBar->Show(next->Progress, next->Target, isDescending, /*animationDelay=*/0);
    } else if (progress == AchievementProgressType::OneTime && isUnlocked && _achievement.Levels.size() > 1) {
        _levelText->SetText(_achievement.GetLocalizedHighestUnlockedLevel());
        _levelText->GetNode()->SetActive(true);
    }
}

void AchievementCardElement::PlayCollectAnimation(std::function<void()> callback)
{
    _button->SetInteractable(false);
    auto const node = _animTransform.Get();
    // A random wait below 0.4 s keeps cards that are started together from moving in step. With
    // the default durations a card is done after 0.8 to 1.2 s.
    float const delay = std::uniform_real_distribution<float>(0, 0.4f)(CollectionExtensions::RandomNumbers());
    // The card moves to -300 while it shrinks to nothing, changes its picture at scale 0, where
    // the swap can't be seen, and then returns. The button is still disabled at the end, until the
    // next setup.
    _animSequence = Tweens::NewSequence()
                        ->AppendInterval(delay)
                        ->Append(Tweens::AnchoredY(node, -300, _animStartDuration)->SetEase(_animStartEase))
                        ->Join(Tweens::Scale(node, 0, _animStartDuration)->SetEase(_animStartEase))
                        ->AppendCallback([this] { SetCollected(); })
                        ->Append(Tweens::AnchoredY(node, 0, _animEndDuration)->SetEase(_animEndEase))
                        ->Join(Tweens::Scale(node, 1, _animEndDuration)->SetEase(_animEndEase))
                        ->SetOwner(this)
                        ->OnComplete(std::move(callback));
}

void AchievementCardElement::OnClick_Card()
{
    // The callback gets the card's own copy of the achievement, by reference.
    if (_onClick)
        _onClick(_achievement);
}

MemberTable const& AchievementCardElement::Members()
{
    static auto const table = MemberTable::Of<AchievementCardElement>({
        Field<&AchievementCardElement::_titleText>(),
        Field<&AchievementCardElement::_iconImage>(),
        Field<&AchievementCardElement::_collectImageNode>(),
        Field<&AchievementCardElement::_button>(),
        Field<&AchievementCardElement::_achievementsProgressionBar>(),
        Field<&AchievementCardElement::_animTransform>(),
        Field<&AchievementCardElement::_levelText>(),
        Field<&AchievementCardElement::_animStartDuration>(),
        Field<&AchievementCardElement::_animStartEase>(),
        Field<&AchievementCardElement::_animEndDuration>(),
        Field<&AchievementCardElement::_animEndEase>(),
        Handler<&AchievementCardElement::OnClick_Card>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementCardElement>("AchievementCardElement");

}
