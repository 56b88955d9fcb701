/*
 * Runs a player's row, which can grow into its list, shrink out of it and float while it is
 * selected. Opening and closing share one tween slot and move SetOpenness between 0 and 1,
 * refitting the list at each step. ResetElement brings the row back to rest from any of these
 * states; Setup and OnDisable both call it, because rows are reused.
 */
#include "Lark/RedVsBlue/Screens/Teams/RvBPlayerElement.h"

#include <cmath>

#include "Device/Haptics.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Tournaments/Screens/Pool/PlayerLine.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using namespace Stage;

namespace {

constexpr float ClosedHeight = 12;
constexpr float OpenHeight = 234;

}

void RvBPlayerElement::Setup(
    Game::PlayerPtr player, Color color, Controls::ListScrollRect* scrollRect, OnSelect onSelect)
{
    // Comes before the new player is stored, so a pending close callback still finds the old one
    // in Player().
    ResetElement();
    _player = std::move(player);
    _scrollRect = Handle(scrollRect);
    _onSelect = std::move(onSelect);
    // OnClick_OpenPlayerCard calls _onSelect unchecked, so the button must be off when there is
    // none.
    _playerButton->SetEnabled(_onSelect != nullptr);
    _teamBorder->SetBorderColor(color);
    _line->Setup(Tournaments::PlayerFacts::Of(_player));
}

void RvBPlayerElement::ResetElement()
{
    _tween.Kill();
    SetFloating(false);
    SetOpenness(1);
    // The exchange empties _onClosed before the call, so the callback runs once even if it resets
    // this row again.
    if (auto const onClosed = std::exchange(_onClosed, {}))
        onClosed();
}

void RvBPlayerElement::OpenElement()
{
    SetOpenness(0);
    _tween = Animate(0, 1);
}

void RvBPlayerElement::CloseElement(std::function<void()> onComplete)
{
    _onClosed = std::move(onComplete);
    _tween = Animate(1, 0)->OnComplete([this] {
        if (auto const onClosed = std::exchange(_onClosed, {}))
            onClosed();
    });
}

TweenPtr RvBPlayerElement::Animate(float from, float to)
{
    auto const step = [this](float share) {
        SetOpenness(share);
        _scrollRect->Refit(/*forceRebuild=*/true);
    };
    return Tweens::Value(from, to, _animationDuration, step)->SetEase(Ease::OutCubic)->SetOwner(this);
}

void RvBPlayerElement::SetOpenness(float share)
{
    _teamBorder->GetNode()->SetLocalScale(share);
    // Half open, a share of 0.5 gives 12 + 0.5 * 222 = 123.
    GetNode()->SetHeight(std::lerp(ClosedHeight, OpenHeight, share));
}

void RvBPlayerElement::SetFloating(bool isFloating)
{
    _canvas->SetOverrideSorting(isFloating);
    _teamBorder->CatchesPointer = !isFloating;
}

void RvBPlayerElement::OnClick_OpenPlayerCard()
{
    // Floats before the callback runs: if that one resets the row, the reset must have the last
    // word.
    SetFloating(true);
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    auto const onSelect = _onSelect; // It may fill this row anew.
    onSelect(*this);
}

MemberTable const& RvBPlayerElement::Members()
{
    static auto const table = MemberTable::Of<RvBPlayerElement>({
        Field<&RvBPlayerElement::_line>(),
        Field<&RvBPlayerElement::_teamBorder>(),
        Field<&RvBPlayerElement::_canvas>(),
        Field<&RvBPlayerElement::_playerButton>(),
        Field<&RvBPlayerElement::_animationDuration>(),
        Handler<&RvBPlayerElement::OnClick_OpenPlayerCard>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBPlayerElement>("RvBPlayerElement");

}
