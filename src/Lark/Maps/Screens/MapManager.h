#pragma once

#include <memory>
#include <string_view>

#include "Core/Event.h"
#include "Lark/Maps/Screens/CourseMarkerGenerator.h"
#include "Lark/Maps/Screens/GPSTileSetControl.h"
#include "Lark/Maps/Screens/MapMarkerSystem.h"
#include "Lark/Maps/Screens/SlippyMap.h"
#include "Lark/Maps/Services/TileService.h"
#include "Stage/Color.h"

namespace Lark::Stage {

class Canvas;
class Graphic;

}

namespace Lark::Maps {

class MapCameraOrbitController;
class ShotPlanner;

// The application's one map, with its markers. It lies behind all views, so a view that shows it has no background of
// its own. See docs/maps.md.
class MapManager final : public Stage::Component {
public:
    static MemberTable const& Members();

    static MapManager& Instance(); // Made at first use.

    struct Options {
        Stage::Vec2 MapSize{2560, 2560}; // How much of a tilted map is drawn.
        Stage::Vec2 Target;
        float Zoom = 0;
        bool ResetMarkers = true;
        bool LockPan = false; // North stays up.
        bool LockTilt = true;
        bool SkipTargeting = false; // The map stays where it was.
        bool ShowsUser = true; // A dot at the device's position, while that is known.
        Stage::Node* Focus = nullptr; // See SlippyMap::SetFocus.
    };
    void ShowMap(std::string_view mapType, Options const& options);
    void HideMap(bool onlyCamera); // With onlyCamera the map stays enabled, and only its picture goes.
    bool CheckIfMapIsActive(std::string_view mapType) const;

    void TryGenerateMarkers(CourseMarkerGenerator::Query query);

    SlippyMap& Map() const { return *_map; }
    GPSTileSetControl& Control() const { return *_tileSetControl; }
    MapCameraOrbitController& CameraOrbit() const { return *_orbit; }
    CourseMarkerGenerator& MarkerGenerator() const { return *_courseMarkerGenerator; }
    Maps::ShotPlanner& ShotPlanner() const;

    Event<> OnMapUpdate; // Once in every frame in which the map or a marker has moved.
    Event<> OnPositionChange;

protected:
    void OnCreate() override;

private:
    void EnableMap();
    void ShowUser();

    Handle<Stage::Canvas> _mapCamera;
    Handle<Stage::Graphic> _ground; // Shows where there are no tiles.
    Handle<SlippyMap> _map;
    Handle<GPSTileSetControl> _tileSetControl;
    Handle<MapCameraOrbitController> _orbit;
    Handle<CourseMarkerGenerator> _courseMarkerGenerator;
    Handle<Maps::ShotPlanner> _shotPlaner;
    Handle<MapMarkerSystem> _markerSystem;
    Handle<Stage::Node> _userTemplate;
    Stage::Color _satelliteColor;
    Stage::Color _terrainColor;

    std::unique_ptr<MapMarkerSystem::MarkerSet> _user;
    Subscription _locations;
    Subscriptions _mapEvents;

    static inline Handle<MapManager> _instance;
};

}
