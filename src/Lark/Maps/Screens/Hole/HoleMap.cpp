/*
 * Frames one hole on the shared map and keeps the markers from which the shot planner draws its
 * plan. Open makes the markers and hands them to the planner, SetHole puts the tee and the green
 * in place, and SetFix and the golfer's drags move the rest. Each of these changes ends in
 * UpdatePlan, which moves the undragged points, lets the planner measure and writes the distance.
 * Open has to come before SetHole and SetFix, as these use the markers without a test. A marker at
 * (0, 0) stands for a position that isn't known.
 */
#include "Lark/Maps/Screens/Hole/HoleMap.h"

#include <algorithm>
#include <cmath>

#include "Lark/Maps/Screens/DraggableSprite.h"
#include "Lark/Maps/Screens/Hole/GreenCircles.h"
#include "Lark/Maps/Screens/MapCameraOrbitController.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Lark/Shell/UserUnits.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

enum class Grip { None, Draggable };

// The planner draws it; its own picture is clear, and as large as a finger needs.
CustomMarkerPtr AddMarker(std::string id, Grip grip = Grip::None)
{
    auto const clear = std::make_shared<Sprite const>(
        Sprite{.Texture = std::make_shared<Texture>(1, 1, std::vector<uint32_t>{0}), .Size = {140, 140}});
    auto const marker = CustomMarkerSystem::AddMarker(
        std::make_shared<CustomMarker>(Vec2(), std::move(id), clear, nullptr, grip == Grip::Draggable));
    CustomMarkerSystem::UpdateMarker(*marker);
    return marker;
}

}

void HoleMap::Open(Geolocation coursePosition)
{
    auto& host = MapManager::Instance();
    host.ShowMap(MapTypes::Satellite,
        {.Target = coursePosition.AsVector2(), .Zoom = float(_minZoom), .ShowsUser = false, .Focus = GetNode()});
    // ShowMap calls SetZoomRange without arguments by way of EnableMap, so the limits for a hole
    // have to follow it.
    host.Map().SetZoomRange(float(_minZoom), float(_maxZoom));

    // ShowMap has just removed all markers, as ResetMarkers is left at true; made any earlier,
    // these would be gone again.
    _markers = {.User = AddMarker("UserMarker", Grip::Draggable),
        .Start = AddMarker("StartMarker"),
        .End = AddMarker("EndMarker"),
        .Drag = AddMarker("TargetMarker", Grip::Draggable),
        .Second = AddMarker("SecondMarker", Grip::Draggable),
        .Approx = AddMarker("ApproxLocationMarker")};
    _fix.reset();
    // Enabled before it gets the markers: OnEnable turns the circles off and reads the cutoff
    // distances by which SetMarkers then plans.
    host.ShotPlanner().GetNode()->SetActive(true);
    host.ShotPlanner().SetMarkers(_markers);

    // Without this, a second Open with no Close between would leave the old handlers beside the
    // new ones.
    _whileOpen.Clear();
    _whileOpen += _markers.User->OnDrag.Add([this](auto&) { OnMarkerDrag(_userMarkerManuallyAdjusted); });
    _whileOpen += _markers.Drag->OnDrag.Add([this](auto&) { OnMarkerDrag(_dragMarkerManuallyAdjusted); });
    _whileOpen += _markers.Second->OnDrag.Add([this](auto&) { OnMarkerDrag(_secondMarkerManuallyAdjusted); });
    // Moving the map and turning its camera both bring up the button, but only if there is a hole
    // to go back to.
    for (auto const movement : {&host.Control().OnMapDrag, &host.CameraOrbit().OnChangedByInput})
        _whileOpen += movement->Add([this] { _resetButton->SetActive(HasHole()); });
}

void HoleMap::Close()
{
    // The end marker tells whether the map is open. A Close too many thus can't hide the map while
    // another view shows it.
    if (!_markers.End)
        return;
    _whileOpen.Clear();
    _markers = {};
    CustomMarkerSystem::RemoveAllMarkers();
    MapManager::Instance().ShotPlanner().GetNode()->SetActive(false);
    MapManager::Instance().HideMap(/*onlyCamera=*/false);
}

