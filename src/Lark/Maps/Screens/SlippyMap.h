#pragma once

#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Lark/Maps/Model/MapViewport.h"
#include "Stage/Component.h"

namespace Lark::Maps {

class TileLayer;

// A map that fills its node. It knows what is shown where; GPSTileSetControl moves it. Changes are collected, and drawn
// once in the frame.
class SlippyMap final : public Stage::Component {
public:
    static constexpr float MinZoom = 1;
    static constexpr float MaxZoom = 20.999f;

    static MemberTable const& Members();

    MapViewport const& Viewport() const { return _viewport; }
    void SetViewport(MapViewport viewport); // Keeps the zoom in its range and the centre in the world.
    Stage::Vec2 Center() const { return _viewport.Center.Position(); }
    float FloatZoom() const { return float(_viewport.Zoom); }
    int Zoom() const { return int(_viewport.Zoom); }
    void SetPositionAndZoom(Mercator const& center, double zoom);
    void SetZoomRange(float lowest = MinZoom, float highest = MaxZoom);
    double ClampZoom(double zoom) const;

    // The centre is drawn in the middle of this node, such as the part of a screen that no panel covers. Null for the
    // middle of the map.
    void SetFocus(Stage::Node* area);

    std::string const& MapType() const { return _mapType; }
    void SetMapType(std::string_view mapType);

    Stage::Vec2 ToScreen(Mercator const& point) const; // Of its nearest copy, in pixels.
    Stage::Vec2 ToView(Stage::Vec2 screenPosition) const;

    void RequestUpdate() { _needsUpdate = true; } // Raises OnMapUpdated in this frame; the tiles stay as they are.

    Event<> OnChangePosition; // At once, also for a zoom or a turn.
    Event<> OnMapUpdated;
    Event<> OnAllTilesLoaded; // After every move or new map type, once nothing loads. Failed tiles count as loaded.

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    void FollowFocus();
    void PlaceNotice();

    Handle<TileLayer> _tiles;
    Handle<Stage::Node> _unavailableNotice;

    MapViewport _viewport;
    float _lowestZoom = MinZoom;
    float _highestZoom = MaxZoom;
    std::string _mapType;
    Handle<Stage::Node> _focus;
    Stage::Vec2 _localCenter;
    float _usualNoticeY = 0;
    bool _hasMoved = true;
    bool _needsUpdate = true;
    bool _awaitsTiles = false;
    Subscription _tileChanges;
};

}
