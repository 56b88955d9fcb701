/*
 * Runs a paged menu whose background and side buttons follow the pager. Pager events and clicks
 * move a small state machine: a drag hides the buttons, the snap after it brings them back, and a
 * click puts moving arrows in their place until the page has turned. Page changes go through
 * OnPageChanged, which cross-fades the background and calls ResetButtons; that waits for one
 * transition and then looks at the state again before it shows anything. Gesture handlers live
 * from enable to disable, page handlers from open to close.
 */
#include "Lark/Home/Screens/PlayGolfMenuView.h"

#include <utility>

#include "Lark/Achievements/Screens/Challenges/Promotion/ChallengePromotionOverlay.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/RedVsBlue/Screens/Creation/RvBFeatureOverlay.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Creation/MultiroundFeatureOverlay.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Home {

using namespace Stage;
using Shell::Router;

// ---- PlayGolfPageButton

void PlayGolfPageButton::Show(float transitionDuration)
{
    GetNode()->SetActive(true);
    _canvasGroup->IsInteractable = true;
    // A fade-out that is still running would end by switching the node off, so it has to stop
    // before the button appears.
    _fade.Kill();
    if (transitionDuration == 0)
        _canvasGroup->SetAlpha(1);
    else
        _fade = Tweens::Fade(_canvasGroup.Get(), 1, transitionDuration)->SetEase(Ease::OutCubic);
}

void PlayGolfPageButton::Hide(float transitionDuration)
{
    _canvasGroup->IsInteractable = false;
    // The fade-out takes half the given time. The node stays active until it ends, which is why
    // taps are blocked separately and at once.
    _fade = Tweens::Fade(_canvasGroup.Get(), 0, transitionDuration / 2)->SetEase(Ease::OutCubic)->OnComplete([this] {
        GetNode()->SetActive(false);
    });
}

MemberTable const& PlayGolfPageButton::Members()
{
    static auto const table = MemberTable::Of<PlayGolfPageButton>({
        Field<&PlayGolfPageButton::_canvasGroup>(),
    });
    return table;
}

// ---- PlayGolfMenuView

void PlayGolfMenuView::OnEnable()
{
    _scrollSnap->OnDragBegan.Add(this, &PlayGolfMenuView::OnDragBegan);
    _scrollSnap->OnSnapBegan.Add(this, &PlayGolfMenuView::OnSnapBegan);
    _scrollSnap->OnPointerIsDown.Add(this, &PlayGolfMenuView::OnPointerIsDown);
    _scrollSnap->OnPointerIsUp.Add(this, &PlayGolfMenuView::OnPointerIsUp);
}

void PlayGolfMenuView::OnDisable()
{
    // The pager may already be gone when the view is disabled, and then there is nothing to detach
    // from.
    if (!_scrollSnap)
        return;
    _scrollSnap->OnDragBegan.Remove(this, &PlayGolfMenuView::OnDragBegan);
    _scrollSnap->OnSnapBegan.Remove(this, &PlayGolfMenuView::OnSnapBegan);
    _scrollSnap->OnPointerIsDown.Remove(this, &PlayGolfMenuView::OnPointerIsDown);
    _scrollSnap->OnPointerIsUp.Remove(this, &PlayGolfMenuView::OnPointerIsUp);
}

void PlayGolfMenuView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    // Detaches the page handlers first, so opening the view again without a close in between
    // doesn't attach them twice.
    OnClose(/*isRoutingBack=*/false);
    _scrollSnap->OnPageCentering.Add(this, &PlayGolfMenuView::OnPageChanged);
    _scrollSnap->OnPageCentered.Add(this, &PlayGolfMenuView::OnPageChanged);

    // An unknown page name leads to page 0. Without the parameter the view keeps the page it
    // showed last.
    if (auto const found = context.RouteParams.find("page"); found != context.RouteParams.end())
        SetActivePage(found->second == "usertournament" ? 1 : found->second == "rvb" ? 2 : 0);
    _pageChangeState = PageChangeState::Default;
    _isPressed = false;
    _prevButton->Show(0);
    _nextButton->Show(0);
    // The end of a running fade would write to both background images, so it stops before they are
    // set up here.
    _backgroundFade.Kill();
    ShowBackground(*_currentBackgroundImage, _activePage);
    _newBackgroundImage->SetAlpha(0);
    HideMovingArrows();
    _scrollSnap->StartPage = _activePage;
    // _activePage already holds this page, so a page event caused by the jump returns early in
    // OnPageChanged and starts no fade.
    _scrollSnap->JumpTo(_activePage);
    _dots->RefreshPages(_scrollSnap.Get());
}

