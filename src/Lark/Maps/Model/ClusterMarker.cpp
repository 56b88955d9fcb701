/*
 * Keeps courses in a tree of map tiles and collects the markers for a zoom and view. Adding a
 * course sends it down until it has a child tile to itself or the deepest zoom is reached, and
 * each cluster on the way updates its count and position. The collected pointers belong to the
 * tree, so they must not be kept past RemoveAll.
 */
#include "Lark/Maps/Model/ClusterMarker.h"

#include <algorithm>

namespace Lark::Maps {

namespace {

constexpr int MaxCountToMove = 999; // One more course hardly moves a larger cluster.

}

void CourseMarker::GetMarkers(int, MercatorBox const& view, std::vector<MarkerItem const*>& found) const
{
    if (view.Overlaps(MercatorBox::Around(_position)))
        found.push_back(this);
}

void ClusterMarker::Add(std::unique_ptr<CourseMarker> course)
{
    ++_totalCount;
    auto const tile = TileId::At(course->GetMercatorPosition(), _tile.Zoom + 1);
    // At the deepest zoom courses are simply listed side by side. Without this stop, two courses
    // at the same spot would be split forever.
    auto const neighbour = _tile.Zoom >= TileId::MaxZoom
        ? _children.end()
        : std::ranges::find_if(_children, [&](auto const& child) { return child->CompareTiles(tile); });
    if (neighbour == _children.end()) {
        _children.push_back(std::move(course));
    } else if (auto const cluster = dynamic_cast<ClusterMarker*>(neighbour->get())) {
        cluster->Add(std::move(course));
    } else {
        // Two courses share this child tile, so a cluster takes the place of the first. That one
        // is moved in directly and counted by hand; Add counts the second and splits further if
        // they still share a tile.
        auto pair = std::make_unique<ClusterMarker>(tile);
        pair->_totalCount = 1;
        pair->_children.push_back(std::move(*neighbour));
        pair->Add(std::move(course));
        *neighbour = std::move(pair);
    }
    UpdatePosition();
}

void ClusterMarker::UpdatePosition()
{
    if (_totalCount > MaxCountToMove)
        return;
    _position = {0, 0};
    for (auto const& child : _children) {
        // Each child weighs the same, whatever its size: a cluster of 50 at X 0.2 and a course at
        // 0.4 give 0.3.
        _position.X += child->GetMercatorPosition().X / double(_children.size());
        _position.Y += child->GetMercatorPosition().Y / double(_children.size());
    }
}

void ClusterMarker::RemoveAll()
{
    _children.clear();
    _totalCount = 0;
}

void ClusterMarker::GetMarkers(int zoom, MercatorBox const& view, std::vector<MarkerItem const*>& found) const
{
    // The root skips the tile test because it takes courses from outside its own tile.
    if (_children.empty() || (_tile.Zoom > RootZoom && !view.Overlaps(_tile.Box())))
        return;
    // At zoom 5, clusters of levels 3 and 4 pass the call on and one of level 5 stands for its
    // courses. A course without a neighbour shows at any zoom.
    if (_tile.Zoom < zoom) {
        for (auto const& child : _children)
            child->GetMarkers(zoom, view, found);
    } else if (view.Overlaps(MercatorBox::Around(_position))) {
        found.push_back(this);
    }
}

std::vector<int64_t> ClusterMarker::GetCourses() const
{
    std::vector<int64_t> ids;
    for (auto const& child : _children) {
        auto const more = child->GetCourses();
        ids.insert(ids.end(), more.begin(), more.end());
    }
    return ids;
}

}
