/*
 * Registers the media services at startup and lets the deeplink manager resolve shared links
 * through SharingService. The configuration, the performance manager, the focus manager and the
 * deeplink manager have to be available before Start runs, as it asks for them at once.
 */
#include "Lark/Media/Start.h"

#include "Lark/Base/AppConfig.h"
#include "Lark/Media/Screens/MediaService.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Display/PerformanceManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"

namespace Lark::Media {

namespace {

// Passes a failed lookup on as it is; of a decoded link only the deeplink is kept.
Task<Result<std::string>> GetSharedLink(std::string code)
{
    auto const shared = co_await SharingService::GetDecodedLink(code);
    if (shared.HasError())
        co_return shared.Error();
    co_return shared.Value().Deeplink;
}

}

void Start(Shell::Startup& app)
{
    auto const& config = Services::Need<AppConfig>();
    app.Add<MediaStoreService>(config.CachingSettings.CachePath(),
        Services::Need<Shell::PerformanceManager>().IsLowMemoryDevice(), &Services::Need<Shell::FocusManager>(),
        config.DebugFlags.MediaCache);
    app.Add<MediaService>();
    Services::Need<Shell::DeeplinkManager>().GetDecodedLink = GetSharedLink;
}

}
