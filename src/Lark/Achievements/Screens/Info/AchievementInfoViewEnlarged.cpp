/*
 * Shows one picture enlarged over a backdrop that fades in, and takes it back to its first size on
 * a tap. Show must come first: it activates the node, places the picture and records the size to
 * which OnClick_Shrink later returns. Both movements share the one _animation slot, and Hide ends
 * the display, whether called directly or once the shrinking is complete.
 */
#include "Lark/Achievements/Screens/Info/AchievementInfoViewEnlarged.h"

#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void AchievementInfoViewEnlarged::Show(SpritePtr picture, Vec2 worldPosition, Vec2 size)
{
    auto const node = _mainImage->GetNode();
    GetNode()->SetActive(true);
    _mainImage->SetSprite(std::move(picture));
    _startSize = size;
    node->SetSize(size);
    // Only the size is animated. The position is set once, and the picture grows there to a square
    // of _desiredHeightAndWidth, 798 by default.
    node->SetWorldPosition(worldPosition);
    _background->SetColor(Color::Clear());
    _animation =
        Tweens::NewSequence()
            ->Append(
                Tweens::ColorTo(_background.Get(), _backgroundTargetColor, _animDurationIn)->SetEase(Ease::OutCubic))
            ->Join(Tweens::SizeDelta(node, {_desiredHeightAndWidth, _desiredHeightAndWidth}, _animDurationIn)
                    ->SetEase(Ease::OutBack));
}

void AchievementInfoViewEnlarged::OnClick_Shrink()
{
    // Join runs the fade and the shrinking side by side, so by default Hide follows 0.1 s after
    // the tap. Hiding at once would cut the movement off.
    _animation =
        Tweens::NewSequence()
            ->Append(Tweens::ColorTo(_background.Get(), Color::Clear(), _animDurationOut)->SetEase(Ease::InCubic))
            ->Join(Tweens::SizeDelta(_mainImage->GetNode(), _startSize, _animDurationOut)->SetEase(Ease::Linear))
            ->SetOwner(this)
            ->OnComplete([this] { Hide(); });
}

void AchievementInfoViewEnlarged::Hide()
{
    _animation.Kill();
    GetNode()->SetActive(false);
}

MemberTable const& AchievementInfoViewEnlarged::Members()
{
    static auto const table = MemberTable::Of<AchievementInfoViewEnlarged>({
        Field<&AchievementInfoViewEnlarged::_mainImage>(),
        Field<&AchievementInfoViewEnlarged::_background>(),
        Field<&AchievementInfoViewEnlarged::_desiredHeightAndWidth>(),
        Field<&AchievementInfoViewEnlarged::_animDurationIn>(),
        Field<&AchievementInfoViewEnlarged::_animDurationOut>(),
        Field<&AchievementInfoViewEnlarged::_backgroundTargetColor>(),
        Handler<&AchievementInfoViewEnlarged::OnClick_Shrink>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementInfoViewEnlarged>("AchievementInfoViewEnlarged");

}
