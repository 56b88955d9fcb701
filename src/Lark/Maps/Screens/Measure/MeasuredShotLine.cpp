/*
 * Holds the measured shot as map markers and moves the camera to fit. PlaceStart begins a shot and
 * lets the start follow the map, FixStart ends that, and AddEnd adds the second marker and the
 * line; Clear undoes all of it. AddEnd and the camera methods read the start marker, so PlaceStart
 * has to come first. Changes of the end marker reach the owner through the two events, while map
 * updates redraw the line.
 */
#include "Lark/Maps/Screens/Measure/MeasuredShotLine.h"

#include <algorithm>

#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

constexpr float CloseZoomOffset = 2;

// From 2 for 30 metres to -0.5 for 280.
float GetZoomOffsetForShot(double metres)
{
    // For 155 metres the share is 125 / 250 = 0.5, so the offset is 2 - 1.25 = 0.75. Shorter and
    // longer shots are held at the two ends.
    return float(CloseZoomOffset - 2.5 * std::clamp((metres - 30) / 250, 0.0, 1.0));
}

}

void MeasuredShotLine::PlaceStart(Vec2 start, Vec2 green)
{
    // Removes a former shot with its subscriptions, so starting again is allowed at any time.
    Clear();
    _green = green;
    _startMarker =
        CustomMarkerSystem::AddMarker(std::make_shared<CustomMarker>(start, "MeasureStartMarker", _startSprite));
    CustomMarkerSystem::UpdateMarker(*_startMarker);
    // The picture fixed to the screen stands in for the marker until FixStart swaps them.
    _startMarker->SetVisible(false);
    _startMarkerPlaceholder->SetActive(true);
    Frame(start, *_startMarkerPlaceholder, CloseZoomOffset);
    _placing = MapManager::Instance().OnPositionChange.Add([this] { FollowAnchor(); });
}

void MeasuredShotLine::FollowAnchor()
{
    // Left out while the camera zooms, as the flight begun by Frame would otherwise drag the start
    // away from its position.
    if (auto const& control = MapManager::Instance().Control(); !control.IsZooming())
        _startMarker->MoveTo(control.GetCoords(_startMarkerPlaceholder->WorldPosition()));
}

void MeasuredShotLine::FixStart()
{
    _placing.End();
    _startMarkerPlaceholder->SetActive(false);
    _startMarker->SetVisible(true);
}

void MeasuredShotLine::AddEnd(Vec2 position)
{
    _endMarker = CustomMarkerSystem::AddMarker(
        std::make_shared<CustomMarker>(position, "MeasureEndMarker", nullptr, nullptr, /*isDraggable=*/true));
    CustomMarkerSystem::UpdateMarker(*_endMarker);
    // The line shares the markers' parent, because UpdateLine uses their local positions as its
    // end points.
    _line = Handle<Node>(
        PoolingExtensions::AddChildren(_startMarker->visualMarker->GetNode()->Parent(), _targetLine.Get()));
    _line->SetAsFirstSibling();
    _measuring += _endMarker->OnPositionChanged.Add([this](auto&) { OnChanged(); });
    _measuring += _endMarker->OnDrag.Add([this](auto&) { OnEndDragged(); });
    _measuring += MapManager::Instance().OnMapUpdate.Add([this] { UpdateLine(); });
    // Adding the marker raises no event here by itself, so the owner is told of the first
    // distance.
    OnChanged();
}

void MeasuredShotLine::Clear()
{
    // Subscriptions end before the markers go, so no callback can reach a removed one. The
    // exchanges leave the handles empty, and End returns null from here on.
    _placing.End();
    _measuring.Clear();
    _startMarkerPlaceholder->SetActive(false);
    CustomMarkerSystem::RemoveMarker(std::exchange(_startMarker, {}));
    CustomMarkerSystem::RemoveMarker(std::exchange(_endMarker, {}));
    PoolingSystem::Release(std::exchange(_line, {}));
}

double MeasuredShotLine::Metres() const { return _endMarker ? MapDistance(Start(), _endMarker->Position) : 0; }

void MeasuredShotLine::SetEndLook(EndLook look)
{
    if (!_endMarker)
        return;
    auto& visual = *_endMarker->visualMarker;
    if (look == EndLook::Draggable)
        visual.SetData(_endMarker->markerId, _targetSprite, _animatedMarker);
    else
        visual.SetData(_endMarker->markerId, look == EndLook::Finished ? _targetEndSprite : _targetGPSSprite, nullptr);
}

void MeasuredShotLine::UpdateLine()
{
    // Both limits are exclusive. Outside them the line is hidden, but it is still placed.
    _line->SetActive(Metres() > _lineMinLength && Metres() < _lineMaxLength);
    MapUtils::StretchLine(*_line, _startMarker->visualMarker->GetNode()->LocalPosition(),
        _endMarker->visualMarker->GetNode()->LocalPosition());
}

void MeasuredShotLine::ZoomToEnd() const
{
    // Uses the placeholder only as a spot on the screen; it may be inactive by now.
    if (_endMarker)
        Frame(_endMarker->Position, *_startMarkerPlaceholder, CloseZoomOffset);
}

void MeasuredShotLine::ZoomToShot() const
{
    if (_endMarker)
        Frame(Midpoint(Start(), _endMarker->Position), *_zoomTarget, GetZoomOffsetForShot(Metres()));
}

// The camera looks from the start towards the green.
void MeasuredShotLine::Frame(Vec2 position, Node const& spot, float zoomOffset) const
{
    // Without a green there is no direction to look in, so the camera stays where it is.
    if (!IsKnown(_green))
        return;
    auto const& host = MapManager::Instance();
    auto view = host.Map().Viewport();
    // With the default 18, a close view asks for 18 + 2 = 20 before clamping.
    view.Zoom = host.Map().ClampZoom(float(_fixedZoomOnHoleOpen) + zoomOffset);
    view.Heading = MapUtils::GetBearing(Start(), _green);
    // Zoom and heading must be set before this: the centre that puts the position under the spot
    // depends on both.
    view.Pin(Mercator::Of(position), host.Map().ToView(spot.WorldPosition()));
    host.Control().SmoothZoomOnPoint(view.Center.Position(), float(view.Zoom), view.Heading);
}

MemberTable const& MeasuredShotLine::Members()
{
    static auto const table = MemberTable::Of<MeasuredShotLine>({
        Field<&MeasuredShotLine::_startMarkerPlaceholder>(),
        Field<&MeasuredShotLine::_zoomTarget>(),
        Field<&MeasuredShotLine::_targetLine>(),
        Field<&MeasuredShotLine::_startSprite>(),
        Field<&MeasuredShotLine::_targetGPSSprite>(),
        Field<&MeasuredShotLine::_targetSprite>(),
        Field<&MeasuredShotLine::_targetEndSprite>(),
        Field<&MeasuredShotLine::_animatedMarker>(),
        Field<&MeasuredShotLine::_fixedZoomOnHoleOpen>(),
        Field<&MeasuredShotLine::_lineMinLength>(),
        Field<&MeasuredShotLine::_lineMaxLength>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MeasuredShotLine>("MeasuredShotLine");

}
