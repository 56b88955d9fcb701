/*
 * Holds the viewport of a map and passes it to the tile layer at most once a frame. Moves, zooms
 * and changes of the focus all end in SetViewport, which normalises the viewport, ignores it if
 * nothing changed, and otherwise sets _hasMoved and raises OnChangePosition. OnLateUpdate turns
 * the collected flags into one redraw, then OnMapUpdated, and OnAllTilesLoaded once nothing loads
 * any more. _localCenter is the point of the node where the viewport's centre is drawn, and links
 * node, view and screen positions.
 */
#include "Lark/Maps/Screens/SlippyMap.h"

#include <algorithm>

#include "Lark/Maps/Screens/TileLayer.h"
#include "Lark/Maps/Services/TileService.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

constexpr Vec2 OutOfSight{-1e5f, -1e5f};
constexpr float NoticeMargin = 32;

}

// Read before PlaceNotice first moves the notice, so that it can return here when there is no
// focus.
void SlippyMap::OnCreate() { _usualNoticeY = _unavailableNotice->AnchoredPosition().Y; }

void SlippyMap::OnEnable()
{
    _hasMoved = true;
    // The first picture to arrive hides the notice at once. Only OnLateUpdate shows it, after
    // loading has ended.
    _tileChanges = _tiles->OnTileChanged.Add([this] {
        if (_unavailableNotice->IsSelfActive() && !_tiles->IsBlank())
            _unavailableNotice->SetActive(false);
    });
    FollowFocus();
}

void SlippyMap::SetViewport(MapViewport viewport)
{
    viewport.Zoom = ClampZoom(viewport.Zoom);
    // The world repeats to the east and west but not to the north and south: an X of 1.25 becomes
    // 0.25 and -0.1 becomes 0.9, while a Y of 1.25 stops at 1.
    viewport.Center = {viewport.Center.X - std::floor(viewport.Center.X), std::clamp(viewport.Center.Y, 0.0, 1.0)};
    // FollowFocus comes here every frame, so without this test the tiles would be requested and
    // drawn again each time.
    if (viewport == _viewport)
        return;
    _viewport = viewport;
    _hasMoved = true;
    OnChangePosition();
}

void SlippyMap::SetPositionAndZoom(Mercator const& center, double zoom)
{
    auto viewport = _viewport;
    viewport.Center = center;
    viewport.Zoom = zoom;
    SetViewport(viewport);
}

void SlippyMap::SetZoomRange(float lowest, float highest)
{
    _lowestZoom = std::max(lowest, MinZoom);
    _highestZoom = std::min(highest, MaxZoom);
    // Brings the present zoom into the new range: at zoom 18, a highest of 16 moves the map to 16.
    SetViewport(_viewport);
}

double SlippyMap::ClampZoom(double zoom) const { return std::clamp<double>(zoom, _lowestZoom, _highestZoom); }

void SlippyMap::SetFocus(Node* area)
{
    _focus = Handle<Node>(area);
    FollowFocus();
}

void SlippyMap::FollowFocus()
{
    auto const whole = GetNode()->LocalRect();
    _localCenter = _focus ? GetNode()->ToLocal(_focus->WorldRect().Center()) : whole.Center();
    auto viewport = _viewport;
    // The area is measured from the drawn centre. A node from (0, 0) to (400, 800) with its focus
    // centred at (200, 500) gives (-200, -500) to (200, 300).
    viewport.Area = Rect::FromCorners(whole.Min() - _localCenter, whole.Max() - _localCenter);
    SetViewport(viewport);
}

// At the upper edge of a focus, it covers none of the distances in the middle.
void SlippyMap::PlaceNotice()
{
    auto& notice = *_unavailableNotice;
    if (!_focus)
        return notice.SetAnchoredY(_usualNoticeY);
    // Negative when the focus begins below the map's upper edge. With -100, a height of 80 and a
    // pivot of 0.5, the notice goes to -100 - 32 - 40 = -172.
    auto const top = GetNode()->ToLocal(_focus->WorldRect().Max()).Y - GetNode()->LocalRect().Max().Y;
    notice.SetAnchoredY(top - NoticeMargin - notice.Height() * (1 - notice.Pivot().Y));
}

void SlippyMap::SetMapType(std::string_view mapType)
{
    _mapType = mapType;
    if (auto const service = Services::Get<TileService>())
        service->SetMapType(mapType);
    _unavailableNotice->SetActive(false);
    _hasMoved = true;
}

Vec2 SlippyMap::ToScreen(Mercator const& point) const
{
    auto const seen = _viewport.ToView(point.Near(_viewport.Center));
    return seen ? GetNode()->ToWorld(_localCenter + *seen) : OutOfSight;
}

Vec2 SlippyMap::ToView(Vec2 screenPosition) const { return GetNode()->ToLocal(screenPosition) - _localCenter; }

void SlippyMap::OnLateUpdate()
{
    // Comes first, so that a focus area that has moved or changed its size still counts in this
    // frame's drawing.
    FollowFocus();
    if (std::exchange(_hasMoved, false)) {
        _tiles->Show(_viewport, _localCenter);
        _awaitsTiles = _needsUpdate = true;
    }
    // The flag is cleared before the event, so a RequestUpdate from a handler isn't lost but
    // served in the next frame.
    if (std::exchange(_needsUpdate, false))
        OnMapUpdated();
    if (_awaitsTiles && !_tiles->IsLoading()) {
        _awaitsTiles = false;
        _unavailableNotice->SetActive(_tiles->IsBlank());
        OnAllTilesLoaded();
    }
    if (_unavailableNotice->IsSelfActive())
        PlaceNotice();
}

MemberTable const& SlippyMap::Members()
{
    static auto const table = MemberTable::Of<SlippyMap>({
        Field<&SlippyMap::_tiles>(),
        Field<&SlippyMap::_unavailableNotice>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SlippyMap>("SlippyMap");

}
