#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class CanvasGroup;
class ScrollView;
}

namespace Lark::Results {

// Scrolls the summary of a round, and leads the golfer through it: a button scrolls down, and gives way to the one that
// goes on.
class RoundSummaryScrolling final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Reset(bool mayContinue); // Back to the top.

private:
    void ShowContinueButton(bool isShown);
    void WarpButtons();
    void OnScroll();
    void OnClick_ScrollDown();

    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::CanvasGroup> _topBar;
    Handle<Stage::Node> _scrollDownButton;
    Handle<Stage::CanvasGroup> _continueButton;
    Handle<Stage::CanvasGroup> _bottomBarShadow;
    float _bottomBarOffset = 0.1f; // The scroll position below which the golfer may continue.
    float _contentBGOffset =
        300; // Scrolled this far, the picture has gone and the top bar covers what passes below it.
    float _fadeInDuration = 0.24f;
    float _continueButtonOpenedHeight = 144;
    float _continueButtonClosedHeight = 80;
    float _buttonAnimationDuration = 0.4f;
    float _buttonAnimationDelay = 0.2f;
    Stage::TweenSlot _scrollingDown;
    Stage::TweenSlot _warp;
};

}
