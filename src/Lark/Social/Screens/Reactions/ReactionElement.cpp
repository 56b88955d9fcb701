/*
 * Shows the emoji of one reaction key and moves it between a resting and a grown look.
 * _currentTime holds the whole animation state: UpdateProgress moves it a frame forwards or back,
 * Reset zeroes it, and Draw derives scale, height and transparency from it.
 */
#include "Lark/Social/Screens/Reactions/ReactionElement.h"

#include <algorithm>

#include "Lark/Social/Model/Reactions.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

void ReactionElement::OnCreate() { _reactionIcon->SetText(ReactionTypes::EmojiOf(_reactionkey)); }

void ReactionElement::UpdateProgress(bool grow)
{
    auto const step = GetScene().RealDelta();
    // A change of direction midway continues from the present look. At either end the clamp
    // returns the same time, so the drawing is skipped.
    auto const time = std::clamp(_currentTime + (grow ? step : -step), 0.0f, _animationDuration);
    if (time == _currentTime)
        return;
    _currentTime = time;
    Draw();
}

void ReactionElement::Reset()
{
    _currentTime = 0;
    Draw();
}

void ReactionElement::Draw()
{
    // The duration must be above zero. With the defaults, halfway (0.12 of 0.24) gives an icon
    // scale of 1.125 raised by 25, and a background at scale 0.625 and alpha 0.5.
    auto const progress = _currentTime / _animationDuration;
    _reactionIcon->GetNode()->SetLocalScale(1 + progress * (_animationIconEndScale - 1));
    _reactionIcon->GetNode()->SetAnchoredY(progress * _animationIconLocalMoveY);
    _bg->GetNode()->SetLocalScale(1 + progress * (_animationBgEndScale - 1));
    _bg->SetAlpha(1 - progress);
}

MemberTable const& ReactionElement::Members()
{
    static auto const table = MemberTable::Of<ReactionElement>({
        Field<&ReactionElement::_reactionkey>(),
        Field<&ReactionElement::_reactionIcon>(),
        Field<&ReactionElement::_bg>(),
        Field<&ReactionElement::_animationDuration>(),
        Field<&ReactionElement::_animationIconEndScale>(),
        Field<&ReactionElement::_animationIconLocalMoveY>(),
        Field<&ReactionElement::_animationBgEndScale>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ReactionElement>("ReactionElement");

}
