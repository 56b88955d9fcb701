/*
 * Shows the header's buttons as a screen asks and slides the header in and out of view. Enabling
 * the widget places it at _showPos at once; after that Show and Hide go through MoveTo, where
 * _tweenState keeps repeated calls from restarting a slide under way. TopBarVisibilityController
 * drives it from the drag and scroll events of a page. The click handlers open routes through
 * Router, apart from the one for extra settings, which turns to the current view.
 */
#include "Lark/Controls/Tabs/TopBarWidget.h"

#include "Core/ViewInterfaces.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Lists/ScrollFades.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::Router;

// ---- TopBarWidget

void TopBarWidget::Setup(Buttons const& buttons)
{
    SceneNodeExtensions::SetActiveIfNeeded(_back, buttons.Back);
    SceneNodeExtensions::SetActiveIfNeeded(_social, buttons.Social);
    SceneNodeExtensions::SetActiveIfNeeded(_notifications, buttons.Notifications);
    SceneNodeExtensions::SetActiveIfNeeded(_conversations, buttons.Conversations);
    SceneNodeExtensions::SetActiveIfNeeded(_settings, buttons.Settings);
    SceneNodeExtensions::SetActiveIfNeeded(_extraSettings, buttons.ExtraSettings);
    // Refreshed if it is about to be shown, and before its node is activated. The cast gives null
    // for a missing badge or one that isn't an IRefreshable, which is then skipped.
    if (auto const badge = buttons.Community ? dynamic_cast<IRefreshable*>(_communityBadge.Get()) : nullptr)
        badge->Refresh();
    SceneNodeExtensions::SetActiveIfNeeded(_community, buttons.Community);
}

float TopBarWidget::StatusBarHeight()
{
    auto const canvas = Shell::AppCanvas::Instance();
    return canvas && canvas->GetStatusBar() ? canvas->GetStatusBar()->Height() : 0;
}

void TopBarWidget::OnEnable()
{
    // The event tells of later changes, so the first placing needs the direct call below. The
    // callback holds this, which is why OnDisable ends the subscription.
    _safeAreaChange = Shell::DisplayManager::OnSafeAreaChanged.Add([this](Stage::Rect) { ShowAtOnce(); });
    ShowAtOnce();
}

void TopBarWidget::ShowAtOnce()
{
    // Stopped first, or a slide still running would move the bar away from the position set below.
    // The state is reset by hand, so the next Show or Hide isn't taken for a repeat.
    _movement.Kill();
    _tweenState = TweenState::Idle;
    // Negative Y lies lower: a status bar of 44 puts the bar at -44. Depth() subtracts this, so a
    // bar 60 high covers 60 + 44 = 104.
    _showPos = {0, _obeySafeArea ? -StatusBarHeight() : 0};
    GetNode()->SetAnchoredPosition(_showPos);
}

void TopBarWidget::Show() { MoveTo(TweenState::Showing, _showPos, Ease::InSine); }

void TopBarWidget::Hide() { MoveTo(TweenState::Hiding, {0, GetNode()->Height() + StatusBarHeight()}, Ease::OutSine); }

void TopBarWidget::MoveTo(TweenState state, Vec2 position, Ease ease)
{
    // Scrolling can ask for the same movement many times in a row. An equal state means that slide
    // is still running, so it is left to finish; the opposite state starts a new one.
    if (std::exchange(_tweenState, state) == state)
        return;
    _movement = Tweens::AnchoredPosition(GetNode(), position, 0.25f)->SetEase(ease)->OnComplete([this] {
        _tweenState = TweenState::Idle;
    });
}

void TopBarWidget::ResetScrollFader()
{
    if (_scrollFader)
        _scrollFader->Reset();
}

void TopBarWidget::SetScrollFaderAlpha(bool fadeIn)
{
    if (_scrollFader)
        _scrollFader->SetFade(fadeIn);
}

// A literal needs its f: 0.5 or 1 converts to bool and float equally well, so the call would be
// ambiguous and not compile.
void TopBarWidget::SetScrollFaderAlpha(float value)
{
    if (_scrollFader)
        _scrollFader->SetFadersBasedOnPosition(value);
}

void TopBarWidget::OnClick_ShowSocial() { Router::Next("/friendsoncourse", /*ignoreIfAlreadyOpen=*/true); }

void TopBarWidget::OnClick_ShowNotifications() { Router::Next("/notifications", /*ignoreIfAlreadyOpen=*/true); }

void TopBarWidget::OnClick_ShowConversations() { Router::Next("/conversations"); }

void TopBarWidget::OnClick_ShowSearch()
{
    Analytics::Log("FindUsersButton", {{"source", "TopBarWidget"}});
    Router::Next("/findusers", /*ignoreIfAlreadyOpen=*/true);
}

void TopBarWidget::OnClick_ShowExtraSettings()
{
    // Does nothing if there is no current view or it doesn't implement IExtraSettings.
    if (auto const view = dynamic_cast<IExtraSettings*>(Shell::RouteViewController::CurrentView()))
        view->Open();
}

MemberTable const& TopBarWidget::Members()
{
    static auto const table = MemberTable::Of<TopBarWidget>({
        Field<&TopBarWidget::_back>(),
        Field<&TopBarWidget::_conversations>(),
        Field<&TopBarWidget::_community>(),
        Field<&TopBarWidget::_social>(),
        Field<&TopBarWidget::_notifications>(),
        Field<&TopBarWidget::_settings>(),
        Field<&TopBarWidget::_extraSettings>(),
        Field<&TopBarWidget::_communityBadge>(),
        Field<&TopBarWidget::_obeySafeArea>(),
        Field<&TopBarWidget::_scrollFader>().Optional(),
        Handler<&TopBarWidget::OnClick_ShowSocial>(),
        Handler<&TopBarWidget::OnClick_ShowNotifications>(),
        Handler<&TopBarWidget::OnClick_ShowConversations>(),
        Handler<&TopBarWidget::OnClick_ShowSearch>(),
        Handler<&TopBarWidget::OnClick_ShowExtraSettings>(),
    });
    return table;
}

// ---- TopBarVisibilityController

void TopBarVisibilityController::OnDrag(PointerEvent& event)
{
    HideWhileScrolling(*_topBar, event, _scrollRect->VerticalPosition(), HideTreshold);
}

void TopBarVisibilityController::OnScroll(PointerEvent& event)
{
    // Scrolling up shows the bar wherever the page is. Otherwise the position decides: at 0.98 the
    // page counts as being at its top and the bar stays, at 0.5 it goes.
    if (event.ScrollDelta.Y > 0)
        _topBar->Show();
    else if (_scrollRect->VerticalPosition() < HideTreshold)
        _topBar->Hide();
}

MemberTable const& TopBarVisibilityController::Members()
{
    static auto const table = MemberTable::Of<TopBarVisibilityController>({
        Field<&TopBarVisibilityController::_topBar>(),
        Field<&TopBarVisibilityController::_scrollRect>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<TopBarWidget>("TopBarWidget"),
    ComponentType::Add<TopBarVisibilityController>("TopBarVisibilityController"),
};

}
