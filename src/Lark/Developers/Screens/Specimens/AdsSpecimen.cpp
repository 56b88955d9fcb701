// Fills resources/UI/Developers/SpecimenAds.xml.

#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Screens/NativeAdBanner.h"
#include "Lark/Ads/Screens/NativeAdFeed.h"
#include "Lark/Ads/Screens/NativeAdImage.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

using namespace Ads;

namespace {

// Starts one of each ad element, with a fixed ad unit or placement where the element takes one, so
// that they can be compared on a single page.
class AdsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members();

private:
    void OnStart() override
    {
        // Without a signed-in user the whole page stays as its template left it.
        if (!Shell::SignedInUser())
            return;
        _banner->InitAd(InHouseAdUnit::LandingPage);
        _feed->Initialize(InHouseAdUnit::Feed, {.EnableSpacers = true});
        _row->TryShow(PlacementLark::CoursesView);
        _corner->Initialize(InHouseAdUnit::ScoreEntryCorner);
        // Same control as the corner above, but told to draw its fallback directly, so that state
        // can be seen without waiting for an ad to fail.
        _fallback->DisplayFallbackTexture(/*isRvbLeaderboardView=*/false);
        // An empty game is enough here. It lives on the stack, so the pointer given to the top bar
        // is valid only until OnStart returns.
        Game::GameEvent const game;
        _topBar->InitAd(&game, /*isRvbLeaderboardView=*/false);
        _logo->Init(13);
    }

    Handle<NativeAdBanner> _banner;
    Handle<NativeAdFeed> _feed;
    Handle<AdBannerListElement> _row;
    Handle<NativeAdImage> _corner;
    Handle<NativeAdImage> _fallback;
    Handle<TopBarAdController> _topBar;
    Handle<GameLeaderboardViewportAd> _logo;
};

MemberTable const& AdsSpecimen::Members()
{
    static auto const table = MemberTable::Of<AdsSpecimen>({
        Field<&AdsSpecimen::_banner>(),
        Field<&AdsSpecimen::_feed>(),
        Field<&AdsSpecimen::_row>(),
        Field<&AdsSpecimen::_corner>(),
        Field<&AdsSpecimen::_fallback>(),
        Field<&AdsSpecimen::_topBar>(),
        Field<&AdsSpecimen::_logo>(),
    });
    return table;
}

// Runs during static initialisation and makes the class, hidden in this unnamed namespace,
// available by name.
auto const Registered = Stage::ComponentType::Add<AdsSpecimen>("AdsSpecimen");

}

}
