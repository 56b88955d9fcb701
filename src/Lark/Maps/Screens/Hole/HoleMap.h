#pragma once

#include <optional>

#include "Lark/Courses/Model/Course.h"
#include "Lark/Maps/Screens/Hole/ShotPlanner.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Maps {

// What the maps of a hole share, before and during a round: the plan's points, the camera, the planned distance and
// the reset button. Its node is the part of the view in which the hole is framed.
//
// Until the golfer drags them, the target lies halfway to the green, and the second point halfway from there.
class HoleMap final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open(Geolocation coursePosition);
    void Close();

    void SetHole(Courses::CourseHole const& hole); // Forgets what the golfer has dragged.
    bool HasHole() const; // With a tee and a green.
    Stage::Vec2 Tee() const { return _markers.Start->Position; }
    Stage::Vec2 Green() const { return _markers.End->Position; }

    // The device's position while it is near the hole; nullopt otherwise.
    void SetFix(std::optional<Stage::Vec2> fix);
    void ZoomToHole(); // From the golfer or the tee to the green, or on the green alone while it has its circles.
    void HideResetButton(); // Until the golfer next moves a point or the map.
    void SetLocked(bool isLocked); // Against the golfer's fingers.

private:
    Stage::Vec2 Base() const;
    void UpdatePlan();
    float ZoomToCircles() const;
    float ZoomToFill(Stage::Vec2 center, float heading, float zoom) const;
    void OnMarkerDrag(bool& isAdjusted);

    Handle<Stage::Node> _resetButton;
    Handle<Stage::Label> _distanceText;
    Handle<Stage::Label> _unitsText;
    Handle<Stage::Node> _noGpsNotice;
    int _maxZoom = 19;
    int _minZoom = 15;
    int _fixedZoomOnHoleOpen = 16;

    ShotPlanner::Markers _markers;
    std::optional<Stage::Vec2> _fix;
    bool _userMarkerManuallyAdjusted = false;
    bool _dragMarkerManuallyAdjusted = false;
    bool _secondMarkerManuallyAdjusted = false;
    Subscriptions _whileOpen;
};

// "371m", or "-" for a hole without positions.
std::string HoleLengthText(Courses::CourseHole const& hole);

}
