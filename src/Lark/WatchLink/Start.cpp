/*
 * Adds the watch link to the app's services at startup. Analytics and session are looked up at
 * once, so they must be registered earlier.
 */
#include "Lark/WatchLink/Start.h"

#include "Device/WatchService.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Analytics/MixpanelClient.h"
#include "Lark/Api/Session.h"
#include "Lark/WatchLink/Screens/WatchManager.h"

namespace Lark::WatchLink {

void Start(Shell::Startup& app)
{
    app.Add<WatchManager>(Services::Need<Analytics::AnalyticsService>(), Device::IWatchService::Get(),
        Services::Need<Api::ISession>(), Analytics::MixpanelClient::ProjectToken);
}

}
