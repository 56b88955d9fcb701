/*
 * Keeps pooled copies of a template at fixed places on the map while it moves. Each set listens to
 * the map's updates and then places its visuals anew; AddMarker only asks for such an update,
 * which gives the new visual its position. A set holds plain pointers to its system and its
 * template, so both have to outlive it.
 */
#include "Lark/Maps/Screens/MapMarkerSystem.h"

#include "Lark/Maps/Screens/SlippyMap.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

// The handler holds the address of this set, which must therefore not move; CreateMarkerSet hands
// it out by unique_ptr.
MapMarkerSystem::MarkerSet::MarkerSet(MapMarkerSystem& system, Node const* visualTemplate)
    : _system(&system),
      _visualTemplate(visualTemplate),
      _mapUpdates(system._map->OnMapUpdated.Add([this] { UpdateMarkers(); }))
{
}

MapMarkerSystem::MarkerSet::~MarkerSet()
{
    // The visuals came from the pool and go back there.
    for (auto const& marker : _markers)
        PoolingSystem::Release(marker.Visual);
}

void MapMarkerSystem::MarkerSet::AddMarker(Vec2 position)
{
    _markers.push_back({position, Handle<Node>(PoolingExtensions::AddChildren(_system->GetNode(), _visualTemplate))});
    _system->_map->RequestUpdate();
}

void MapMarkerSystem::MarkerSet::SetActive(bool isActive)
{
    for (auto const& marker : _markers)
        marker.Visual->SetActive(isActive);
}

void MapMarkerSystem::MarkerSet::UpdateMarkers() const
{
    for (auto const& marker : _markers)
        marker.Visual->SetWorldPosition(_system->_map->ToScreen(Mercator::Of(marker.Position)));
}

std::unique_ptr<MapMarkerSystem::MarkerSet> MapMarkerSystem::CreateMarkerSet(Node const* visualTemplate)
{
    return std::make_unique<MarkerSet>(*this, visualTemplate);
}

MemberTable const& MapMarkerSystem::Members()
{
    static auto const table = MemberTable::Of<MapMarkerSystem>({Field<&MapMarkerSystem::_map>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<MapMarkerSystem>("MapMarkerSystem");

}
