#include "Lark/Maps/Screens/TileLayer.h"

#include <algorithm>

#include "Lark/Maps/Services/TileService.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

constexpr int OverviewLevels = 3; // A few tiles this much coarser come first, and cover the whole view.
constexpr int MaxStandInLevels = 7;
constexpr int CellsWhenTilted = 16; // The renderer has no perspective, so a tilted tile is cut into small quads.

}

void TileLayer::OnEnable()
{
    Graphic::OnEnable();
    _service = Handle<TileService>(Services::Get<TileService>());
    if (!_service)
        return;
    _tileChanges = _service->OnTileChanged.Add([this] {
        MarkMeshDirty();
        OnTileChanged();
    });
}

void TileLayer::OnDisable()
{
    Graphic::OnDisable();
    _tileChanges.End();
    // Withdraws all wishes while the layer is hidden. They return only with the next Show, which
    // is why SlippyMap marks itself as moved when it is enabled.
    if (_service)
        _service->Want({});
}

void TileLayer::Show(MapViewport const& viewport, Vec2 localCenter)
{
    _viewport = viewport;
    _localCenter = localCenter;
    _visible = viewport.VisibleTiles();
    MarkMeshDirty();
    if (!_service)
        return;

    std::vector<TileId> wanted;
    for (auto const& tile : _visible) {
        // At zoom 15 this is the tile of zoom 12 that covers 8 by 8 of them; at zoom 2 the minimum
        // stops at zoom 0. Neighbours mostly share one, hence the search for duplicates.
        auto const overview = tile.Wrapped().Ancestor(std::min(OverviewLevels, tile.Zoom));
        if (std::ranges::find(wanted, overview) == wanted.end())
            wanted.push_back(overview);
    }
    std::ranges::transform(_visible, std::back_inserter(wanted), &TileId::Wrapped);
    _service->Want(wanted);
}

bool TileLayer::IsLoading() const { return _service && _service->IsLoading(); }

bool TileLayer::IsBlank() const
{
    return std::ranges::none_of(_visible, [this](TileId const& tile) { return bool(PictureOf(tile).Texture); });
}

TileLayer::Picture TileLayer::PictureOf(TileId const& tile) const
{
    // Goes from the tile itself to ever coarser ancestors, so the first hit is the sharpest.
    for (int levels = 0; _service && levels <= std::min(MaxStandInLevels, tile.Zoom); ++levels) {
        if (auto texture = _service->Find(tile.Wrapped().Ancestor(levels))) {
            int const count = 1 << levels;
            float const size = 1.f / float(count);
            // The low bits tell where the tile lies in its ancestor. Two levels up, X 13 and Y 6
            // give 1 and 2 of 4, so the part starts at (0.25, 0.5) and is 0.25 wide. An X of -1,
            // left of the world, rightly gives 3.
            return {std::move(texture),
                {float(tile.X & (count - 1)) * size, float(tile.Y & (count - 1)) * size, size, size}};
        }
    }
    return {};
}

void TileLayer::BuildMesh(Mesh& mesh, float)
{
    for (auto const& tile : _visible) {
        if (auto const picture = PictureOf(tile); picture.Texture)
            AddTile(mesh, tile, picture);
    }
}

void TileLayer::AddTile(Mesh& mesh, TileId const& tile, Picture const& picture) const
{
    int const cells = _viewport.Tilt > 0 ? CellsWhenTilted : 1;
    auto const box = tile.Box();
    auto const color = VertexColor();
    auto const addCorner = [&](int column, int row) {
        Vec2 const share = Vec2{float(column), float(row)} / float(cells);
        // Interpolated in double: at zoom 20 a tile is 2^-20 of the world wide, which is just 16
        // steps of a float in the world's eastern half.
        auto const point = _viewport.ToView(
            {std::lerp(box.Min.X, box.Max.X, double(share.X)), std::lerp(box.Min.Y, box.Max.Y, double(share.Y))});
        if (point)
            mesh.AddVertex(_localCenter + *point, color, picture.Part.Min() + picture.Part.Size() * share);
        return point.has_value();
    };

    mesh.UseTexture(picture.Texture);
    for (int row = 0; row < cells; ++row) {
        for (int column = 0; column < cells; ++column) {
            // Taken before the corners are added, since a corner that can't be projected adds no
            // vertex. The quad then gets no triangles, and its earlier vertices stay unused; the
            // next quad starts from a fresh index.
            auto const first = uint32_t(mesh.Vertices.size());
            if (addCorner(column, row) && addCorner(column + 1, row) && addCorner(column + 1, row + 1)
                && addCorner(column, row + 1)) {
                mesh.AddTriangle(first, first + 1, first + 2);
                mesh.AddTriangle(first, first + 2, first + 3);
            }
        }
    }
}

static ComponentType const Registered = ComponentType::Add<TileLayer>("TileLayer");

}
