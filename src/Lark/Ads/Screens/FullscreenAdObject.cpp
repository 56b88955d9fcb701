/*
 * Shows one ad over the whole screen, moves or fades it in and out, and gives the object back to
 * the pool. TryShow decides whether to show at all and opens the object; Init then waits for the
 * ad, reports it, runs Animate and hides. The steps follow each other in one coroutine, and their
 * waits go through _showing.
 */
#include "Lark/Ads/Screens/FullscreenAdObject.h"

#include <optional>
#include <utility>

#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/NativeAdImage.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Ads {

using namespace Stage;

namespace {

constexpr int DefaultShowTimeMs = 2400;
constexpr int PauseMs = 100; // Before and after a movement.

// An ad over the whole screen counts as seen as soon as it is shown.
void ReportAsSeen(CachedAd& ad, InHouseAdUnit unit)
{
    auto& ads = Services::Need<AdManager>();
    // The flags belong to the cached ad, so showing the same one again sends nothing. Each is set
    // before its report goes out.
    if (!std::exchange(ad.IsImpressionRegistered, true))
        ads.SendImpression(ad.AdData.AdRequestId, unit);
    if (!std::exchange(ad.IsViewableImpressionRegistered, true))
        ads.SendViewableImpression(ad.AdData.AdRequestId, unit);
}

// Where it comes from, in screens. It leaves on the other side.
Vec2 OriginOf(FullscreenAdObject::FSAAnimationType type)
{
    using enum FullscreenAdObject::FSAAnimationType;
    // RLSlide gives (1, 0), LRSlide (-1, 0) and UDSlide (0, 1). Fade and None give (0, 0) and so
    // stay in place.
    return {float((type == RLSlide) - (type == LRSlide)), float((type == UDSlide) - (type == DUSlide))};
}

}

Task<> FullscreenAdObject::TryShow(InHouseAdUnit unit, std::string const& showTimeKey)
{
    auto const user = Shell::SignedInUser();
    // Only the ad after a round may be fetched now; for the other units it must be there already.
    if (!user || user->HideAds
        || !Services::Need<AdManager>().HasAd(unit, /*fetchIfNotFound=*/unit == InHouseAdUnit::PostRound))
        return Task<>::Completed();
    int const showTime = Services::Need<Settings::AppSettingsService>().GetInt(showTimeKey, DefaultShowTimeMs);
    auto const ad = Shell::AppCanvas::Instance()->OpenResourceToView<FullscreenAdObject>(
        "Ads/FullscreenAdObject", /*ignoreStatusBarAndSafeArea=*/true);
    TaskSource<> const gone;
    ad->Init(unit, showTime, FSAAnimationType::Fade).OnEnd([gone] { gone.SetCompleted(); });
    return gone.GetTask();
}

Task<> FullscreenAdObject::Init(InHouseAdUnit unit, int timeInMilliseconds, FSAAnimationType animation)
{
    _movement.Kill();
    GetNode()->SetActive(false);
    // An empty optional means no answer yet, a null pointer in it an answer without an ad. The
    // callback shares ownership, because it may come after the waiting has ended.
    auto const ad = std::make_shared<std::optional<CachedAdPtr>>();
    Services::Need<AdManager>().ShowAd(unit, [ad](CachedAdPtr const& retrieved) { *ad = retrieved; });
    // At most 50 polls of 100 ms. The node stays inactive until Animate.
    for (int waited = 0; !*ad && waited < MaxWaitTimeMs; waited += PollingIntervalMs)
        co_await Wait(PollingIntervalMs);
    // Null both after a timeout and for an answer without an ad. Then nothing is reported, but the
    // showing goes on.
    if (auto const retrieved = ad->value_or(nullptr))
        ReportAsSeen(*retrieved, unit);
    _nativeAd->InitAd(unit); // Even if the last showing was a moment ago.
    co_await Wait(PauseMs);
    co_await Animate(animation, timeInMilliseconds);
    Hide();
}

Task<> FullscreenAdObject::Animate(FSAAnimationType type, int timeInMilliseconds)
{
    // From -1 before it comes, through 0 while it shows, to 1 when it has gone.
    auto const place = [this, type](float phase) {
        // For RLSlide on a node 400 wide, x goes from 400 through 0 to -400.
        _contentRect->SetAnchoredPosition(OriginOf(type) * GetNode()->Size() * -phase);
        // A slide sets full opacity, as a fade may have left the group transparent.
        _contentGroup->SetAlpha(type == FSAAnimationType::Fade ? 1 - std::abs(phase) : 1);
    };
    // Placed before the node is activated, so that it doesn't appear in its final position first.
    place(-1);
    GetNode()->SetActive(true);
    if (type == FSAAnimationType::None) {
        co_await Wait(timeInMilliseconds);
        co_return;
    }
    int const movementMs = int(_animationDuration * 1000);
    co_await Wait(PauseMs);
    _movement = Tweens::Value(-1, 0, _animationDuration, place)->SetEase(Ease::OutSine)->SetOwner(this);
    // The tween runs by itself, so its duration is part of the wait. With the default 2400 ms and
    // movements of 250 ms, a showing takes 100 + 100 + 2650 + 350 = 3200 ms from InitAd on.
    co_await Wait(movementMs + timeInMilliseconds);
    _movement = Tweens::Value(0, 1, _animationDuration, place)->SetEase(Ease::InSine)->SetOwner(this);
    co_await Wait(movementMs + PauseMs);
}

Task<> FullscreenAdObject::Wait(int milliseconds) { return _showing.Only(TaskUtils::SafeDelay(milliseconds)); }

void FullscreenAdObject::Hide() { PoolingSystem::Release(this); }

MemberTable const& FullscreenAdObject::Members()
{
    static auto const table = MemberTable::Of<FullscreenAdObject>({
        Field<&FullscreenAdObject::_nativeAd>(),
        Field<&FullscreenAdObject::_contentRect>(),
        Field<&FullscreenAdObject::_contentGroup>(),
        Field<&FullscreenAdObject::_animationDuration>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FullscreenAdObject>("FullscreenAdObject");

}