void HoleMap::SetHole(Courses::CourseHole const& hole)
{
    auto ends = hole.FairwayGps.value_or(FairwayGPS());
    // A plan needs both ends, so if one is invalid both are dropped. HasHole can then answer for
    // the two by testing the green alone.
    if (!ends.Teebox.IsValid() || !ends.Green.IsValid())
        ends = {};
    if (_userMarkerManuallyAdjusted)
        _markers.User->MoveTo({});
    // Cleared before SetFix, which leaves a dragged user marker where it is and, through
    // UpdatePlan, places the other two points only while their flags are false.
    _userMarkerManuallyAdjusted = _dragMarkerManuallyAdjusted = _secondMarkerManuallyAdjusted = false;
    _markers.Start->MoveTo(ends.Teebox.AsVector2());
    _markers.End->MoveTo(ends.Green.AsVector2());
    _noGpsNotice->SetActive(!HasHole());
    SetFix(std::nullopt);
}

bool HoleMap::HasHole() const { return _markers.End && IsKnown(Green()); }

void HoleMap::SetFix(std::optional<Vec2> fix)
{
    _fix = fix;
    if (!_userMarkerManuallyAdjusted)
        _markers.User->MoveTo(fix.value_or(Vec2())); // Without one the plan starts at the tee.
    UpdatePlan();
}

// A dragged user marker counts even without a fix, since its place is then the golfer's own
// choice.
Vec2 HoleMap::Base() const { return _fix || _userMarkerManuallyAdjusted ? _markers.User->Position : Tee(); }

// The flag belongs to the marker that was dragged. It has to be set before UpdatePlan, which would
// otherwise move the target or the second point straight back to its midpoint.
void HoleMap::OnMarkerDrag(bool& isAdjusted)
{
    isAdjusted = true;
    _resetButton->SetActive(true);
    UpdatePlan();
}

void HoleMap::UpdatePlan()
{
    // The circle of accuracy belongs to the measured position, so it goes to (0, 0), where it
    // isn't drawn, once the golfer has moved the user marker.
    _markers.Approx->MoveTo(_userMarkerManuallyAdjusted ? Vec2() : _fix.value_or(Vec2()));
    if (!_dragMarkerManuallyAdjusted)
        _markers.Drag->MoveTo(Midpoint(Base(), Green()));
    // Comes after the target, from whose new place it is reckoned. With 400 m to the green the
    // target lies at 200 m and this point at 300 m.
    if (!_secondMarkerManuallyAdjusted)
        _markers.Second->MoveTo(Midpoint(_markers.Drag->Position, Green()));

    auto& planner = MapManager::Instance().ShotPlanner();
    // MarkedDistance only repeats the sum of the last update, so the planner has to run after the
    // moves and before the reading.
    planner.UpdateMarkers();
    float const metres =
        std::round(planner.MarkedDistance()); // Whole ones, as everywhere, so that the yards agree too.
    // Without a hole the planner has no stops and its sum is 0, which gives the dash and no unit.
    _distanceText->SetText(metres > 0 ? MapUtils::DistanceText(metres) : "-");
    _unitsText->SetText(metres > 0 ? MapUtils::UnitText(metres) : "");
}

void HoleMap::ZoomToHole()
{
    if (!HasHole())
        return;
    auto& host = MapManager::Instance();
    bool const zoomToGreen = host.ShotPlanner().IsGreenCirclesEnabled();
    auto const center = zoomToGreen ? Green() : Midpoint(Base(), Green());
    auto const heading = MapUtils::GetCameraRotation(Base(), Green());
    auto const step = float(_fixedZoomOnHoleOpen + MapUtils::GetZoomOffsetForHole(Base(), Green(), zoomToGreen));
    // ZoomToFill answers relative to step, so their sum hardly depends on step itself; step
    // decides when nothing can be measured and the answer is 0. On the green the closer of the two
    // zooms wins, so that the distances stay legible.
    auto const zoom = zoomToGreen ? std::max(step, ZoomToCircles()) : step + ZoomToFill(center, heading, step);
    host.Control().SmoothZoomOnPoint(center, zoom, heading);
}

