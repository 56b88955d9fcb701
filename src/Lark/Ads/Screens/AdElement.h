#pragma once

#include <optional>
#include <string>

#include "Lark/Ads/Model/AdSpot.h"
#include "Lark/Ads/Model/PlacementLark.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Button;
class LayoutElement;

}

namespace Lark::Ads {

struct SponsorOptions {
    bool FitByWidth = true; // The height follows from the width and the picture's shape.
    Analytics::AnalyticsService::Properties ExtraProps; // For the event that says it was shown.
};

// A sponsor's picture: UI/Ads/AdElement. It hides itself when there is none.
class AdElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The golfer's sponsor for the placement. None means the template's placement.
    bool TryShow(PlacementLark placement = PlacementLark::None, SponsorOptions const& options = {});
    // The sponsor of a game or a post, which golfers with HideAds see too.
    bool TryShowAdFile(PlacementLark placement, std::optional<AdFile> const& ad, SponsorOptions const& options = {});

    void TrackImpression() const; // Tells the sponsor that it was seen, at every call.
    void OnClick_OpenAd();

private:
    PlacementLark _placement = PlacementLark::None;
    Handle<Media::MediaCacheImage> _image;
    Handle<Stage::LayoutElement> _layoutElement;
    Handle<Stage::Button> _button;
    float _margin = 20;
    float _heightPadding = 20;
    std::string _analyticsEvent; // Logged on a tap.

    std::optional<AdFile> _ad; // While one is shown.
};

// A row of a list with an AdElement: UI/Ads/AdBannerRow.
class AdBannerListElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void TryShow(PlacementLark placement, bool fitByWidth = true); // Hides the row when there is nothing to show.
    void Setup(PlacementLark placement, bool fitByWidth = true); // For a list that has decided to show it.

private:
    Handle<AdElement> _adElement;
};

// The logo of a format's sponsor on the leaderboard: UI/Ads/LeaderboardLogo.
class GameLeaderboardViewportAd final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(int formatId);
    void Clear();

private:
    Handle<Media::MediaCacheImage> _adImage;
};

}
