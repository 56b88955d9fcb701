/*
 * Keeps the golfer's list of sponsor spots in AppData and answers lookups from there without a
 * request. FetchAdConfig replaces the list and preloads its files; Forget removes it.
 */
#include "Lark/Ads/Services/AdsAPI.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Ads {

namespace {

constexpr char AdConfigKey[] = "AdConfig";

}

AdsAPI::AdsAPI(Api::ISession& session, Storage::AppData& appData, Media::MediaStoreService& mediaStore)
    : _appData(appData), _mediaStore(mediaStore)
{
    TaskUtils::Forget(FetchAdConfig()); // For a session that was restored before.
    _authenticated =
        session.OnAuthenticated.Add([this](Api::SessionData const&) { TaskUtils::Forget(FetchAdConfig()); });
}

void AdsAPI::Forget() { _appData.Remove({AdConfigKey}); }

Task<Result<std::vector<AdSpot>>> AdsAPI::FetchAdConfig()
{
    auto const user = _user.Hold();
    auto const spots = co_await Api::APIRequest::Get("user/me/ads", 2).Do<std::vector<AdSpot>>();
    // A failed request, or one that outlived its user, leaves the stored list alone.
    if (spots.HasError() || !user.IsCurrent())
        co_return spots;
    _appData.Set(AdConfigKey, spots.Value());
    std::vector<Media::MediaFile> files;
    for (auto const& spot : spots.Value()) {
        // What is on the device is read when its ad shows.
        std::ranges::copy_if(spot.Files, std::back_inserter(files),
            [this](auto const& file) { return _mediaStore.GetFilePath(&file).empty(); });
    }
    // Not awaited: callers get the list before its files are there.
    TaskUtils::Forget(_mediaStore.PreloadFiles(std::move(files), /*skipVideos=*/false));
    co_return spots;
}

std::optional<AdFile> AdsAPI::GetAd(PlacementLark placement) const
{
    auto const spots = _appData.Get<std::vector<AdSpot>>(AdConfigKey);
    // Only the first spot for the placement counts. If it or its first file is invalid, no other
    // is tried.
    auto const spot = std::ranges::find(spots, EnumText(placement), &AdSpot::Placement);
    if (spot == spots.end() || !spot->IsValid() || !spot->Files.front().IsValid())
        return std::nullopt;
    // Returned as a copy, since the list read above ends with this call.
    return spot->Files.front();
}

}
