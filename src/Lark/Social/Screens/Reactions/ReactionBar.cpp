/*
 * Lets the user pick one of several reactions by pressing, dragging and lifting. While the bar is
 * active, OnUpdate asks FollowPointer each frame which element is under the pointer, then grows
 * that one and shrinks the others. Lifting over an element leads to Pick, which reports its key
 * through the callback from Init and sends a label flying. Reset then closes the bar and clears
 * the press state that FollowPointer keeps between frames.
 */
#include "Lark/Social/Screens/Reactions/ReactionBar.h"

#include <algorithm>

#include "Device/Haptics.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Social/Model/Reactions.h"
#include "Lark/Social/Screens/Reactions/ReactionElement.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;

// Stops the tween still running before another takes its slot, so two never pull at the same
// property. An Open during the closing animation thereby also stops the scaling whose completion
// would hide the node.
static void Replace(TweenPtr& running, TweenPtr next)
{
    if (running)
        running->Kill();
    running = std::move(next);
}

void ReactionBar::Init(std::function<void(std::string const& type)> onReactionToggled)
{
    _onReactionToggled = std::move(onReactionToggled);
    Reset();
}

void ReactionBar::Open()
{
    IsActive = true;
    GetNode()->SetActive(true);
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Medium);
    Replace(_fading, Tweens::Fade(_canvasGroup.Get(), 1, _barActivationTime)->SetEase(_barActivationEase));
    Replace(_scaling, Tweens::Scale(_barObject.Get(), 1, _barActivationTime)->SetEase(_barActivationEase));
    _animatedReaction->GetNode()->SetActive(false);
    Analytics::Log("ReactionBarOpen");
}

// IsActive drops at once, so OnUpdate stops following the pointer although the node stays visible
// until the scaling completes. The elements are reset directly because no further UpdateProgress
// will shrink them.
void ReactionBar::Close()
{
    IsActive = false;
    for (auto const& element : _reactionElements)
        element->Reset();
    if (!GetNode()->IsSelfActive())
        return;
    Replace(_fading, Tweens::Fade(_canvasGroup.Get(), 0, _barActivationTime)->SetEase(_barActivationEase));
    // The shrinking lasts as long as the flight in Pick, not as long as the fade (0.25 against
    // 0.14 by default), so the node is not switched off while the emoji is still in the air.
    Replace(_scaling,
        Tweens::Scale(_barObject.Get(), _barStartScale, _flyingAnimationDuration)
            ->SetEase(_barActivationEase)
            ->OnComplete([this] {
                _animatedReaction->GetNode()->SetActive(false);
                GetNode()->SetActive(false);
            }));
}

void ReactionBar::Reset()
{
    Close();
    _pressedOutsideBar = _canReceiveDragInput = false;
    _lastIndex = -1;
    _pressTimer = 0;
}

void ReactionBar::OnUpdate()
{
    if (!IsActive)
        return;
    auto const growing = FollowPointer();
    for (int index = 0; index < int(_reactionElements.size()); ++index)
        _reactionElements[std::size_t(index)]->UpdateProgress(/*grow=*/index == growing);
}

int ReactionBar::FollowPointer()
{
    auto const& input = GetScene().GetInput();
    bool const isReleased = input.WasReleased();
    if (!input.WasPressed() && !input.IsHeld() && !isReleased)
        return -1;
    // Nothing is followed until the pointer has left the opening button or has been lifted once.
    // That first lift only arms the bar, so the press that opened it picks nothing and the next
    // press can.
    if (!_canReceiveDragInput) {
        _canReceiveDragInput = isReleased || !_initialBlocker || !_initialBlocker->ContainsWorldPoint(input.Position());
        if (isReleased || !_canReceiveDragInput)
            return -1;
    }

    auto index = IndexAt(input.Position());
    if (input.WasPressed() && index < 0) {
        Reset();
        return -1;
    }
    if (input.WasPressed() && !_barObject->ContainsWorldPoint(input.Position()))
        _pressedOutsideBar = true;
    // Frame time adds up here, and until it exceeds the limit no element grows and a lift picks
    // nothing. With a limit of 0.1 and frames of 0.03, four frames are ignored and the fifth
    // counts.
    if (_pressedOutsideBar && _pressTimer <= _pressCancelTime) { // A quick tap beside the bar means "never mind".
        _pressTimer += GetScene().RealDelta();
        index = -1;
    }
    // Ticks only when the element changes. An index of -1 leaves _lastIndex alone, so sliding off
    // an emoji and back onto it gives no second tick.
    if (index >= 0 && std::exchange(_lastIndex, index) != index)
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    if (!isReleased)
        return index;
    if (index >= 0)
        Pick(*_reactionElements[std::size_t(index)]);
    Reset();
    return -1;
}

