#pragma once

#include "Lark/Maps/Screens/CustomMarkerSystem.h"

namespace Lark::Maps {

// The shot that is being measured, on the map: its two markers, the line between them, and the camera on them.
class MeasuredShotLine final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The start stands under a picture that is fixed to the screen; the golfer places it by moving the map.
    void PlaceStart(Stage::Vec2 start, Stage::Vec2 green);
    void FixStart();
    void AddEnd(Stage::Vec2 position);
    void Clear();

    Stage::Vec2 Start() const { return _startMarker->Position; }
    CustomMarker* End() const { return _endMarker.get(); } // Null before AddEnd.
    double Metres() const; // 0 without an end.

    enum class EndLook { FollowsGolfer, Draggable, Finished };
    void SetEndLook(EndLook look);

    void ZoomToEnd() const;
    void ZoomToShot() const;

    Event<> OnChanged;
    Event<> OnEndDragged;

private:
    void Frame(Stage::Vec2 position, Stage::Node const& spot, float zoomOffset) const;
    void FollowAnchor();
    void UpdateLine();

    Handle<Stage::Node> _startMarkerPlaceholder; // Also where the end stands while the camera follows it.
    Handle<Stage::Node> _zoomTarget; // Where the middle of a finished shot stands.
    Handle<Stage::Node> _targetLine; // A template.
    Stage::SpritePtr _startSprite;
    Stage::SpritePtr _targetGPSSprite;
    Stage::SpritePtr _targetSprite;
    Stage::SpritePtr _targetEndSprite;
    Stage::SpritePtr _animatedMarker;
    int _fixedZoomOnHoleOpen = 18;
    float _lineMinLength = 0; // Metres.
    float _lineMaxLength = 0;

    CustomMarkerPtr _startMarker;
    CustomMarkerPtr _endMarker;
    Handle<Stage::Node> _line;
    Stage::Vec2 _green;
    Subscription _placing;
    Subscriptions _measuring;
};

}
