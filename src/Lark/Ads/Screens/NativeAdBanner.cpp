/*
 * Shows an ad banner on the landing page for golfers who see ads. TryInitialize hides the node
 * until there is a picture, and UpdateLayout shows it again with the texture.
 */
#include "Lark/Ads/Screens/NativeAdBanner.h"

#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Home/Screens/LandingPage.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Ads {

void NativeAdBanner::TryInitialize(Api::UserObjectPtr const& user, InHouseAdUnit unit)
{
    if (!user || user->HideAds) {
        GetNode()->SetActive(false);
        return;
    }
    // The callback may come after the golfer has moved to another view; the banner is then left as
    // it is.
    if (!dynamic_cast<Home::LandingPage*>(Shell::RouteViewController::CurrentView()))
        return;
    GetNode()->SetActive(Initialized);
    if (Initialized)
        return;
    // The handle is tested because the banner may be gone by then. The user is read afresh, as
    // HideAds or the sign-in may have changed.
    auto const tryAgain = [self = Handle<NativeAdBanner>(this), unit](CachedAdPtr const&) {
        if (self)
            self->TryInitialize(Shell::SignedInUser(), unit);
    };
    if (Services::Need<AdManager>().HasAd(unit, /*fetchIfNotFound=*/true, tryAgain))
        InitAd(unit);
}

void NativeAdBanner::Reset()
{
    // Lets the next TryInitialize ask for an ad again.
    Initialized = false;
    GetNode()->SetActive(false);
}

void NativeAdBanner::UpdateLayout(Stage::TexturePtr const& texture)
{
    AdImage->IgnoreScaling = true;
    AdImage->SetTextureAndScale(texture, 1);
    MarkAsFresh();
    GetNode()->SetActive(true);
}

MemberTable const& NativeAdBanner::Members()
{
    static auto const table = MemberTable::Of<NativeAdBanner, NativeAdBase>({});
    return table;
}

static auto const Registered = Stage::ComponentType::Add<NativeAdBanner>("NativeAdBanner");

}
