#pragma once

#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Stage/Component.h"

namespace Lark::Game {

class GameEvent;

}

namespace Lark::Ads {

class AdElement;
class NativeAdImage;

// A view of a round that has an ad in the corner of its top bar: score entry, leaderboard, feed and information.
class ICornerAdView {
public:
    virtual ~ICornerAdView() = default;
    virtual InHouseAdUnit CornerAdUnit() const = 0;
};

// The corner of a game's top bar: UI/Ads/TopBarAd. It shows the game's sponsor, else the golfer's, else the ad for the
// open view, else Lark's logo.
class TopBarAdController final : public Stage::Component {
public:
    static MemberTable const& Members();

    void InitAd(Game::GameEvent const* game, bool isRvbLeaderboardView);
    void ToggleAd(bool isEnabled, bool isContestDriven); // A contest only does so in the views of a round.

private:
    bool TryShowSponsor(Game::GameEvent const& game);
    void DisplayAd(InHouseAdUnit unit);

    Handle<AdElement> _sponsorElement;
    Handle<NativeAdImage> Ad;
    InHouseAdUnit _wantedUnit = InHouseAdUnit::None; // Of the latest InitAd, if that has room for an ad.
};

}
