#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Lark/Ads/Model/ServedAd.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Media {
class MediaStoreService;
}

namespace Lark::Settings {
class AppSettingsService;
}

namespace Lark::Shell {
class CurrentUser;
}

namespace Lark::Ads {

// Keeps one ad for each unit, with its picture in memory. A unit for which there is no ad, or whose request has failed,
// stays empty for 30 minutes. The golfer never sees an error of it. Callers check the golfer's HideAds themselves.
class AdManager final : public IAppService, public Trackable {
public:
    // Gets null when there is no ad. It is only called if this very call starts a request, and may outlive its screen.
    using Callback = std::function<void(CachedAdPtr const&)>;

    static constexpr int DefaultAdDisplayDurationMs = 6000;
    static constexpr char AdDisplayDurationSettingKey[] = "Lark_Ad_PostRound_ShowTime";

    AdManager(Api::ISession& session, Settings::AppSettingsService& settings, Shell::CurrentUser& currentUser,
        Media::MediaStoreService& mediaStore);

    bool HasAd(InHouseAdUnit unit, bool fetchIfNotFound = false, Callback callback = {});
    void ShowAd(InHouseAdUnit unit, Callback onAdReady); // Calls back at once with a cached ad.
    // True once the unit has an answer, also an empty one.
    Task<bool> RequestAndLoadAd(InHouseAdUnit unit, Callback callback = {});
    void ConsumeAd(InHouseAdUnit unit); // Drops the unit's ad and fetches the next.

    Task<> PreloadSocialAds(); // And then those of a game.
    Task<> PreloadGameAds();

    // Once a session, for returning golfers.
    void TryShowSplash(bool skipQueue);
    // The splash ad is to be shown now, for so many milliseconds. Its overlay reports the end to the ActionQueue.
    Event<int> OnShowSplash;

    void SendImpression(std::string const& adRequestId, InHouseAdUnit unit);
    void SendViewableImpression(std::string const& adRequestId, InHouseAdUnit unit);
    void SendClickImpression(std::string const& adRequestId, InHouseAdUnit unit);

private:
    struct State {
        Storage::Cache<CachedAdPtr> Ads{{.ExpirationTime = TimeSpan::FromMinutes(30)}};
        bool WasSplashTried = false;
    };

    CachedAdPtr Find(InHouseAdUnit unit) const;
    Task<Result<CachedAdPtr>> RequestAdFromInHouseAdService(InHouseAdUnit unit);
    Task<> Preload(std::vector<InHouseAdUnit> units);
    Task<> ShowSplash(bool skipQueue);

    Api::ISession& _session;
    Settings::AppSettingsService& _settings;
    Shell::CurrentUser& _currentUser;
    Media::MediaStoreService& _mediaStore;
    PerUser<State> _state;
};

}