void PlayGolfMenuView::OnClose(bool /*isRoutingBack*/)
{
    _scrollSnap->OnPageCentering.Remove(this, &PlayGolfMenuView::OnPageChanged);
    _scrollSnap->OnPageCentered.Remove(this, &PlayGolfMenuView::OnPageChanged);
}

void PlayGolfMenuView::OnClick_Close() { Router::PreviousOrDefault(); }

void PlayGolfMenuView::ShowBackground(Image& image, int page) const
{
    // The cast turns a negative page into a huge index, so it gets the default picture just like a
    // page past the end of the list.
    image.SetPicture(size_t(page) < _pageBackgrounds.size() ? _pageBackgrounds[size_t(page)] : _defaultBackground);
}

void PlayGolfMenuView::SetActivePage(int page)
{
    // The exchange stores the new page and compares the old one in a single step; staying on the
    // same page logs nothing.
    if (std::exchange(_activePage, page) == page)
        return;
    Analytics::Log("PlayGolfMenu_Navigation",
        {{"target",
            page == 1       ? "userTournament"
                : page == 2 ? "rvb"
                            : "normal"}});
}

void PlayGolfMenuView::OnPageChanged(int newPage, int /*oldPage*/)
{
    // The handler listens to both centering and centered, so the second event for the same page
    // ends here.
    if (newPage == _activePage)
        return;
    SetActivePage(newPage);
    ShowBackground(*_newBackgroundImage, newPage);
    _newBackgroundImage->SetAlpha(0);
    // The new picture fades in over the old one. At the end the lower image takes it over and the
    // upper one turns transparent, which leaves the visible picture unchanged and the upper image
    // ready for the next page.
    _backgroundFade = Tweens::Fade(_newBackgroundImage.Get(), 1, _transitionAnimationLength)
                          ->SetEase(Ease::OutCubic)
                          ->OnComplete([this] {
                              ShowBackground(*_currentBackgroundImage, _activePage);
                              _newBackgroundImage->SetAlpha(0);
                          });
    ResetButtons();
}

// ---- The buttons make room while somebody swipes

void PlayGolfMenuView::OnSnapBegan()
{
    // A snap with the finger still down doesn't end the drag. Snaps that a click causes are
    // ignored too, since the state is then ClickAnimation.
    if (_pageChangeState == PageChangeState::Dragging && !_isPressed)
        SetPageChangeState(PageChangeState::AfterDrag);
}

void PlayGolfMenuView::OnPointerIsDown()
{
    _isPressed = true;
    // A touch while the pager settles counts as a new swipe before it has moved, so the buttons
    // don't come back under the finger.
    if (_pageChangeState == PageChangeState::AfterDrag)
        SetPageChangeState(PageChangeState::DoubleDrag);
}

void PlayGolfMenuView::OnPointerIsUp()
{
    _isPressed = false;
    if (_pageChangeState == PageChangeState::DoubleDrag)
        SetPageChangeState(PageChangeState::AfterDrag);
}

void PlayGolfMenuView::SetPageChangeState(PageChangeState state)
{
    // Stores the state first, because ResetButtons reads it. Setting the same state again has no
    // effect.
    auto const previous = std::exchange(_pageChangeState, state);
    if (previous == state)
        return;
    if (state == PageChangeState::AfterDrag) {
        // Going from DoubleDrag to Dragging does nothing, because the buttons were hidden on
        // entering DoubleDrag.
        ResetButtons();
    } else if (state == PageChangeState::DoubleDrag
        || (state == PageChangeState::Dragging && previous != PageChangeState::DoubleDrag)) {
        HideButtons();
        FadeMovingArrowsTo(0);
    }
}

// The first and the last page are neighbours.
void PlayGolfMenuView::OnClick_ChangePage(bool isPrevious)
{
    auto const count = _scrollSnap->PageCount();
    if (count == 0)
        return;
    // Has to be set before the pager moves: the page change leads to ResetButtons, which shows the
    // arrows only in this state.
    _pageChangeState = PageChangeState::ClickAnimation;
    // Adding count - 1 instead of subtracting 1 keeps the sum from going negative. With 3 pages,
    // back from page 0 gives (0 + 2) % 3 = 2, and on from page 2 gives 3 % 3 = 0.
    _scrollSnap->GoTo((_scrollSnap->TargetPage() + (isPrevious ? count - 1 : 1)) % count);
}

