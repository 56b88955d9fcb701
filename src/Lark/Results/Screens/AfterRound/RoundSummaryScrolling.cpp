/*
 * Moves the golfer from the button that scrolls down to the one that continues, and fades the top
 * bar and the bottom shadow as the page moves. Reset puts the page at the top and picks the first
 * button. After that OnScroll, or the end of the animation that OnClick_ScrollDown starts, calls
 * WarpButtons to make the switch. The slots _scrollingDown and _warp hold the running animations,
 * so that a reset can kill them.
 */
#include "Lark/Results/Screens/AfterRound/RoundSummaryScrolling.h"

#include <algorithm>

#include "Lark/Analytics/Analytics.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Results {

using namespace Stage;

void RoundSummaryScrolling::Reset(bool mayContinue)
{
    _scrollingDown.Kill();
    // The scroll down switches dragging off until it ends, so a reset in the middle of it has to
    // switch it on again.
    _scrollRect->IsVertical = true;
    _scrollRect->SetVerticalPosition(1);
    _topBar->SetAlpha(0);
    ShowContinueButton(mayContinue);
}

void RoundSummaryScrolling::ShowContinueButton(bool isShown)
{
    // An unfinished warp would go on changing the alpha and the height that are set below.
    _warp.Kill();
    _continueButton->SetAlpha(1);
    _continueButton->GetNode()->SetHeight(_continueButtonOpenedHeight);
    _continueButton->GetNode()->SetActive(isShown);
    _scrollDownButton->SetActive(!isShown);
}

// The button to continue takes the place of the one that scrolls down: it fades in flat, and then bounces open.
void RoundSummaryScrolling::WarpButtons()
{
    auto const button = _continueButton->GetNode();
    // ShowContinueButton(true) hides this button, so repeated OnScroll calls near the bottom start
    // the warp just once.
    if (!_scrollDownButton->IsActiveInHierarchy())
        return;
    ShowContinueButton(true);
    _continueButton->SetAlpha(0);
    button->SetHeight(_continueButtonClosedHeight);
    auto const grow = Tweens::Value(_continueButtonClosedHeight, _continueButtonOpenedHeight, _buttonAnimationDuration,
        [button](float height) { button->SetHeight(height); });
    _warp = Tweens::NewSequence()
                ->Append(Tweens::Fade(_continueButton.Get(), 1, _fadeInDuration))
                ->AppendInterval(_buttonAnimationDelay)
                ->Append(grow->SetEase(Ease::OutBounce))
                ->SetOwner(this);
}

void RoundSummaryScrolling::OnScroll()
{
    constexpr float FadeDistance = 100;
    float const scrolled = _scrollRect->Content->AnchoredPosition().Y;
    // With the default offset of 300, the bar is clear up to 200, half opaque at 250 and solid
    // from 300 on.
    _topBar->SetAlpha(std::clamp(1 + (scrolled - _contentBGOffset) / FadeDistance, 0.f, 1.f));
    float const position = _scrollRect->VerticalPosition();
    _bottomBarShadow->SetAlpha(std::clamp(position / _bottomBarOffset, 0.f, 1.f));
    if (position < _bottomBarOffset)
        WarpButtons();
}

void RoundSummaryScrolling::OnClick_ScrollDown()
{
    Analytics::Log("RoundSummaryScrollDown", {{"action", "ScrollDown Button Clicked"}});
    float const position = _scrollRect->VerticalPosition();
    _scrollRect->StopMovement();
    _scrollRect->IsVertical = false; // A finger would fight the animation.
    // The position also serves as the duration, which keeps the average speed the same: from the
    // top, at 1, the scroll takes a second, and from 0.5 half a second.
    _scrollingDown =
        Tweens::Value(position, 0.f, position, [this](float value) { _scrollRect->SetVerticalPosition(value); })
            ->SetEase(Ease::InOutCubic)
            ->SetOwner(this)
            ->OnComplete([this] {
                _scrollRect->IsVertical = true;
                WarpButtons();
            });
}

MemberTable const& RoundSummaryScrolling::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryScrolling>({
        Field<&RoundSummaryScrolling::_scrollRect>(),
        Field<&RoundSummaryScrolling::_topBar>(),
        Field<&RoundSummaryScrolling::_scrollDownButton>(),
        Field<&RoundSummaryScrolling::_continueButton>(),
        Field<&RoundSummaryScrolling::_bottomBarShadow>(),
        Field<&RoundSummaryScrolling::_bottomBarOffset>(),
        Handler<&RoundSummaryScrolling::OnScroll>(),
        Handler<&RoundSummaryScrolling::OnClick_ScrollDown>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundSummaryScrolling>("RoundSummaryScrolling");

}
