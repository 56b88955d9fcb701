/*
 * Places a keyboard by a single share, from 0 for hidden to 1 for fully visible. SlideTo animates
 * the share and JumpTo sets it at once, and both go through Place, which raises OnMoved after the
 * node has moved.
 */
#include "Lark/Play/Screens/Keyboard/KeyboardSlide.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Stage;

constexpr float SlideSeconds = 0.24f;

void KeyboardSlide::SlideTo(bool isShown)
{
    // A repeated request leaves the running slide alone instead of restarting it.
    if (isShown == _isShown)
        return;
    _isShown = isShown;
    // Applies the new _isShown before the first step of the tween, so the node is active on its
    // way in and stops blocking pointers as soon as it leaves.
    Place(_share);
    _slide = Tweens::Value(_share, isShown ? 1 : 0, SlideSeconds, [this](float share) { Place(share); })
                 ->SetEase(Ease::OutCubic)
                 ->SetOwner(this);
}

void KeyboardSlide::JumpTo(bool isShown)
{
    _isShown = isShown;
    _slide.Kill();
    Place(isShown ? 1 : 0);
}

void KeyboardSlide::Place(float share)
{
    _share = share;
    _keys->BlocksPointers = _isShown;
    GetNode()->SetActive(_isShown || share > 0);
    // With a height of 300 and a share of 0.25, 75 are visible and the node sits at -225.
    GetNode()->SetAnchoredY(VisibleHeight() - GetNode()->Height());
    OnMoved();
}

MemberTable const& KeyboardSlide::Members()
{
    static auto const table = MemberTable::Of<KeyboardSlide>({
        Field<&KeyboardSlide::_keys>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<KeyboardSlide>("KeyboardSlide");

}