void PlayGolfMenuView::ResetButtons()
{
    if (_pageChangeState == PageChangeState::ClickAnimation) {
        FadeMovingArrowsTo(1);
        HideButtons();
    }
    // The state is read when the time is up, not when the wait begins, so a swipe that starts
    // meanwhile keeps the buttons hidden.
    ComponentExtensions::RunActionAfter(this, TimeSpan::FromSeconds(_transitionAnimationLength), [this] {
        if (_pageChangeState == PageChangeState::Dragging || _pageChangeState == PageChangeState::DoubleDrag)
            return; // Somebody swipes again.
        HideMovingArrows();
        // After a click the buttons replace the arrows in the same step. After a swipe they start
        // to fade in one frame later.
        if (_pageChangeState == PageChangeState::ClickAnimation)
            ShowButtons();
        else
            ComponentExtensions::RunActionAfterFrames(this, 1, [this] { ShowButtons(); });
    });
}

void PlayGolfMenuView::ShowButtons()
{
    // The duration depends on the state, so it is worked out before the state goes back to Default
    // below.
    auto const duration = _pageChangeState == PageChangeState::ClickAnimation ? 0 : _transitionAnimationLength;
    _nextButton->Show(duration);
    _prevButton->Show(duration);
    _pageChangeState = PageChangeState::Default;
}

void PlayGolfMenuView::HideButtons()
{
    _prevButton->Hide(_transitionAnimationLength);
    _nextButton->Hide(_transitionAnimationLength);
}

void PlayGolfMenuView::FadeMovingArrowsTo(float alpha)
{
    // One slot for each arrow, so that their fades run side by side.
    _arrowFades.resize(_movingArrows.size());
    for (size_t i = 0; i < _movingArrows.size(); ++i) {
        auto const arrow = _movingArrows[i].Get();
        // An arrow that was hidden is inactive and has to be switched on before it can fade in.
        if (alpha > 0)
            arrow->GetNode()->SetActive(true);
        _arrowFades[i] =
            Tweens::Fade(arrow, alpha, _transitionAnimationLength)->SetEase(Ease::InOutSine)->OnComplete([arrow] {
                // Decides by the alpha reached: after a fade to 0 the arrow is switched off, after
                // a fade to 1 it stays on.
                arrow->GetNode()->SetActive(arrow->Alpha() > 0);
            });
    }
}

void PlayGolfMenuView::HideMovingArrows()
{
    // Replaces the slots of earlier fades before the alpha is set directly.
    _arrowFades.clear();
    _arrowFades.resize(_movingArrows.size());
    for (auto const& arrow : _movingArrows) {
        arrow->SetAlpha(0);
        arrow->GetNode()->SetActive(false);
    }
}

// ---- On from here

void PlayGolfMenuView::OnClick_CreateSingleRoundGame()
{
    Analytics::Log("PlayGolfMenu_CreateSingleRound");
    constexpr char Wizard[] = "/coursesetup/wizard";
    // With promotions the overlay opens first and receives the wizard's route; without them the
    // wizard opens directly.
    if (auto promos = Services::Need<Achievements::ChallengesAPI>().GetPromos(); !promos.empty())
        Achievements::ChallengePromotionOverlay::Open(std::move(promos), Wizard);
    else
        Router::Next(Wizard);
}

void PlayGolfMenuView::OnClick_CreateUserTournament()
{
    Analytics::Log("PlayGolfMenu_CreateTournamentButton");
    Tournaments::MultiroundFeatureOverlay::Open();
}

void PlayGolfMenuView::OnClick_CreateRvBEvent()
{
    Analytics::Log("PlayGolfMenu_CreateRvBEventButton");
    RedVsBlue::RvBFeatureOverlay::Open();
}

MemberTable const& PlayGolfMenuView::Members()
{
    static auto const table = MemberTable::Of<PlayGolfMenuView, ViewBase>({
        Field<&PlayGolfMenuView::_scrollSnap>(),
        Field<&PlayGolfMenuView::_dots>(),
        Field<&PlayGolfMenuView::_currentBackgroundImage>(),
        Field<&PlayGolfMenuView::_newBackgroundImage>(),
        Field<&PlayGolfMenuView::_defaultBackground>(),
        Field<&PlayGolfMenuView::_pageBackgrounds>(),
        Field<&PlayGolfMenuView::_prevButton>(),
        Field<&PlayGolfMenuView::_nextButton>(),
        Field<&PlayGolfMenuView::_transitionAnimationLength>(),
        Field<&PlayGolfMenuView::_movingArrows>(),
        Handler<&PlayGolfMenuView::OnClick_Close>(),
        Handler<&PlayGolfMenuView::OnClick_ChangePage>(),
        Handler<&PlayGolfMenuView::OnClick_CreateSingleRoundGame>(),
        Handler<&PlayGolfMenuView::OnClick_CreateUserTournament>(),
        Handler<&PlayGolfMenuView::OnClick_CreateRvBEvent>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<PlayGolfPageButton>("PlayGolfPageButton"),
    ComponentType::Add<PlayGolfMenuView>("PlayGolfMenuView"),
};

}
