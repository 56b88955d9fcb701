/*
 * Gives all views access to one shared map and sets it up anew for each. ShowMap switches on the
 * camera and the map, sets back what the last view may have changed and then applies the options;
 * HideMap switches off the camera alone or the map too. Whatever a view wants beyond the options,
 * such as its own zoom range, markers or a lock on the control, has to follow ShowMap.
 */
#include "Lark/Maps/Screens/MapManager.h"

#include "Lark/Maps/Screens/CustomMarkerSystem.h"
#include "Lark/Maps/Screens/Hole/ShotPlanner.h"
#include "Lark/Maps/Screens/MapCameraOrbitController.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Maps {

using namespace Stage;

MapManager& MapManager::Instance()
{
    if (!_instance) {
        _instance = Handle<MapManager>(Templates::Instantiate<MapManager>("MapManager", nullptr));
        _instance->GetNode()->SetName("MapManager (Singleton)");
    }
    return *_instance;
}

void MapManager::OnCreate()
{
    _mapEvents += _map->OnMapUpdated.Add([this] { OnMapUpdate(); });
    _mapEvents += _map->OnChangePosition.Add([this] {
        // Goes before the event, so that its listeners find the markers already updated.
        CustomMarkerSystem::UpdateMarkers();
        OnPositionChange();
    });
}

// In front of the method's name this still means the class. Within MapManager the method hides it,
// hence Maps::ShotPlanner in the header.
ShotPlanner& MapManager::ShotPlanner() const { return *_shotPlaner; }

void MapManager::ShowMap(std::string_view mapType, Options const& options)
{
    _mapCamera->SetEnabled(true);
    EnableMap();
    if (options.ResetMarkers) {
        CustomMarkerSystem::RemoveAllMarkers();
        _courseMarkerGenerator->RemoveAll();
    }
    _tileSetControl->Stop();
    _tileSetControl->AllowUserControl = true;
    _orbit->SetLocks({.LockPan = options.LockPan, .LockTilt = options.LockTilt});
    _ground->SetColor(mapType == MapTypes::Satellite ? _satelliteColor : _terrainColor);
    _map->SetMapType(mapType);
    _map->SetFocus(options.Focus);

    // Copied only after SetLocks, which writes tilt and heading to the same viewport; an earlier
    // copy would bring the old ones back.
    auto viewport = _map->Viewport();
    viewport.Reach = options.MapSize.Y;
    if (!options.SkipTargeting) {
        viewport.Center = Mercator::Of(options.Target);
        viewport.Zoom = options.Zoom;
    }
    _map->SetViewport(viewport);

    // The last view's dot and its subscription go in any case, so a view with ShowsUser off
    // doesn't inherit them.
    _user.reset();
    _locations.End();
    if (auto const location = Services::Get<LocationService>(); location && options.ShowsUser) {
        _locations = location->OnLocationChanged.Add([this](auto const&) { ShowUser(); });
        // A position that is already known gets its dot now, not only at the next change.
        if (location->HasLocation())
            ShowUser();
    }
}

// Runs at each change of location. Assigning the new set destroys the old one, whose destructor
// releases its dot, so there is never more than one left.
void MapManager::ShowUser()
{
    _user = _markerSystem->CreateMarkerSet(_userTemplate.Get());
    _user->AddMarker(Services::Need<LocationService>().CurrentLocation().LocationVector);
}

void MapManager::EnableMap()
{
    _map->GetNode()->SetActive(true);
    _map->SetZoomRange();
}

void MapManager::HideMap(bool onlyCamera)
{
    _mapCamera->SetEnabled(false);
    // With onlyCamera the location subscription goes on as well, so the dot keeps up while the map
    // is out of sight.
    if (onlyCamera)
        return;
    _locations.End();
    _map->GetNode()->SetActive(false);
}

bool MapManager::CheckIfMapIsActive(std::string_view mapType) const
{
    return _map->IsActiveAndEnabled() && _map->MapType() == mapType;
}

// Enables the map but not its camera, so this alone doesn't bring it into sight. EnableMap also
// sets the zoom range back.
void MapManager::TryGenerateMarkers(CourseMarkerGenerator::Query query)
{
    EnableMap();
    _courseMarkerGenerator->TryGenerateMarkers(std::move(query));
}

MemberTable const& MapManager::Members()
{
    static auto const table = MemberTable::Of<MapManager>({
        Field<&MapManager::_mapCamera>(),
        Field<&MapManager::_ground>(),
        Field<&MapManager::_map>(),
        Field<&MapManager::_tileSetControl>(),
        Field<&MapManager::_orbit>(),
        Field<&MapManager::_courseMarkerGenerator>(),
        Field<&MapManager::_shotPlaner>(),
        Field<&MapManager::_markerSystem>(),
        Field<&MapManager::_userTemplate>(),
        Field<&MapManager::_satelliteColor>(),
        Field<&MapManager::_terrainColor>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MapManager>("MapManager");

}
