#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Stage/Node.h"

namespace Lark::Ads {

struct AdTrackingConfig {
    float RequiredVisibilityPercentage = 50; // Of the picture's area.
    float RequiredVisibleDuration = 2; // Seconds without a break.
};

// Finds out when enough of an ad has been on the screen for long enough. It looks five times a second.
class ViewableImpressionTracker final : public IAppService, public Trackable {
public:
    // Calls back once, unless it is stopped or the node is destroyed. Does nothing for a key that is being tracked.
    void TrackAdCreative(
        std::string const& key, Stage::Node* adCreative, AdTrackingConfig config, std::function<void()> onViewed);
    void StopTrackingAdCreative(std::string const& key) { _tracked.erase(key); }

    // How much of the node lies inside the screen, from 0 to 100. It is 0 while the node isn't drawn.
    static float GetVisiblePercentage(Stage::Node const& panel);

private:
    struct TrackedAdData {
        Handle<Stage::Node> AdCreative;
        AdTrackingConfig Config;
        std::function<void()> OnViewed;
    };

    Task<> Sample(std::string key, std::weak_ptr<TrackedAdData> entry);

    std::map<std::string, std::shared_ptr<TrackedAdData>> _tracked; // Removing an entry ends its sampling.
};

}
