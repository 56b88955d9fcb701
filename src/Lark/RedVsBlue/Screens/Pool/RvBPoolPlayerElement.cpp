/*
 * Takes one row of the pool through a move: a tap starts a slide followed by a collapse and
 * reports the beginning at once. The end is reported once per move, by whichever comes first: the
 * animation completing, the row being disabled or the row being set up again. Rows can be reused,
 * so setup also restores the height and position that a move changes.
 */
#include "Lark/RedVsBlue/Screens/Pool/RvBPoolPlayerElement.h"

#include "Device/Haptics.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Tournaments/Screens/Pool/PlayerLine.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using namespace Stage;

namespace {

constexpr float NormalHeight = 232;
constexpr float SlideDistance = 1080;

}

void RvBPoolPlayerElement::Setup(Game::PlayerPtr player, Controls::ListScrollRect* scrollRect,
    OnMoveBegin onPlayerMoveBegin, OnMoveEnd onPlayerMoveEnd)
{
    // Has to come first: a move still running belongs to the previous player, and its end must be
    // reported with the old player and callback.
    EndMove();
    _player = std::move(player);
    _scrollRect = Handle(scrollRect);
    _onPlayerMoveBegin = std::move(onPlayerMoveBegin);
    _onPlayerMoveEnd = std::move(onPlayerMoveEnd);
    GetNode()->SetHeight(NormalHeight);
    _playerRect->SetAnchoredX(0);
    _line->Setup(Tournaments::PlayerFacts::Of(_player));
}

void RvBPoolPlayerElement::OnClick_MovePlayer(int team)
{
    // Further taps are ignored until EndMove clears the flag.
    if (std::exchange(_isMoving, true))
        return;
    // Shrinks the row from 232 to 1 and refits the list at every step, so that the rows around it
    // close up.
    auto const collapse = Tweens::Value(NormalHeight, 1.f, _animDuration, [this](float height) {
        GetNode()->SetHeight(height);
        _scrollRect->Refit(/*forceRebuild=*/true);
    });
    auto const slide = Tweens::AnchoredX(_playerRect.Get(), team == 0 ? -SlideDistance : SlideDistance, _animDuration);
    // The parts run one after the other, so a duration of 0.2 makes a move of 0.4.
    _tween = Tweens::NewSequence()
                 ->Append(slide->SetEase(Ease::OutCubic))
                 ->Append(collapse->SetEase(Ease::OutExpo))
                 ->SetOwner(this)
                 ->OnComplete([this] { EndMove(); });
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    auto const onMoveBegin = _onPlayerMoveBegin; // It may fill this row anew.
    // The player is passed as a copy for the same reason: a new Setup would change _player while
    // the callback still reads it.
    onMoveBegin(Game::PlayerPtr(_player), team);
}

// Also when the row is taken away first, so that the player still leaves the pool.
void RvBPoolPlayerElement::EndMove()
{
    // The flag is cleared before the callback runs, because the callback can rebuild the list and
    // so bring this row back here through OnDisable or Setup.
    if (!std::exchange(_isMoving, false))
        return;
    _tween.Kill();
    _onPlayerMoveEnd(_player);
}

MemberTable const& RvBPoolPlayerElement::Members()
{
    static auto const table = MemberTable::Of<RvBPoolPlayerElement>({
        Field<&RvBPoolPlayerElement::_line>(),
        Field<&RvBPoolPlayerElement::_playerRect>(),
        Field<&RvBPoolPlayerElement::_animDuration>(),
        Handler<&RvBPoolPlayerElement::OnClick_MovePlayer>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBPoolPlayerElement>("RvBPoolPlayerElement");

}
