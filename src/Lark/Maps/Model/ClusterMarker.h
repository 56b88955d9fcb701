#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Lark/Maps/Model/Mercator.h"

namespace Lark::Maps {

// A course on the map, or a group of them.
class MarkerItem {
public:
    virtual ~MarkerItem() = default;

    Mercator const& GetMercatorPosition() const { return _position; }
    Stage::Vec2 Position() const { return _position.Position(); }

    virtual bool CompareTiles(TileId const& tile) const = 0;
    // Adds what stands for this item in a view at that zoom. It visits only the tiles that the view touches.
    virtual void GetMarkers(int zoom, MercatorBox const& view, std::vector<MarkerItem const*>& found) const = 0;
    virtual std::vector<int64_t> GetCourses() const = 0;

protected:
    Mercator _position;
};

class CourseMarker final : public MarkerItem {
public:
    CourseMarker(Stage::Vec2 position, int64_t id) : courseId(id) { _position = Mercator::Of(position); }

    int64_t const courseId;

    bool CompareTiles(TileId const& tile) const override { return TileId::At(_position, tile.Zoom) == tile; }
    void GetMarkers(int zoom, MercatorBox const& view, std::vector<MarkerItem const*>& found) const override;
    std::vector<int64_t> GetCourses() const override { return {courseId}; }
};

// The courses in one tile, as a tree with a level for each zoom. The root holds the whole world.
class ClusterMarker final : public MarkerItem {
public:
    static constexpr int RootZoom = 3;

    explicit ClusterMarker(TileId tile = {.Zoom = RootZoom}) : _tile(tile) {}

    int TotalCount() const { return _totalCount; }
    void Add(std::unique_ptr<CourseMarker> course);
    void RemoveAll();

    bool CompareTiles(TileId const& tile) const override { return _tile == tile; }
    void GetMarkers(int zoom, MercatorBox const& view, std::vector<MarkerItem const*>& found) const override;
    std::vector<int64_t> GetCourses() const override;

private:
    void UpdatePosition();

    TileId _tile;
    int _totalCount = 0;
    std::vector<std::unique_ptr<MarkerItem>> _children;
};

}
