/*
 * Offers two ways to refresh by pulling a page down. RefreshableComponent decides once, when the
 * drag ends, from how far the content was pulled, and doesn't wait for a result.
 * LayoutPulldownRefresher follows the finger by growing a layout element's minimum height, starts
 * at the threshold, and stays open until a refreshable calls back. Its _isRefreshing is set by
 * TriggerRefresh and cleared only when the closing tween completes, so drags in between are
 * ignored.
 */
#include "Lark/Controls/Lists/PullToRefresh.h"

#include <algorithm>

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/DeviceManager.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

void Play(Device::HapticType type)
{
    // Without a haptic type the service isn't even looked up, and a missing service just means no
    // haptics.
    auto const device = type == Device::HapticType::None ? nullptr : Services::Get<Shell::DeviceManager>();
    if (device)
        device->SetHaptic(type);
}

}

// ---- RefreshableComponent

void RefreshableComponent::OnEndDrag(PointerEvent&)
{
    // The content's Y falls as it is pulled down: with a limit of -100, letting go at -120
    // refreshes and at -60 doesn't.
    if (!_rect || !_rect->Content || _rect->Content->AnchoredPosition().Y > float(_scrollLimit))
        return;
    Play(_hapticType);
    // Loops over a copy, so that a Refresh that changes the list can't invalidate the iteration.
    for (auto const& node : std::vector(_refreshables)) {
        if (!node)
            continue;
        for (auto const refreshable : node->GetComponents<IRefreshable>())
            refreshable->Refresh();
    }
}

MemberTable const& RefreshableComponent::Members()
{
    static auto const table = MemberTable::Of<RefreshableComponent>({
        Field<&RefreshableComponent::_rect>(),
        Field<&RefreshableComponent::_scrollLimit>(),
        Field<&RefreshableComponent::_hapticType>(),
        Field<&RefreshableComponent::_refreshables>(),
    });
    return table;
}

// ---- LayoutPulldownRefresher

void LayoutPulldownRefresher::OnDrag(PointerEvent& event)
{
    // A pull can only begin with a downward movement at the top. Once it has begun, upward
    // movements count too and take the amount back towards 0.
    if (_isRefreshing || (_currentDragAmount <= 0 && (event.Delta.Y >= 0 || !IsAtTop())))
        return; // The scroll view's.
    auto const canvas = GetNode()->GetComponentInParent<Canvas>();
    _heightTweener.Kill();
    // Delta is in pixels and the height in canvas units: a Delta.Y of -30 at 3 pixels per unit
    // adds 10.
    _currentDragAmount = std::max(0.f, _currentDragAmount - event.Delta.Y / (canvas ? canvas->PixelsPerUnit() : 1));
    _layoutElement->SetMinHeight(std::min(_currentDragAmount, _threshold));
    ShowIcon(_currentDragAmount > 0);
    if (_currentDragAmount >= _threshold) {
        event.CancelDrag();
        GetScene().GetInput().Select(nullptr);
        TriggerRefresh();
    }
}

// In the middle of a page a finger that moves down only scrolls back.
bool LayoutPulldownRefresher::IsAtTop() const
{
    auto const view = GetComponent<ScrollView>();
    // Content scrolled by less than one unit still counts as at the top, and without a scroll view
    // each place does.
    return !view || !view->Content || view->Content->AnchoredPosition().Y < 1;
}

void LayoutPulldownRefresher::OnEndDrag(PointerEvent&)
{
    if (_isRefreshing || _currentDragAmount <= 0)
        return; // The page was only scrolled.
    if (_currentDragAmount >= _threshold)
        TriggerRefresh();
    else
        FinishRefresh();
}

