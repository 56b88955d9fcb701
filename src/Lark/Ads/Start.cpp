#include "Lark/Ads/Start.h"

#include "Lark/Ads/Services/WebStoreService.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/AppConfig.h"

namespace Lark::Ads {

void Start(Shell::Startup& app)
{
    auto& webStore =
        app.Add<WebStoreService>(Services::Need<AppConfig>().LinkSettings, std::set<std::string>{"fi", "es", "sv"});
    app.Listen(webStore.OnOffersOpened,
        [](std::string const& source) { Analytics::Log("VisitOffers", {{"source", source}}); });
}

}
