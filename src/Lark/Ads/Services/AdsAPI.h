#pragma once

#include <optional>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Ads/Model/AdSpot.h"
#include "Lark/Ads/Model/PlacementLark.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Media {
class MediaStoreService;
}

namespace Lark::Storage {
class AppData;
}

namespace Lark::Ads {

// What sponsors show the signed-in golfer at fixed places. It is fetched at each sign-in and survives a restart.
class AdsAPI final : public IAppService, public Trackable {
public:
    AdsAPI(Api::ISession& session, Storage::AppData& appData, Media::MediaStoreService& mediaStore);

    // Also preloads the files. After an error the former list stays.
    Task<Result<std::vector<AdSpot>>> FetchAdConfig();

    // The first file of the first spot for the placement, if that file is valid.
    std::optional<AdFile> GetAd(PlacementLark placement) const;
    bool HasAd(PlacementLark placement) const { return GetAd(placement).has_value(); }

private:
    void Forget();

    Storage::AppData& _appData;
    Media::MediaStoreService& _mediaStore;
    PerUser<> _user{[this] { Forget(); }};
    Subscription _authenticated;
};

}
