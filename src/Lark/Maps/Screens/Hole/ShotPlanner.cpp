/*
 * Turns the markers' places into a route on the screen and adds up its length. Whatever changes,
 * be it the map, the markers or a switch, leads to UpdateMarkers, which picks the stops, places
 * their points, joins them by segments and then updates the circles. The sum is only as fresh as
 * that call, so whoever moves a marker has to call it before reading MarkedDistance.
 */
#include "Lark/Maps/Screens/Hole/ShotPlanner.h"

#include <algorithm>

#include "Lark/Analytics/Analytics.h"
#include "Lark/Maps/Screens/Hole/GreenCircles.h"
#include "Lark/Maps/Screens/Hole/PlannerSegment.h"
#include "Lark/Maps/Screens/SlippyMap.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

constexpr double MaxDistanceToTrackUser = 15'000; // Metres from the green.
constexpr float AccuracyZoom = 15; // Here a metre of accuracy is drawn as one unit.

}

void ShotPlanner::OnEnable()
{
    _visible = true;
    // Nothing is shown until there are markers, as UpdateMarkers returns early without them.
    _plan->SetActive(false);
    SetGreenCircles(false);
    _mapUpdates = _map->OnMapUpdated.Add([this] { UpdateMarkers(); });
    auto const& settings = Services::Need<Settings::AppSettingsService>();
    // The field's present value is passed as the fallback for a missing setting.
    _midIndicatorCutoffDistance = settings.GetFloat("GPS_MidIndicatorCutoffDistance", _midIndicatorCutoffDistance);
    _secondIndicatorCutoffDistance =
        settings.GetFloat("GPS_SecondIndicatorCutoffDistance", _secondIndicatorCutoffDistance);
}

// The markers are let go here, so after the next enabling nothing is drawn until SetMarkers is
// called again.
void ShotPlanner::OnDisable()
{
    _markers = {};
    _mapUpdates.End();
}

void ShotPlanner::SetMarkers(Markers markers)
{
    _markers = std::move(markers);
    UpdateMarkers();
}

// With false the plan starts at the tee even if the golfer is near. Unlike _visible this isn't
// reset in OnEnable, so it holds until the next call.
void ShotPlanner::ToggleUserVisibility(bool trackUser)
{
    _forceDisableUserTracking = !trackUser;
    UpdateMarkers();
}

void ShotPlanner::SetVisible(bool visible)
{
    _visible = visible;
    UpdateMarkers();
}

// The node's own active flag is the only record of this switch.
bool ShotPlanner::IsGreenCirclesEnabled() const { return _greenCircles->GetNode()->IsSelfActive(); }

void ShotPlanner::SetGreenCircles(bool isOn)
{
    _greenCircles->GetNode()->SetActive(isOn);
    UpdateMarkers();
}

void ShotPlanner::OnClick_ToggleGreenCircles()
{
    SetGreenCircles(!IsGreenCirclesEnabled());
    Analytics::Log("MapDistanceCircles_Toggled", {{"enabled", IsGreenCirclesEnabled()}});
}

void ShotPlanner::UpdateMarkers()
{
    // The end marker stands for the whole set: where it is present the start, target, second and
    // accuracy markers are used without a test, and only the user's may be missing.
    if (!_markers.End)
        return;
    auto const stops = PlanStops();
    // Has to come before UpdateLines, which draws between the points where this has placed them.
    ShowStops(stops);
    // Runs for an empty plan too, which hides the segments and sets the marked distance back to 0.
    UpdateLines(stops);
    _plan->SetActive(!stops.empty());
    if (!stops.empty())
        UpdateCircles();
}

// Beyond the limit the plan starts at the tee. This also covers a user marker left at (0, 0) for
// want of a fix, as that lies much farther from an ordinary green.
bool ShotPlanner::IsTracking() const
{
    return !_forceDisableUserTracking && _markers.User
        && MapDistance(_markers.User->Position, _markers.End->Position) <= MaxDistanceToTrackUser;
}

