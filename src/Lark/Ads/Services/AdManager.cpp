/*
 * Fetches ads with their pictures, caches one per unit for the current golfer, and sends reports
 * about them. HasAd, ShowAd, the preloads and the splash go through RequestAndLoadAd, which lets
 * the cache decide whether a request is needed. ConsumeAd empties a unit and fills it again. The
 * state is held per user, so work that crosses a change of golfer checks that its state is still
 * current.
 */
#include "Lark/Ads/Services/AdManager.h"

#include "Core/TaskUtils.h"
#include "Lark/Ads/Services/InHouseAdAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Texts/Languages.h"

namespace Lark::Ads {

using AdImpressionTrackerAPI::SendInteractionEvent;

namespace {

constexpr int PriorityOrderForSplashAd = 99;

// Any value besides male and female is sent as unspecified.
char const* GenderText(Gender gender)
{
    if (gender == Gender::male)
        return "GENDER_MALE";
    return gender == Gender::female ? "GENDER_FEMALE" : "GENDER_UNSPECIFIED";
}

// An empty country code is left out instead of being sent as an empty text.
AdServingContext Describe(int64_t userId, Api::UserObject const& user, InHouseAdUnit unit)
{
    return {
        .UserIdentifier = std::to_string(userId),
        .AdUnit = ToBackendString(unit),
        .UserType = "USER_TYPE_REGISTERED",
        .Country = user.CountryCode.empty() ? std::nullopt : std::optional(user.CountryCode),
        .Language = Texts::Languages::Current(),
        .Gender = GenderText(user.Gender),
        .Age = user.Age(),
    };
}

}

AdManager::AdManager(Api::ISession& session, Settings::AppSettingsService& settings, Shell::CurrentUser& currentUser,
    Media::MediaStoreService& mediaStore)
    : _session(session), _settings(settings), _currentUser(currentUser), _mediaStore(mediaStore)
{
}

// Null may mean that nothing is cached or that the cached answer is empty. Callers can't tell the
// two apart.
CachedAdPtr AdManager::Find(InHouseAdUnit unit) const { return _state->Ads.GetNoFetch(ToBackendString(unit)); }

bool AdManager::HasAd(InHouseAdUnit unit, bool fetchIfNotFound, Callback callback)
{
    if (Find(unit))
        return true;
    // If the cache already holds an empty answer, no request starts and the callback isn't called.
    if (fetchIfNotFound)
        TaskUtils::Forget(RequestAndLoadAd(unit, std::move(callback)));
    return false;
}

void AdManager::ShowAd(InHouseAdUnit unit, Callback onAdReady)
{
    auto const ad = Find(unit);
    if (!ad)
        TaskUtils::Forget(RequestAndLoadAd(unit, std::move(onAdReady)));
    else if (onAdReady)
        onAdReady(ad);
}

Task<bool> AdManager::RequestAndLoadAd(InHouseAdUnit unit, Callback callback)
{
    // Held across the wait, so that the answer can be matched to the golfer it was asked for.
    auto const state = _state.Hold();
    // Filled only if the cache runs the function below, that is, if this call starts the request.
    // Otherwise the callback is dropped.
    std::optional<Task<Result<CachedAdPtr>>> started;
    auto const cached =
        state->Ads.Get(ToBackendString(unit), [&] { return started.emplace(RequestAdFromInHouseAdService(unit)); });
    // Waits for its own request if it started one, else for the task from the cache.
    auto const request = started.value_or(cached);
    auto const ad = co_await request;
    // The golfer has changed meanwhile: the callback mustn't get an ad of the former one.
    if (!state.IsCurrent())
        co_return false;
    // The answer is in the cache by now, where the callback may look for it.
    if (started && callback)
        callback(ad.Value());
    // An empty answer isn't an error, so true doesn't promise an ad.
    co_return !ad.HasError();
}

// Every failure is an empty answer, so that the cache keeps it.
Task<Result<CachedAdPtr>> AdManager::RequestAdFromInHouseAdService(InHouseAdUnit unit)
{
    auto const user = _currentUser.User();
    if (!user)
        co_return CachedAdPtr();
    auto const served =
        co_await InHouseAdAPI::FetchAdFromLarkInHouseAdsCore(Describe(_session.Data().UserId, *user, unit));
    if (served.HasError())
        co_return CachedAdPtr();
    auto const ad = std::make_shared<CachedAd>(CachedAd{.AdData = served.Value()});
    // An ad without a picture address is complete as it is, with a null MainTexture. One that has
    // an address but ends up without a texture counts as no ad.
    if (ad->AdData.Creative.Url.empty())
        co_return ad;
    auto const picture = co_await _mediaStore.Images.Get(ad->AdData.Creative.Url);
    ad->MainTexture = picture.Value().Texture;
    co_return ad->MainTexture ? ad : CachedAdPtr();
}

void AdManager::ConsumeAd(InHouseAdUnit unit)
{
    // Removed first, or the request below would find the old ad in the cache and fetch nothing.
    // Screens that hold the ad keep it.
    _state->Ads.Remove(ToBackendString(unit));
    TaskUtils::Forget(RequestAndLoadAd(unit));
}

Task<> AdManager::Preload(std::vector<InHouseAdUnit> units)
{
    // All requests are made before the first is awaited. The results don't matter here, as the
    // cache holds the answers.
    std::vector<Task<bool>> requests;
    for (auto const unit : units)
        requests.push_back(RequestAndLoadAd(unit));
    for (auto const& request : requests)
        (void)co_await request;
}

Task<> AdManager::PreloadSocialAds()
{
    using enum InHouseAdUnit;
    auto const state = _state.Hold();
    auto const social = Preload({Feed, GameFeed, GameSummary, Notifications, FriendsOnCourse});
    co_await social;
    // The game ads wait until the social ones are answered, and are skipped if the golfer has
    // changed.
    if (state.IsCurrent())
        TaskUtils::Forget(PreloadGameAds());
}

Task<> AdManager::PreloadGameAds()
{
    using enum InHouseAdUnit;
    return Preload({ScoreEntryCorner, GameFeedCorner, GameInfoCorner, LeaderboardsCorner});
}

void AdManager::TryShowSplash(bool skipQueue)
{
    auto const user = _currentUser.User();
    // Without a user the flag stays unset, so a later call can still try. With one it is spent,
    // even if the checks below then rule out the splash.
    if (!user || std::exchange(_state->WasSplashTried, true))
        return;
    if (!user->HideAds && !_session.Data().IsNewUser)
        TaskUtils::Forget(ShowSplash(skipQueue));
}

Task<> AdManager::ShowSplash(bool skipQueue)
{
    if (!HasAd(InHouseAdUnit::Splash)) {
        bool const isLoaded = co_await RequestAndLoadAd(InHouseAdUnit::Splash);
        // Looks in the cache again, because a successful request may have brought an empty answer.
        if (!isLoaded || !HasAd(InHouseAdUnit::Splash))
            co_return;
    }
    // The queue may run this much later, hence the handle. The duration is read now, not when the
    // splash shows: 6000 ms unless the setting says otherwise.
    auto const show = [self = Handle<AdManager>(this),
                          showTime = _settings.GetInt(AdDisplayDurationSettingKey, DefaultAdDisplayDurationMs)] {
        if (self)
            self->OnShowSplash(showTime);
    };
    if (skipQueue)
        show();
    else
        Shell::ActionQueue::EnqueueForHome(Shell::ActionQueue::SplashScreenAd, show, PriorityOrderForSplashAd);
}

void AdManager::SendImpression(std::string const& adRequestId, InHouseAdUnit unit)
{
    // Nobody waits for a report, so a failure doesn't reach the screen.
    TaskUtils::Forget(SendInteractionEvent(adRequestId, InteractionType::Impression, unit));
}

void AdManager::SendViewableImpression(std::string const& adRequestId, InHouseAdUnit unit)
{
    TaskUtils::Forget(SendInteractionEvent(adRequestId, InteractionType::ViewableImpression, unit));
}

void AdManager::SendClickImpression(std::string const& adRequestId, InHouseAdUnit unit)
{
    TaskUtils::Forget(SendInteractionEvent(adRequestId, InteractionType::Clicked, unit));
}

}
