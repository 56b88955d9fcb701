#pragma once

#include <vector>

#include "Lark/Maps/Screens/CustomMarkerSystem.h"

namespace Lark::Maps {

class GreenCircles;
class PlannerSegment;
class SlippyMap;

// Draws the plan for a hole over the map: one to three shots from the golfer or the tee to the green, with their
// lengths. The markers only give the places and take the drags; they have no picture of their own.
class ShotPlanner final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Markers {
        CustomMarkerPtr User; // May be null. This and the accuracy marker aren't drawn at (0, 0).
        CustomMarkerPtr Start;
        CustomMarkerPtr End;
        CustomMarkerPtr Drag; // The target of the first shot.
        CustomMarkerPtr Second;
        CustomMarkerPtr Approx; // The middle of the circle of accuracy.
    };
    void SetMarkers(Markers markers); // Until it is disabled.
    void UpdateMarkers();

    void ToggleUserVisibility(bool trackUser);
    void SetVisible(bool visible);
    bool IsGreenCirclesEnabled() const;
    void SetGreenCircles(bool isOn);
    void OnClick_ToggleGreenCircles();

    float MarkedDistance() const { return _markedDistance; } // Metres along the shots, at the last update.
    Stage::Node* DragPoint() const { return _dragPoint.Get(); }
    Stage::Node* EndPoint() const { return _endPoint.Get(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Stop {
        CustomMarker* Marker;
        Stage::Node* Point;
    };

    bool IsTracking() const;
    std::vector<Stop> PlanStops() const;
    void ShowStops(std::vector<Stop> const& stops);
    void UpdateLines(std::vector<Stop> const& stops);
    void UpdateCircles();
    void Place(Stage::Node& node, CustomMarker const& marker) const;

    Handle<SlippyMap> _map;
    Handle<Stage::Node> _plan; // All that is drawn.
    Handle<Stage::Node> _userPoint;
    Handle<Stage::Node> _startPoint;
    Handle<Stage::Node> _endPoint;
    Handle<Stage::Node> _dragPoint;
    Handle<Stage::Node> _secondPoint;
    Handle<Stage::Node> _approxLocation;
    Handle<GreenCircles> _greenCircles;
    std::vector<Handle<PlannerSegment>> _segments;
    float _midIndicatorCutoffDistance = 100; // Metres. Up to here the green is one shot away.
    float _secondIndicatorCutoffDistance = 200; // From here on it is two shots away from the target.

    Markers _markers;
    bool _forceDisableUserTracking = false;
    bool _visible = true;
    float _markedDistance = 0;
    Subscription _mapUpdates;
};

}
