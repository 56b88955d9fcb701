/*
 * Decides what fills the corner of the top bar and handles ads that arrive late. InitAd tries the
 * sponsor, then the fallback logo for those who get no ads, then the ad of the open view.
 * _wantedUnit ties a pending request to the latest InitAd that got past its first checks.
 */
#include "Lark/Ads/Screens/TopBarAdController.h"

#include "Core/TypeName.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Screens/NativeAdImage.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Ads {

using Shell::RouteViewController;

namespace {

// Null if the open view isn't one with a corner ad.
ICornerAdView const* OpenRoundView() { return dynamic_cast<ICornerAdView const*>(RouteViewController::CurrentView()); }

}

void TopBarAdController::InitAd(Game::GameEvent const* game, bool isRvbLeaderboardView)
{
    if (!game || !RouteViewController::CurrentView())
        return;
    // The paths below that want no ad leave it at None, so a late answer to a former call is
    // dropped.
    _wantedUnit = InHouseAdUnit::None;
    auto const view = OpenRoundView();
    // The sponsor comes first in the condition, so it is tried in views without a corner ad too.
    if (TryShowSponsor(*game) || !view) {
        Ad->GetNode()->SetActive(false);
        return;
    }
    auto const user = Shell::SignedInUser();
    if (game->Competition.IsActive() || Game::TournamentUtils::IsBusinessTournament(game) || (user && user->HideAds)) {
        Ad->DisplayFallbackTexture(isRvbLeaderboardView);
        return;
    }
    auto const unit = _wantedUnit = view->CornerAdUnit();
    // Runs only if HasAd has to start a request. If InitAd has meanwhile asked for another unit,
    // the units differ and this answer is ignored.
    auto const onLoaded = [self = Handle<TopBarAdController>(this), unit](CachedAdPtr const& ad) {
        if (self && ad && self->_wantedUnit == unit)
            self->DisplayAd(unit);
    };
    if (Services::Need<AdManager>().HasAd(unit, /*fetchIfNotFound=*/true, onLoaded))
        DisplayAd(unit);
    else
        Ad->DisplayFallbackTexture(isRvbLeaderboardView);
}

// The game's own logo file wins over the general placement. InitAd has checked that there is a
// current view, which is dereferenced below.
bool TopBarAdController::TryShowSponsor(Game::GameEvent const& game)
{
    constexpr auto OwnLogo = PlacementLark::appSponsorLogo;
    if (_sponsorElement->TryShowAdFile(OwnLogo, game.GetSponsorAd(EnumText(OwnLogo))))
        return true;
    auto const& view = *RouteViewController::CurrentView();
    return _sponsorElement->TryShow(
        PlacementLark::GameviewTopBarIcon, {.ExtraProps = {{"view", TypeName(typeid(view))}}});
}

void TopBarAdController::DisplayAd(InHouseAdUnit unit)
{
    // Asked again, because the golfer may have left the round while the ad was loading. Then the
    // ad stays unused in the cache.
    Ad->GetNode()->SetActive(OpenRoundView() != nullptr);
    if (OpenRoundView())
        Ad->Initialize(unit);
}

void TopBarAdController::ToggleAd(bool isEnabled, bool isContestDriven)
{
    // A sponsor that is showing keeps the ad hidden even when isEnabled is true. A contest outside
    // a round's views changes nothing.
    if (!isContestDriven || OpenRoundView())
        Ad->GetNode()->SetActive(isEnabled && !_sponsorElement->GetNode()->IsSelfActive());
}

MemberTable const& TopBarAdController::Members()
{
    static auto const table = MemberTable::Of<TopBarAdController>({
        Field<&TopBarAdController::_sponsorElement>(),
        Field<&TopBarAdController::Ad>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TopBarAdController>("TopBarAdController");

}
