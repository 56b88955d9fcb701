#pragma once

#include <vector>

#include "Core/Record.h"
#include "Lark/Controls/Tabs/UIPagingSliderComponent.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Button;
class CanvasGroup;
class Image;
class SnapPager;

}

namespace Lark::Home {

// Leads to the page beside the open one.
class PlayGolfPageButton : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(float transitionDuration); // Seconds.
    void Hide(float transitionDuration); // Takes no taps from now on.

private:
    Handle<Stage::CanvasGroup> _canvasGroup;
    Stage::TweenSlot _fade;
};

// What can be played, a page each: a single round, a tournament, or Reds against Blues.
class PlayGolfMenuView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    enum class PageChangeState { Default = 0, Dragging = 1, AfterDrag = 2, DoubleDrag = 3, ClickAnimation = 4 };

    void OnClick_Close();
    void OnClick_ChangePage(bool isPrevious);
    void OnClick_CreateSingleRoundGame();
    void OnClick_CreateUserTournament();
    void OnClick_CreateRvBEvent();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

private:
    void OnDragBegan() { SetPageChangeState(PageChangeState::Dragging); }
    void OnSnapBegan();
    void OnPointerIsDown();
    void OnPointerIsUp();
    void SetActivePage(int page);
    void OnPageChanged(int newPage, int oldPage);

    void SetPageChangeState(PageChangeState state);
    void ResetButtons();
    void ShowButtons();
    void HideButtons();
    void FadeMovingArrowsTo(float alpha);
    void HideMovingArrows();
    void ShowBackground(Stage::Image& image, int page) const;

    Handle<Stage::SnapPager> _scrollSnap;
    Handle<Controls::ScrollSnapIndicators> _dots;
    Handle<Stage::Image> _currentBackgroundImage;
    Handle<Stage::Image> _newBackgroundImage; // Over the current one while the page changes.
    std::string _defaultBackground; // Names of pictures.
    std::vector<std::string> _pageBackgrounds;
    Handle<PlayGolfPageButton> _prevButton;
    Handle<PlayGolfPageButton> _nextButton;
    float _transitionAnimationLength = 0.25f;
    std::vector<Handle<Stage::CanvasGroup>> _movingArrows; // Show the way while a button turns the page.

    int _activePage = 0;
    bool _isPressed = false;
    PageChangeState _pageChangeState = PageChangeState::Default;
    Stage::TweenSlot _backgroundFade;
    std::vector<Stage::TweenSlot> _arrowFades;
};

}