// The stops come in playing order, from the start to the green. With cutoffs of 100 and 200 m and
// undragged points, 90 m give one shot; 150 m give two, the target being 75 m from the green; 400
// m give three, of 200, 100 and 100 m.
std::vector<ShotPlanner::Stop> ShotPlanner::PlanStops() const
{
    auto const green = _markers.End->Position;
    if (!_visible || !IsKnown(green))
        return {};
    std::vector stops{
        IsTracking() ? Stop{_markers.User.get(), _userPoint.Get()} : Stop{_markers.Start.get(), _startPoint.Get()}};
    if (MapDistance(stops.front().Marker->Position, green) > _midIndicatorCutoffDistance) {
        stops.push_back({_markers.Drag.get(), _dragPoint.Get()});
        if (MapDistance(_markers.Drag->Position, green) >= _secondIndicatorCutoffDistance)
            stops.push_back({_markers.Second.get(), _secondPoint.Get()});
    }
    stops.push_back({_markers.End.get(), _endPoint.Get()});
    return stops;
}

// A point that isn't drawn must not take the drags that are meant for the map.
void ShotPlanner::ShowStops(std::vector<Stop> const& stops)
{
    // The end point isn't listed, since it belongs to every plan that isn't empty and otherwise
    // goes with _plan.
    for (auto const point : {_userPoint.Get(), _startPoint.Get(), _dragPoint.Get(), _secondPoint.Get()})
        point->SetActive(std::ranges::count(stops, point, &Stop::Point) > 0);
    for (auto const marker : {_markers.User.get(), _markers.Drag.get(), _markers.Second.get()}) {
        if (marker)
            marker->SetVisible(std::ranges::count(stops, marker, &Stop::Marker) > 0);
    }
    for (auto const& stop : stops)
        Place(*stop.Point, *stop.Marker);
}

void ShotPlanner::UpdateLines(std::vector<Stop> const& stops)
{
    double total = 0;
    // Segment i joins stops i and i + 1, so three stops use two segments and the rest are hidden.
    // Four stops need three segments in the list, as a shot without one is neither drawn nor
    // counted.
    for (std::size_t i = 0; i < _segments.size(); ++i) {
        _segments[i]->GetNode()->SetActive(i + 1 < stops.size());
        if (i + 1 >= stops.size())
            continue;
        auto const& from = stops[i];
        auto const& to = stops[i + 1];
        auto const metres = MapDistance(from.Marker->Position, to.Marker->Position);
        _segments[i]->Show(*from.Point, *to.Point, metres);
        // Both are references into the same vector, so equal addresses mean the last shot, the
        // only one whose label is moved.
        if (&to == &stops.back())
            _segments[i]->SlideLabelIntoView(*from.Point, *to.Point, _map->FloatZoom());
        total += metres;
    }
    _markedDistance = float(total);
}

void ShotPlanner::UpdateCircles()
{
    auto const& location = Services::Need<LocationService>();
    // A known device position isn't enough: HoleMap moves this marker to (0, 0) to hide the
    // circle.
    _approxLocation->SetActive(location.HasLocation() && IsKnown(_markers.Approx->Position));
    if (_approxLocation->IsSelfActive()) {
        // Each zoom level doubles the size: an accuracy of 20 m at zoom 17 gives 20 * 2^2 = 80
        // units.
        auto const side = location.CurrentAccuracy().Length() * std::exp2(_map->FloatZoom() - AccuracyZoom);
        _approxLocation->SetSize({side, side});
        Place(*_approxLocation, *_markers.Approx);
    }
    if (IsGreenCirclesEnabled()) {
        Place(*_greenCircles->GetNode(), *_markers.End);
        // Set at every update, since the scale changes with the zoom and, in the Mercator
        // projection, with the green's latitude.
        _greenCircles->SetScale(_map->Viewport().UnitsPerMetre(_markers.End->Position.Y));
    }
}

void ShotPlanner::Place(Node& node, CustomMarker const& marker) const
{
    node.SetWorldPosition(_map->ToScreen(Mercator::Of(marker.Position)));
}

MemberTable const& ShotPlanner::Members()
{
    static auto const table = MemberTable::Of<ShotPlanner>({
        Field<&ShotPlanner::_map>(),
        Field<&ShotPlanner::_plan>(),
        Field<&ShotPlanner::_userPoint>(),
        Field<&ShotPlanner::_startPoint>(),
        Field<&ShotPlanner::_endPoint>(),
        Field<&ShotPlanner::_dragPoint>(),
        Field<&ShotPlanner::_secondPoint>(),
        Field<&ShotPlanner::_approxLocation>(),
        Field<&ShotPlanner::_greenCircles>(),
        Field<&ShotPlanner::_segments>(),
        Field<&ShotPlanner::_midIndicatorCutoffDistance>(),
        Field<&ShotPlanner::_secondIndicatorCutoffDistance>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ShotPlanner>("ShotPlanner");

}