// Divides the width right of the padding into equal cells. With a width of 620, a padding of 20
// and six elements a cell is 100 wide, so x = 250 gives 230 / 100, index 2. Points left of the
// first cell count as index 0; x = 620 gives 6, which is past the end and becomes -1.
int ReactionBar::IndexAt(Vec2 screenPoint) const
{
    auto const area = _dragRectTransform->LocalRect();
    auto const point = _dragRectTransform->ToLocal(screenPoint) - Vec2{area.X, area.Y};
    auto const count = int(_reactionElements.size());
    if (count == 0 || point.Y < 0 || point.Y > area.Height)
        return -1;
    auto const cell = (area.Width - _leftSidePadding) / float(count);
    auto const index = int(std::max(0.0f, point.X - _leftSidePadding) / cell);
    return index < count ? index : -1;
}

void ReactionBar::Pick(ReactionElement& element)
{
    // Calls a copy, because Init assigns over _onReactionToggled and would destroy the function
    // while it runs.
    if (auto const report = _onReactionToggled) // It may call Init.
        report(element.ReactionKey());
    if (!_animatedTargetTransform)
        return;
    auto const flying = _animatedReaction->GetNode();
    // Moving the label to the target first converts that world position into the anchored
    // coordinates that Jump is given. Only then is it put at its start.
    flying->SetWorldPosition(_animatedTargetTransform->WorldPosition());
    auto const target = flying->AnchoredPosition();
    flying->SetWorldPosition(element.GetNode()->WorldPosition());
    flying->SetActive(true);
    _animatedReaction->SetText(ReactionTypes::EmojiOf(element.ReactionKey()));
    _animatedReaction->SetAlpha(1);
    Tweens::Jump(flying, target, _flyingAnimationJumpPower, _jumpCount, _flyingAnimationDuration)
        ->SetEase(_barActivationEase);
    Tweens::Fade(_animatedReaction.Get(), 0, _flyingAnimationDuration);
}

MemberTable const& ReactionBar::Members()
{
    // The two optional handles are tested before use: without _initialBlocker a press is followed
    // at once, and without _animatedTargetTransform a pick is reported but nothing flies.
    static auto const table = MemberTable::Of<ReactionBar>({
        Field<&ReactionBar::_canvasGroup>(),
        Field<&ReactionBar::_dragRectTransform>(),
        Field<&ReactionBar::_initialBlocker>().Optional(),
        Field<&ReactionBar::_barObject>(),
        Field<&ReactionBar::_animatedReaction>(),
        Field<&ReactionBar::_animatedTargetTransform>().Optional(),
        Field<&ReactionBar::_reactionElements>(),
        Field<&ReactionBar::_flyingAnimationDuration>(),
        Field<&ReactionBar::_flyingAnimationJumpPower>(),
        Field<&ReactionBar::_jumpCount>(),
        Field<&ReactionBar::_leftSidePadding>(),
        Field<&ReactionBar::_barStartScale>(),
        Field<&ReactionBar::_barActivationTime>(),
        Field<&ReactionBar::_barActivationEase>(),
        Field<&ReactionBar::_pressCancelTime>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ReactionBar>("ReactionBar");

}