// On every parallel the one at which the circles show their distances.
float HoleMap::ZoomToCircles() const
{
    // Each zoom level doubles the units per metre, so the logarithm gives the levels still
    // missing: at 1.5 units, log2(6 / 1.5) = 2 levels closer; at 12 units, one level back.
    auto const& viewport = MapManager::Instance().Map().Viewport();
    return float(viewport.Zoom) + std::log2(GreenCircles::ClearScale / viewport.UnitsPerMetre(Green().Y));
}

// How much closer than at this zoom the way to the green fills the frame.
float HoleMap::ZoomToFill(Vec2 center, float heading, float zoom) const
{
    constexpr Vec2 Margins{200, 320}; // For the marks at both ends, together.
    auto const& map = MapManager::Instance().Map();
    // A copy, on which the new framing is tried out while the map itself stays as it is. Without
    // tilt, lengths in the view grow evenly with the zoom, on which the logarithm below relies.
    auto viewport = map.Viewport();
    viewport.Center = Mercator::Of(center);
    viewport.Heading = heading;
    viewport.Zoom = zoom;
    viewport.Tilt = 0;
    auto const from = viewport.ToView(Mercator::Of(Base()).Near(viewport.Center));
    auto const to = viewport.ToView(Mercator::Of(Green()).Near(viewport.Center));
    auto const frame = GetNode()->WorldRect();
    // The frame is brought into the map's view units, in which the two ends are measured as well.
    auto const room = map.ToView(frame.Max()) - map.ToView(frame.Min()) - Margins;
    // With an end that has no place in the view, or a frame smaller than the margins, the zoom is
    // left as it is.
    if (!from || !to || room.X <= 0 || room.Y <= 0)
        return 0;
    auto const way = *to - *from;
    // The tighter direction decides. In a room of 680 by 1280 a way of 170 by 640 takes shares of
    // 0.25 and 0.5, so the map goes -log2(0.5) = 1 level closer. The floor of 0.001 keeps the
    // logarithm finite when both ends coincide, and the gain below ten levels.
    auto const share = std::max({std::fabs(way.X) / room.X, std::fabs(way.Y) / room.Y, 0.001f});
    return -std::log2(share);
}

void HoleMap::HideResetButton() { _resetButton->SetActive(false); }

// Has to follow Open, as ShowMap gives control back to the user. Without a user marker, or with
// one whose visual isn't a DraggableSprite, only the map is locked.
void HoleMap::SetLocked(bool isLocked)
{
    MapManager::Instance().Control().AllowUserControl = !isLocked;
    if (auto const handle = _markers.User ? dynamic_cast<DraggableSprite*>(_markers.User->visualMarker.Get()) : nullptr)
        handle->ToggleDraggable(!isLocked);
}

// Works from the hole's data alone, so it needs no open map. Whole metres go into the conversion,
// as in UpdatePlan.
std::string HoleLengthText(Courses::CourseHole const& hole)
{
    auto const ends = hole.FairwayGps.value_or(FairwayGPS());
    auto const tee = ends.Teebox.AsVector2();
    auto const green = ends.Green.AsVector2();
    return IsKnown(tee) && IsKnown(green) ? MapUtils::Units().DistanceToYardsOrMeters(WholeMetres(tee, green)) : "-";
}

MemberTable const& HoleMap::Members()
{
    // Local to the function, so the table is built once, at the first call, whatever the order in
    // which other statics are initialised.
    static auto const table = MemberTable::Of<HoleMap>({
        Field<&HoleMap::_resetButton>(),
        Field<&HoleMap::_distanceText>(),
        Field<&HoleMap::_unitsText>(),
        Field<&HoleMap::_noGpsNotice>(),
        Field<&HoleMap::_maxZoom>(),
        Field<&HoleMap::_minZoom>(),
        Field<&HoleMap::_fixedZoomOnHoleOpen>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<HoleMap>("HoleMap");

}
