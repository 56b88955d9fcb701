/*
 * Decides whether a promotion is due, queues it, loads its picture and shows it as an overlay.
 * TryOpen makes the checks, ForceOpen queues, and Open runs when the queue gets to it and hands
 * the picture to Setup. Either button releases the view, and OnDisable then cleans up. Two flags
 * tie this together: s_isOpening blocks a second request, and _finishesAction says whether this
 * view still has to tell the queue that its action is over.
 */
#include "Lark/Social/Screens/Stars/StarsFeaturePromoOverlay.h"

#include <utility>

#include "Core/Cancellation.h"
#include "Core/DateTime.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Core/WaitAtMost.h"
#include "Device/Clock.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/StatusBar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Storage/AppData.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
namespace ActionQueue = Shell::ActionQueue;

namespace {

constexpr int ImageTimeoutMilliseconds = 5000;
constexpr int DefaultIntervalSeconds = 7 * 24 * 3600;

PerUser<bool> s_isOpening; // Queued, or waiting for its picture.

// Gives null when no address is configured or no picture arrives in time. Open goes on in both
// cases, so a missing picture does not hold back the overlay.
Task<TexturePtr> DownloadStarPromoImageAsync()
{
    auto const address =
        Services::Need<Settings::RemoteConfigManager>().GetString(StarsFeaturePromoOverlay::StarsPromoImageUrlKey);
    if (Text::IsBlank(address))
        co_return nullptr;
    CancellationSource timeout;
    auto const download = Media::TextureExtensions::LoadTextureAsync(address, timeout.GetToken());
    co_await WaitAtMost(ImageTimeoutMilliseconds, download);
    auto const picture = download.IsCompleted() ? download.Value() : nullptr;
    // Stops a download that outlasted the wait. The result has been read by now, so cancelling
    // cannot affect a picture that did arrive.
    timeout.Cancel();
    if (!picture)
        Analytics::Log("StarsFeaturePromo_ImageDownloadFailed");
    co_return picture;
}

}

// An error means that the question could not be decided now: nobody is signed in, a request is
// already under way or the suggestions are not ready. Null covers a disabled feature, a promotion
// that is not due and one that has just been queued.
ErrorPtr StarsFeaturePromoOverlay::TryOpen()
{
    auto const& settings = Services::Need<Settings::AppSettingsService>();
    auto& suggestions = Services::Need<SuggestionAPI>();
    if (!settings.GetBool(IsEnabledKey))
        return nullptr;
    if (SignedInUserId() == 0)
        return Error::InvalidSession();
    if (*s_isOpening)
        return Error::DuplicateAction();
    if (!suggestions.StarsUpdated())
        return Error::FeatureNotReady();
    auto const sinceLast =
        Device::Clock::Get().UtcNow() - Services::Need<Storage::AppData>().Get<DateTime>(LastSeenPromoKey);
    // Both conditions must hold: the interval since the last viewing has passed, and some
    // suggestion is still not followed. The fallback interval is 604800 seconds.
    if (sinceLast.TotalSeconds() >= settings.GetInt(IntervalKey, DefaultIntervalSeconds)
        && !suggestions.IsAllSuggestionFollowed())
        ForceOpen();
    return nullptr;
}

// Makes none of the checks in TryOpen, so the switch, the interval and a request already under way
// do not stop it.
void StarsFeaturePromoOverlay::ForceOpen()
{
    ActionQueue::Enqueue(ActionQueue::StarsFeaturePromo, [] { TaskUtils::Forget(Open()); }, /*priority=*/1);
    *s_isOpening = true;
}

void StarsFeaturePromoOverlay::ClearSeenKey() { Services::Need<Storage::AppData>().Remove({LastSeenPromoKey}); }

Task<> StarsFeaturePromoOverlay::Open()
{
    // Taken before the download, so that the code after the wait can tell whether the flag is
    // still the current one and clears the same flag it started with.
    auto const isOpening = s_isOpening.Hold();
    auto const picture = co_await DownloadStarPromoImageAsync();
    if (!isOpening.IsCurrent())
        co_return;
    // Whoever has gone on meanwhile is asked at the next visit.
    auto const overlay = Router::History().GetLatestEntry().Uri != Router::DefaultRoute()
        ? nullptr
        : Shell::AppCanvas::Instance()->OpenResourceToView<StarsFeaturePromoOverlay>(
              "UI/Overlays/StarsFollowUsersFeaturePromo", /*ignoreStatusBarAndSafeArea=*/true);
    // With a view, finishing the action is left to OnDisable. Without one no OnDisable will
    // follow, so the flag and the queue are released here; otherwise the queued action would never
    // be reported as finished.
    if (overlay) {
        overlay->Setup(picture);
    } else {
        *isOpening = false;
        ActionQueue::ActionFinished(ActionQueue::StarsFeaturePromo);
    }
}

void StarsFeaturePromoOverlay::Setup(TexturePtr const& picture)
{
    _finishesAction = true;
    Shell::StatusBar::ForceToggleNativeStatusBar(/*isShown=*/false);
    Analytics::Log("StarsFeaturePromo_Viewed");
    // The time is stored when the overlay appears, not when it is queued, so one that never got to
    // the screen does not start a new interval.
    Services::Need<Storage::AppData>().Set(LastSeenPromoKey, Device::Clock::Get().UtcNow());
    _starPromoImage->OverrideImage(picture);
}

void StarsFeaturePromoOverlay::OnClick_Accept()
{
    Analytics::Log("StarsFeaturePromo_UserAccepted");
    // Has to be set before Release, because OnDisable reads it. If the router accepts the route,
    // the page opened there takes over finishing the action; if not, this view still does it.
    _finishesAction = !Router::Next("/findusers/stars/promo");
    PoolingSystem::Release(this);
}

void StarsFeaturePromoOverlay::OnClick_Close()
{
    Analytics::Log("StarsFeaturePromo_UserClosed");
    PoolingSystem::Release(this);
}

// The common end for both buttons, so cleanup belongs here and not in the click handlers. When the
// application is quitting it leaves everything as it is.
void StarsFeaturePromoOverlay::OnDisable()
{
    if (Shell::AppCanvas::IsApplicationQuitting)
        return;
    *s_isOpening = false;
    // Reading and clearing in one step keeps a pooled view from finishing the action again if it
    // is disabled a second time without a Setup.
    if (std::exchange(_finishesAction, false))
        ActionQueue::ActionFinished(ActionQueue::StarsFeaturePromo);
    Shell::StatusBar::ForceToggleNativeStatusBar(/*isShown=*/true);
    // Drops the picture, so the view does not keep it while it lies in the pool.
    if (_starPromoImage)
        _starPromoImage->Clear();
}

MemberTable const& StarsFeaturePromoOverlay::Members()
{
    static auto const table = MemberTable::Of<StarsFeaturePromoOverlay>({
        Field<&StarsFeaturePromoOverlay::_starPromoImage>(),
        Handler<&StarsFeaturePromoOverlay::OnClick_Accept>(),
        Handler<&StarsFeaturePromoOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StarsFeaturePromoOverlay>("StarsFeaturePromoOverlay");

}
