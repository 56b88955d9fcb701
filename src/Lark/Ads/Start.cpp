/*
 * Registers the advertising services and connects them to the rest of the application. Start takes
 * the services it depends on from the registry, so those have to be added before it runs. When the
 * flow controller raises OnPassed with a user, StartAds asks the ad manager for a splash, and the
 * manager's OnShowSplash event opens the overlay. The developer menu gets an entry for mock
 * sponsors.
 */
#include "Lark/Ads/Start.h"

#include "Core/DebugUtils.h"
#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/FullscreenAdOverlay.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Ads/Services/MockAdGenerator.h"
#include "Lark/Ads/Services/ViewableImpressionTracker.h"
#include "Lark/Ads/Services/WebStoreService.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/AppFlowController.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Ads {

using Developers::CheatMenu;

namespace {

void StartAds(Api::UserObjectPtr const& user)
{
    auto& ads = Services::Need<AdManager>();
    // HideAds has no effect in a new user's session. Otherwise it skips both the splash and the
    // preloading.
    if (user->HideAds && !Services::Need<Api::ISession>().Data().IsNewUser)
        return;
    ads.TryShowSplash(/*skipQueue=*/false);
    TaskUtils::Forget(ads.PreloadSocialAds());
}

void AddMockSponsors()
{
    auto const& game = GameSession::GameManager::Current();
    // A game with id 0 is left as it is.
    if (game->Id() == 0)
        return;
    // The picture comes from the static server that belongs to the API server in use, so it
    // changes when the server does.
    MockAdGenerator::AddMockSponsorAds(
        *game, ServerTypeExtensions::ToStaticServer(Api::APIRequest::GetServer()) + "sponsors/nordvind-square.png");
    DebugUtils::Dump(game->SponsorElements, "Added sponsor ad data:");
}

}

void Start(Shell::Startup& app)
{
    // The service keeps a reference to these link settings, so the configuration must live as long
    // as it does. The languages are in lower case because the service lowers the user's language
    // before it looks it up.
    auto& webStore =
        app.Add<WebStoreService>(Services::Need<AppConfig>().LinkSettings, std::set<std::string>{"fi", "es", "sv"});
    app.Listen(webStore.OnOffersOpened,
        [](std::string const& source) { Analytics::Log("VisitOffers", {{"source", source}}); });

    auto& session = Services::Need<Api::ISession>();
    auto& media = Services::Need<Media::MediaStoreService>();
    app.Add<AdsAPI>(session, Services::Need<Storage::AppData>(), media);
    app.Add<ViewableImpressionTracker>();
    auto& ads = app.Add<AdManager>(
        session, Services::Need<Settings::AppSettingsService>(), Services::Need<Shell::CurrentUser>(), media);
    app.Listen(Services::Need<Shell::AppFlowController>().OnPassed, StartAds);
    app.Listen(ads.OnShowSplash, [](int showTime) { FullscreenAdOverlay::Open(InHouseAdUnit::Splash, showTime); });
    CheatMenu::AddElement("Sponsors", "Add mock sponsors to the current game", "Add", AddMockSponsors);
}

}
