/*
 * Shows the badge of one level and plays its change into the collected one. Setup picks the sprite
 * and clears what earlier animations left behind. PlayAnimation shakes and swells the badge under
 * a growing flash, Reveal swaps the sprite and sets off a burst, and the shine starts after the
 * badge has jumped back into place.
 */
#include "Lark/Achievements/Screens/Info/AchievementIconElement.h"

#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Effects/BadgeShine.h"
#include "Lark/Achievements/Screens/Effects/UiParticleScript.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void AchievementIconElement::Setup(
    Achievement const& achievement, AchievementLevel const& level, bool isCurrentUser, std::function<void(int)> onClick)
{
    auto const& data = AchievementsData::Packaged();
    _onClick = std::move(onClick);
    // Kept even if another sprite is shown at first, because Reveal needs it later.
    _chipSprite = data.GetSprite(achievement.Type, level.Level);
    // Badges are pooled, so offset, scale and flash may be left from an animation that was cut
    // short.
    _animParent->SetAnchoredX(0);
    _image->GetNode()->SetAnchoredPosition({});
    _image->GetNode()->SetLocalScale(1);
    _flash->SetAlpha(0);
    _shine->SetRoot(GetNode()->Parent());
    // Another golfer's badge gets the collected look whatever its state. One's own gets it only
    // when unlocked and collected.
    if (!isCurrentUser || (level.IsUnlocked() && level.IsCollected())) {
        _image->SetSprite(_chipSprite);
        _shine->Restart();
    } else {
        _image->SetSprite(level.IsUnlocked() ? data.GetCategoryUnlockedSprite(achievement, level.Level)
                                             : data.GetLockedSprite(achievement.Type, level.Level));
    }
}

void AchievementIconElement::PlayAnimation(std::function<void()> whenFinished)
{
    struct Shake {
        float X;
        float Seconds;
    };
    auto const node = _image->GetNode();
    _flashing = Tweens::Fade(_flash.Get(), 1, _flashDuration)->SetEase(Ease::InQuad);

    auto const sequence = Tweens::NewSequence();
    sequence->AppendInterval(0.3f * _flashDuration);
    // Taken before the shake is appended, so that the scaling can be inserted at the same moment.
    // With a flash of 0.7 seconds both start at 0.21; the shake lasts 0.325 seconds, the scaling
    // 0.5.
    float const start = sequence->Duration();
    // The swings get smaller, and the last step brings X back to 0.
    for (auto const [x, seconds] : {Shake{10, 0.1f}, {-10, 0.1f}, {5, 0.05f}, {-5, 0.05f}, {0, 0.025f}})
        sequence->Append(Tweens::AnchoredX(node, x, seconds)->SetEase(Ease::Linear));
    // Reveal comes between swelling and jump, so the sprite changes while the badge is enlarged.
    _collectionAnimation =
        sequence->Insert(start, Tweens::Scale(node, 1.2f, 0.5f)->SetEase(Ease::InCirc))
            ->AppendCallback([this] { Reveal(); })
            ->Append(Tweens::Jump(node, {}, /*height=*/50, /*jumps=*/1, 0.3f)->SetEase(Ease::OutSine))
            ->Join(Tweens::Scale(node, 1, 0.2f)->SetEase(Ease::OutCubic))
            ->AppendCallback([this] { _shine->Restart(); })
            ->SetOwner(this)
            ->OnComplete(std::move(whenFinished));
}

void AchievementIconElement::Reveal()
{
    _image->SetSprite(_chipSprite);
    // A flash still fading in would otherwise go on over the alpha set next.
    _flashing.Kill();
    _flash->SetAlpha(0);
    // The copy returns itself to the pool when it is over, so nothing here has to keep it.
    AddCopy(_animParent, _exploParticle)->Play(/*setToFront=*/true);
}

void AchievementIconElement::AnimateIn(bool fromLeft)
{
    // Starts half a badge to the side: a width of 200 gives -100 or 100.
    _animParent->SetAnchoredX(_image->GetNode()->Width() * (fromLeft ? -0.5f : 0.5f));
    _slide = Tweens::AnchoredX(_animParent.Get(), 0, 0.5f)->SetEase(Ease::InCubic);
}

void AchievementIconElement::TuneShine(int badgeCount)
{
    // More badges make for a longer sweep and a band that takes a smaller share of the root. Three
    // badges give a factor of 5 and a width of about 0.033. The count must not be 0.
    _shine->SetDurationFactor(float(badgeCount + 2));
    _shine->SetWidth(0.1f / float(badgeCount));
}

void AchievementIconElement::OnClick_Badge()
{
    // The place among the siblings serves as the page, so the badges must lie under their parent
    // in page order.
    if (_onClick)
        _onClick(GetNode()->SiblingIndex());
}

void AchievementIconElement::OnDisable()
{
    _collectionAnimation.Kill();
    _flashing.Kill();
    // Flash and slide are given no owner where they are made, so they are stopped here by their
    // slots.
    _slide.Kill();
}

MemberTable const& AchievementIconElement::Members()
{
    static auto const table = MemberTable::Of<AchievementIconElement>({
        Field<&AchievementIconElement::_animParent>(),
        Field<&AchievementIconElement::_image>(),
        Field<&AchievementIconElement::_shine>(),
        Field<&AchievementIconElement::_flash>(),
        Field<&AchievementIconElement::_exploParticle>(),
        Field<&AchievementIconElement::_flashDuration>(),
        Handler<&AchievementIconElement::OnClick_Badge>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementIconElement>("AchievementIconElement");

}