void LayoutPulldownRefresher::TriggerRefresh()
{
    // Both OnDrag and OnEndDrag can get here; the exchange lets just the first one through until
    // the pull has closed.
    if (std::exchange(_isRefreshing, true))
        return;
    auto const now = GetScene().RealTime();
    // Too soon after the last refresh the pull only closes again. The time isn't renewed, so
    // repeated pulls don't prolong the cooldown.
    if (now - _refreshTriggered < _refreshCooldown) {
        FinishRefresh();
        return;
    }
    _refreshTriggered = now;
    _heightTweener.Kill();
    _layoutElement->SetMinHeight(_threshold);
    for (auto const& node : std::vector(_refreshables)) {
        if (!node)
            continue;
        // The answer may come when this component is gone, so the callback holds a Handle and
        // tests it instead of capturing this.
        for (auto const refreshable : node->GetComponents<IRefreshableWithAction>())
            refreshable->Refresh([refresher = Handle<LayoutPulldownRefresher>(this)] {
                if (refresher)
                    refresher->FinishRefresh();
            });
    }
}

void LayoutPulldownRefresher::FinishRefresh()
{
    auto const passed = float(GetScene().RealTime() - _refreshTriggered);
    // Keeps a quick refresh visible for a moment: with a minimum of 1 second, an answer after 0.4
    // waits another 0.6. A pull let go too early, long after the last refresh, closes without
    // delay.
    auto const delay = passed < _minRefreshTime ? _minRefreshTime - passed : _isRefreshing ? _minRefreshTime : 0;
    _heightTweener = Tweens::To([this] { return std::max(0.f, _layoutElement->MinHeight()); },
        [this](float height) { _layoutElement->SetMinHeight(height); }, 0, _tweenDuration)
                         ->SetDelay(delay)
                         ->SetOwner(this)
                         ->OnComplete([this] {
                             // The state is reset only here, at the end of the tween, so the icon
                             // keeps turning while the pull closes and the next one starts from 0.
                             ShowIcon(false);
                             if (_loadingIconRectTransform)
                                 _loadingIconRectTransform->SetRotation(0);
                             Play(_hapticType);
                             _isRefreshing = false;
                             _currentDragAmount = 0;
                         });
}

void LayoutPulldownRefresher::ShowIcon(bool isShown)
{
    SceneNodeExtensions::SetActiveIfNeeded(_loadingIconRectTransform, isShown);
}

void LayoutPulldownRefresher::OnUpdate()
{
    if (_isRefreshing && _loadingIconRectTransform) {
        auto const turned = _loadingIconRectTransform->EulerAngles().Z + _rotationSpeed * GetScene().GameDelta();
        _loadingIconRectTransform->SetRotation(turned);
    }
    auto const height = _layoutElement->MinHeight();
    // The opacity follows the height, also while closing: at a threshold of 80, a height of 20
    // gives 0.25.
    if (height > 0 && _canvasGroup)
        _canvasGroup->SetAlpha(std::min(height / _threshold, 1.f));
}

MemberTable const& LayoutPulldownRefresher::Members()
{
    // The icon and the canvas group may be absent, and are tested before they are dereferenced.
    // The layout element is used without a test, so the template has to supply it.
    static auto const table = MemberTable::Of<LayoutPulldownRefresher>({
        Field<&LayoutPulldownRefresher::_layoutElement>(),
        Field<&LayoutPulldownRefresher::_loadingIconRectTransform>().Optional(),
        Field<&LayoutPulldownRefresher::_canvasGroup>().Optional(),
        Field<&LayoutPulldownRefresher::_threshold>(),
        Field<&LayoutPulldownRefresher::_rotationSpeed>(),
        Field<&LayoutPulldownRefresher::_tweenDuration>(),
        Field<&LayoutPulldownRefresher::_minRefreshTime>(),
        Field<&LayoutPulldownRefresher::_refreshCooldown>(),
        Field<&LayoutPulldownRefresher::_refreshTimeout>(),
        Field<&LayoutPulldownRefresher::_hapticType>(),
        Field<&LayoutPulldownRefresher::_refreshables>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<RefreshableComponent>("RefreshableComponent"),
    ComponentType::Add<LayoutPulldownRefresher>("LayoutPulldownRefresher"),
};

}
