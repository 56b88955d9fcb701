/*
 * Shows an ad over the screen for a set time, as one step of the prompt queue. Open checks that it
 * can be shown and starts Show, which fades it in and starts the clock in Hold. The clock, a tap,
 * the back button and an opened link all end in Hide, which fades it out; Finish then releases the
 * object and tells the queue.
 */
#include "Lark/Ads/Screens/FullscreenAdOverlay.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/NativeAdImage.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Ads {

using namespace Stage;

namespace {

// Null means that the ad can be shown.
ErrorPtr CheckShowable(InHouseAdUnit unit)
{
    if (!Shell::RouteViewController::CurrentView())
        return Error::EngineReferenceMissing()->SetMessage("Canvas is null");
    if (!Services::Need<AdManager>().HasAd(unit))
        return Error::AdsNotAvailable()->SetMessage(
            Format::Text("No ad available for placement {0}", ToBackendString(unit)));
    return nullptr;
}

}

void FullscreenAdOverlay::Open(InHouseAdUnit unit, int timeInMilliseconds)
{
    if (auto const error = CheckShowable(unit)) {
        error->SetSource("FullscreenAdOverlay::Show")->DebugLog({}, /*isWarning=*/true);
        Services::Need<Analytics::CrashReport>().LogException(std::make_exception_ptr(error->ToException()));
        // The queue is told on failure too, since no overlay will open whose Finish could do it.
        Shell::ActionQueue::ActionFinished(Shell::ActionQueue::SplashScreenAd);
        return;
    }
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<FullscreenAdOverlay>("Ads/FullscreenAdOverlayObject", /*ignoreStatusBarAndSafeArea=*/true)
        ->Show(unit, timeInMilliseconds);
}

void FullscreenAdOverlay::Show(InHouseAdUnit unit, int timeInMilliseconds)
{
    // The object comes from a pool, so what the last showing left behind is reset first: the
    // closed flag, the interaction and the subscriptions.
    _closed = false;
    _canvasGroup->IsInteractable = true;
    _subscriptions.Clear();
    _subscriptions +=
        Services::Need<Shell::DeeplinkManager>().OnDeeplinkOpened.Add([this](std::string const&) { Hide(); });
    _subscriptions += Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) {
        if (!hasFocus)
            _hold.Cancel(); // It then stays until it is closed.
    });
    _nativeAd->InitAd(unit); // Even if the last showing was a moment ago.
    _canvasGroup->SetAlpha(0);
    _fade = Tweens::Fade(_canvasGroup.Get(), 1, _animationDuration)->SetEase(Ease::OutCubic);
    TaskUtils::Forget(Hold(timeInMilliseconds));
}

Task<> FullscreenAdOverlay::Hold(int timeInMilliseconds)
{
    // Whole seconds only: 3700 ms counts as 3 s, and with a fade of 0.25 s the wait is 3.25 s. A
    // negative time counts as 0.
    int const wholeSeconds = std::max(0, timeInMilliseconds / 1000);
    co_await _hold.Only(TaskUtils::SafeDelay(TimeSpan::FromSeconds(_animationDuration + float(wholeSeconds))));
    Hide();
}

void FullscreenAdOverlay::Hide()
{
    // Several causes can come together, such as a tap during the fade-out. Only the first goes on,
    // or the object could be released twice.
    if (std::exchange(_closed, true))
        return;
    _hold.Cancel();
    // Taps are refused from here on, while the picture is still fading.
    _canvasGroup->IsInteractable = false;
    _fade = Tweens::Fade(_canvasGroup.Get(), 0, _animationDuration)->SetEase(Ease::OutCubic)->OnComplete([this] {
        Finish();
    });
}

void FullscreenAdOverlay::Finish()
{
    // The handlers hold a bare pointer to this object, so they must go before it returns to the
    // pool.
    _subscriptions.Clear();
    PoolingSystem::Release(this);
    Shell::ActionQueue::ActionFinished(Shell::ActionQueue::SplashScreenAd); // No effect while another prompt runs.
}

MemberTable const& FullscreenAdOverlay::Members()
{
    static auto const table = MemberTable::Of<FullscreenAdOverlay>({
        Field<&FullscreenAdOverlay::_canvasGroup>(),
        Field<&FullscreenAdOverlay::_nativeAd>(),
        Field<&FullscreenAdOverlay::_animationDuration>(),
        Handler<&FullscreenAdOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FullscreenAdOverlay>("FullscreenAdOverlay");

}
