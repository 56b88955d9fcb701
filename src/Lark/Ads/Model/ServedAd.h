#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Core/Record.h"

namespace Lark::Stage {

class Texture;

}

namespace Lark::Ads {

// What the ad server is told about the golfer.
struct AdServingContext {
    std::string UserIdentifier;
    std::string AdUnit;
    std::string UserType;
    std::optional<std::string> Country;
    std::string Language;
    std::string Gender;
    int Age = -1;

    static MemberTable const& Members();
};

struct CreativeContent {
    std::string Url; // Of the picture.
    std::string Header;
    std::string Body;
    std::string ClickThroughUrl;

    static MemberTable const& Members();
};

struct PlacementConfig {
    int WidthPx = 0;
    int HeightPx = 0;
    bool IsClickable = false;
    bool AllowsTextContent = false;

    static MemberTable const& Members();
};

// One serving of an ad.
struct ServeAdResponse {
    std::string AdRequestId;
    CreativeContent Creative;
    PlacementConfig Placement;

    // The keys under which the two kinds of impression are tracked.
    std::string AdRequestImpressionId() const { return AdRequestId + "_impression"; }
    std::string AdRequestViewableImpressionId() const { return AdRequestId + "_viewable"; }

    static MemberTable const& Members();
};

// A served ad with its picture. It is reported once of each kind, however many elements show it.
struct CachedAd {
    ServeAdResponse const AdData;
    std::shared_ptr<Stage::Texture> MainTexture; // Null for an ad without a picture.
    bool IsImpressionRegistered = false;
    bool IsViewableImpressionRegistered = false;
};
using CachedAdPtr = std::shared_ptr<CachedAd>;

}
