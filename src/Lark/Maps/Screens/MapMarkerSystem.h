#pragma once

#include <memory>
#include <vector>

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Maps {

class SlippyMap;

// Keeps sets of plain markers at their places on the map. They become children of its node.
class MapMarkerSystem final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Markers that look alike. They leave the map when the set is destroyed.
    class MarkerSet {
    public:
        MarkerSet(MapMarkerSystem& system, Stage::Node const* visualTemplate);
        ~MarkerSet();
        MarkerSet(MarkerSet const&) = delete;
        MarkerSet& operator=(MarkerSet const&) = delete;

        void AddMarker(Stage::Vec2 position);
        void SetActive(bool isActive);

    private:
        struct Marker {
            Stage::Vec2 Position;
            Handle<Stage::Node> Visual;
        };

        void UpdateMarkers() const;

        Handle<MapMarkerSystem> _system;
        Stage::Node const* _visualTemplate;
        std::vector<Marker> _markers;
        Subscription _mapUpdates;
    };

    std::unique_ptr<MarkerSet> CreateMarkerSet(Stage::Node const* visualTemplate);

private:
    Handle<SlippyMap> _map;
};

}
