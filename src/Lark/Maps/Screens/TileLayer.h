#pragma once

#include <vector>

#include "Core/Event.h"
#include "Lark/Maps/Model/MapViewport.h"
#include "Stage/Drawing/Graphic.h"

namespace Lark::Maps {

class TileService;

// Draws the tiles of a viewport. For one that hasn't come, the nearest coarser one in memory stands in.
class TileLayer final : public Stage::Graphic {
public:
    static MemberTable const& Members() { return Graphic::Members(); }

    void Show(MapViewport const& viewport, Stage::Vec2 localCenter);
    bool IsLoading() const;
    bool IsBlank() const; // Nothing has come that could be drawn.

    Event<> OnTileChanged;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void BuildMesh(Stage::Mesh& mesh, float pixelsPerUnit) override;

private:
    struct Picture {
        Stage::TexturePtr Texture;
        Stage::Rect Part; // From the upper left corner, in fractions of its size.
    };

    Picture PictureOf(TileId const& tile) const;
    void AddTile(Stage::Mesh& mesh, TileId const& tile, Picture const& picture) const;

    Handle<TileService> _service; // Absent in a test scene.
    MapViewport _viewport;
    Stage::Vec2 _localCenter;
    std::vector<TileId> _visible;
    Subscription _tileChanges;
};

}
