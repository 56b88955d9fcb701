#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Ads {

// A picture or video of a sponsor.
struct AdFile : Media::MediaFile {
    std::string ClickthroughUrl; // Opened by a tap.
    std::string ClickTrackingUrl; // Requested on a tap; the other tracking URL is requested when the ad is shown.
    std::string ImpressionTrackingUrl;

    static MemberTable const& Members();
};

// What a sponsor shows in one place.
struct AdSpot {
    std::string Placement;
    std::vector<AdFile> Files;

    bool IsValid() const { return !Files.empty(); }

    static MemberTable const& Members();
};

}
