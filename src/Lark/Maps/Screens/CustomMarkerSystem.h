#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/Geometry.h"

namespace Lark::Stage {

class Image;

}

// Single points on the map: the tee, the green, the target that the user drags.
namespace Lark::Maps {

class VisualCustomMarker;

class CustomMarker {
public:
    // Without an id it gets a random one.
    explicit CustomMarker(Stage::Vec2 position, std::string id = {}, Stage::SpritePtr sprite = {},
        Stage::SpritePtr animated = {}, bool isDraggable = false);

    void MoveTo(Stage::Vec2 position);
    void SetVisible(bool isVisible); // A hidden one can't be dragged. It must have its visual.

    std::string markerId;
    Stage::Vec2 Position; // Longitude and latitude. Change it with MoveTo.
    Stage::SpritePtr sprite; // Defaults to that of the template.
    Stage::SpritePtr animated;
    bool draggable = false;
    Event<CustomMarker&> OnPositionChanged; // Whoever has moved it.
    Event<CustomMarker&> OnDrag; // After that, when it was the golfer.

    Handle<VisualCustomMarker> visualMarker; // Made by the first update.
};
using CustomMarkerPtr = std::shared_ptr<CustomMarker>;

// What shows a marker above the map.
class VisualCustomMarker : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(std::string id, Stage::SpritePtr sprite, Stage::SpritePtr animated);

    std::string markerId;

protected:
    Handle<Stage::Image> image;

private:
    Stage::SpritePtr defaultSprite;
    Handle<Stage::Image> _animImage;
};

// Keeps the markers and their visuals. The component lies on the layer above the map; markers can be added before there is
// one. The map calls UpdateMarkers each time that it has moved.
class CustomMarkerSystem : public Stage::Component {
public:
    static MemberTable const& Members();

    static CustomMarkerPtr AddMarker(CustomMarkerPtr marker);
    static void RemoveMarker(CustomMarkerPtr const& marker);
    static void RemoveAllMarkers();
    static CustomMarkerPtr GetMarker(std::string_view markerId); // The first one with that id, or null.
    static void SetMarkerPosition(Stage::Vec2 position, std::string_view markerId);
    static void UpdateMarkers();
    static void UpdateMarker(CustomMarker& marker); // Shows it where it stands now.

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Handle<Stage::Node> _visualMarkerParent; // Defaults to this node.

    static inline Handle<CustomMarkerSystem> _instance;
    static inline std::vector<CustomMarkerPtr> _markers;
};

}
