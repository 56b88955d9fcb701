/*
 * Polls tracked nodes and runs a callback once a node has stayed visible for long enough. Tracking
 * stores an entry in the map and starts a loop that holds the entry weakly, so the loop ends when
 * the entry or the whole tracker is gone. Each round measures the part of the node inside the
 * screen.
 */
#include "Lark/Ads/Services/ViewableImpressionTracker.h"

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"

namespace Lark::Ads {

using namespace Stage;

namespace {

constexpr int CheckIntervalMs = 200;

bool IsDrawn(Node const& panel)
{
    for (auto node = &panel; node; node = node->Parent()) {
        if (auto const canvas = node->GetComponent<Canvas>(); canvas && !canvas->IsEnabled())
            return false;
    }
    return panel.IsActiveInHierarchy();
}

}

void ViewableImpressionTracker::TrackAdCreative(
    std::string const& key, Node* adCreative, AdTrackingConfig config, std::function<void()> onViewed)
{
    if (!adCreative || key.empty() || _tracked.contains(key))
        return;
    _tracked[key] = std::make_shared<TrackedAdData>(TrackedAdData{adCreative, config, std::move(onViewed)});
    TaskUtils::Forget(Sample(key, _tracked[key]));
}

Task<> ViewableImpressionTracker::Sample(std::string key, std::weak_ptr<TrackedAdData> entry)
{
    int visibleMs = 0;
    // The weak pointer belongs to one entry, not to the key. Stopping a key and tracking it again
    // therefore can't revive the old loop.
    while (auto ad = entry.lock()) {
        if (!ad->AdCreative) {
            _tracked.erase(key);
            co_return;
        }
        bool const isVisible = GetVisiblePercentage(*ad->AdCreative.Get()) >= ad->Config.RequiredVisibilityPercentage;
        // One sample below the limit sets the time back to 0. For 2 seconds it takes ten visible
        // samples in a row, 10 * 200 = 2000.
        visibleMs = isVisible ? visibleMs + CheckIntervalMs : 0;
        if (isVisible && float(visibleMs) >= ad->Config.RequiredVisibleDuration * 1000) {
            // Erased before the callback, so that the callback can track the same key again. The
            // local pointer keeps the data alive meanwhile.
            _tracked.erase(key);
            ad->OnViewed();
            co_return;
        }
        ad.reset(); // Only the map keeps it alive during the wait.
        co_await MainLoop::Delay(CheckIntervalMs);
    }
}

float ViewableImpressionTracker::GetVisiblePercentage(Node const& panel)
{
    Rect const rect = panel.WorldRect();
    float const area = rect.Width * rect.Height;
    if (area <= 0 || !IsDrawn(panel))
        return 0;
    auto const& screen = panel.GetScene().Screen();
    // A 200 by 100 picture with its left half off the screen gives 100 * 100 / 20000 * 100 = 50.
    Rect const visible = Rect::Intersection(rect, {0, 0, float(screen.Width), float(screen.Height)});
    return visible.Width * visible.Height / area * 100;
}

}
