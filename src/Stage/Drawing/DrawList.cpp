/*
 * Turns the node tree into vertices, indices and commands for one picture. Build makes a layer for
 * each root canvas, or a single one for the view's only node, and Visit walks each layer depth
 * first, handing down alpha, clip and origin. Visit puts off nested canvases with an order of
 * their own as further layers, and Add appends the triangles of graphics that reach the clip.
 * Finally the command ranges of the layers are put in drawing order. Build has to set the view and
 * the scales first, since the conversions to pixels read them.
 */
#include "Stage/Drawing/DrawList.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

namespace {

using PixelRect = DrawList::PixelRect;

PixelRect Intersection(PixelRect const& a, PixelRect const& b)
{
    auto const x = std::max(a.X, b.X);
    auto const y = std::max(a.Y, b.Y);
    auto const right = std::min(a.X + a.Width, b.X + b.Width);
    auto const bottom = std::min(a.Y + a.Height, b.Y + b.Height);
    // Rectangles that don't meet give a size of 0 rather than a negative one.
    return {x, y, std::max(0, right - x), std::max(0, bottom - y)};
}

bool AreApart(PixelRect const& a, PixelRect const& b, int gap)
{
    return a.X > b.X + b.Width + gap || b.X > a.X + a.Width + gap || a.Y > b.Y + b.Height + gap
        || b.Y > a.Y + a.Height + gap;
}

// Changes a map of one axis so that a stretch begins and ends at whole pixels, and covers one at least.
void SnapEdges(float start, float length, float& scale, float& offset)
{
    if (length <= 0)
        return;
    // With scale 1.5, offset 0.2, start 0 and length 1, the ends 0.2 and 1.7 become 0 and 2, so
    // the scale is 2 and the offset 0.
    auto const from = std::round(scale * start + offset);
    auto to = std::round(scale * (start + length) + offset);
    // The vertical scale is negative after ToPicture, so the extra pixel has to go the same way or
    // the map would flip.
    if (to == from)
        to += scale < 0 ? -1.f : 1.f;
    scale = (to - from) / length;
    offset = from - scale * start;
}

}

View View::WholeScreen(Scene const& scene)
{
    auto const& screen = scene.Screen();
    return {{0, 0, float(screen.Width), float(screen.Height)}, screen.Width, screen.Height, nullptr};
}

void DrawList::Build(Scene& scene, View const& view)
{
    Vertices.clear();
    Indices.clear();
    Commands.clear();
    _layers.clear();
    _view = view;
    _scale = float(view.Width) / view.World.Width;

    if (view.Only) {
        // Starts from the parent's alpha because Visit applies the node's own group itself.
        _layers.push_back({view.Only, CanvasGroup::EffectiveAlpha(view.Only->Parent()), 0, 0});
    } else {
        for (auto const& root : scene.Roots()) {
            if (auto const canvas = root->OwnCanvas())
                _layers.push_back({root.get(), 1, canvas->SortingOrder(), int(_layers.size())});
        }
    }
    // Layers found on the way are appended.
    for (std::size_t i = 0; i < _layers.size(); ++i) {
        // Visit can append to the vector and move its elements, so this reference must not be used
        // after that call. The command range is therefore written through the index.
        auto const& layer = _layers[i];
        auto root = layer.Root;
        while (root->Parent())
            root = root->Parent();
        auto const canvas = root->OwnCanvas();
        _pixelsPerUnit = (canvas ? canvas->PixelsPerUnit() : 1) * _scale;
        auto const first = _layerStart = Commands.size();
        // Each layer starts with the whole picture as its clip and no origin, which is why masks
        // above a nested canvas don't affect it. Only the alpha is carried over.
        Visit(*layer.Root, {layer.Alpha, {0, 0, view.Width, view.Height}, {}}, /*isLayerRoot=*/true);
        _layers[i].FirstCommand = first;
        _layers[i].EndCommand = Commands.size();
    }

    auto const isBehind = [](Layer const& a, Layer const& b) {
        // No two layers share a Sequence, so those of equal order stay as they were found, roots
        // first, although std::sort isn't stable.
        return a.Order != b.Order ? a.Order < b.Order : a.Sequence < b.Sequence;
    };
    if (std::is_sorted(_layers.begin(), _layers.end(), isBehind))
        return;
    std::sort(_layers.begin(), _layers.end(), isBehind);
    // Only the commands move. Their FirstIndex stays valid because Indices is left as it is.
    _sorted.clear();
    for (auto const& layer : _layers)
        _sorted.insert(_sorted.end(), Commands.begin() + std::ptrdiff_t(layer.FirstCommand),
            Commands.begin() + std::ptrdiff_t(layer.EndCommand));
    Commands.swap(_sorted);
}

Affine DrawList::ToPicture(Affine const& world, Vec2 origin) const
{
    // World places count upwards and picture rows downwards, so B and D change sign and y is taken
    // from the height. At scale 1 in a view 1000 high that starts at 0, a world y of 100 lands at
    // 900.
    return {world.A * _scale, -world.B * _scale, world.C * _scale, -world.D * _scale,
        (world.Tx - _view.World.X) * _scale - origin.X,
        float(_view.Height) - (world.Ty - _view.World.Y) * _scale - origin.Y};
}

PixelRect DrawList::ToPixels(Node const& node, Rect const& local, Vec2 origin) const
{
    auto const matrix = ToPicture(node.LocalToWorld(), origin);
    auto const a = matrix.Apply(local.Min());
    auto const b = matrix.Apply(local.Max());
    auto left = std::min(a.X, b.X);
    auto right = std::max(a.X, b.X);
    auto top = std::min(a.Y, b.Y);
    auto bottom = std::max(a.Y, b.Y);
    // Two opposite corners span the box while the axes are aligned. When the node is rotated, the
    // other two can lie further out.
    if (!matrix.IsAxisAligned()) {
        for (auto const& corner :
            {matrix.Apply({local.Left(), local.Top()}), matrix.Apply({local.Right(), local.Bottom()})}) {
            left = std::min(left, corner.X);
            right = std::max(right, corner.X);
            top = std::min(top, corner.Y);
            bottom = std::max(bottom, corner.Y);
        }
    }
    // Rounds the edges and not the size, so that rectangles sharing an edge also share it in
    // pixels. From 10.4 to 20.6 becomes 10 to 21, a width of 11.
    auto const x = int(std::lround(left));
    auto const y = int(std::lround(top));
    return {x, y, int(std::lround(right)) - x, int(std::lround(bottom)) - y};
}

void DrawList::Visit(Node& node, State const& parentState, bool isLayerRoot)
{
    if (!node.IsSelfActive())
        return;
    auto state = parentState;
    if (auto const canvas = node.OwnCanvas()) {
        if (!canvas->IsEnabled())
            return;
        // Put off before its own group is applied, which happens when the layer is visited.
        // Without the isLayerRoot test, the layer would add itself again without end.
        if (canvas->OverridesSorting() && !isLayerRoot) {
            _layers.push_back({&node, state.Alpha, canvas->SortingOrder(), int(_layers.size())});
            return;
        }
    }
    if (auto const group = node.OwnGroup(); group && group->IsEnabled())
        state.Alpha = std::clamp(group->IgnoresParents ? group->Alpha() : state.Alpha * group->Alpha(), 0.f, 1.f);
    // Less than half a step of an 8-bit channel.
    if (state.Alpha < 0.5f / 255)
        return;

    auto const mask = node.OwnMask();
    bool isRounded = false;
    if (mask && mask->IsEnabled()) {
        auto const clip = ToPixels(node, mask->ClipRect(), state.Origin);
        auto const visible = Intersection(state.Clip, clip);
        if (visible.Width <= 0 || visible.Height <= 0)
            return;
        isRounded = mask->Radius() > 0;
        if (isRounded) {
            Command begin;
            begin.What = Command::Kind::BeginMask;
            begin.Clip = clip;
            Commands.push_back(begin);
            // From here on, places count from the corner of the mask's own picture. If the mask
            // begins at (100, 50) and is visible from (100, 80), the new clip begins at (0, 30).
            state.Origin = state.Origin + Vec2{float(clip.X), float(clip.Y)};
            state.Clip = {visible.X - clip.X, visible.Y - clip.Y, visible.Width, visible.Height};
        } else {
            state.Clip = visible;
        }
    }

    for (auto const graphic : node.Graphics()) {
        if (graphic->IsEnabled())
            Add(*graphic, state);
    }
    for (auto const& child : node.Children())
        Visit(*child, state, /*isLayerRoot=*/false);

    // Nothing returns between the two commands, so each BeginMask gets its EndMask, also with
    // masks nested inside.
    if (isRounded) {
        Command end;
        end.What = Command::Kind::EndMask;
        // Uses the parent's origin, as state.Origin has moved into the mask. This gives the same
        // rectangle as in BeginMask.
        end.Clip = ToPixels(node, mask->ClipRect(), parentState.Origin);
        end.OuterClip = parentState.Clip;
        // The length of a transformed unit step is the node's scale in the world: a radius of 20
        // at a world scale of 1.5 and a view scale of 1 is 30 pixels.
        end.Radius = mask->Radius() * node.LocalToWorld().ApplyDirection({1, 0}).Length() * _scale;
        Commands.push_back(end);
    }
}

void DrawList::Add(Graphic& graphic, State const& state)
{
    auto const& node = *graphic.GetNode();
    // Most texts and shadows reach beyond their nodes, but not as far as that. What is further off needs no mesh yet.
    if (!graphic.ReachesFar && AreApart(ToPixels(node, node.LocalRect(), state.Origin), state.Clip, _view.Width / 2))
        return;
    // Has to come before MeshBounds, which describes the last built mesh.
    auto const& mesh = graphic.GetMesh(_pixelsPerUnit);
    if (mesh.IsEmpty())
        return;
    auto const drawn = ToPixels(node, graphic.MeshBounds(), state.Origin);
    // A thin line may round to nothing and still be seen.
    auto const visible = Intersection(state.Clip, {drawn.X - 1, drawn.Y - 1, drawn.Width + 2, drawn.Height + 2});
    if (visible.Width <= 0 || visible.Height <= 0)
        return;
    // What lies wholly inside needs no clipping of its own, and can share a call with its neighbours.
    auto const clip = state.Clip;

    auto matrix = ToPicture(node.LocalToWorld(), state.Origin);
    if (graphic.SnapsToPixels() && matrix.IsAxisAligned()) {
        // Moves the whole mesh by less than a pixel and leaves its proportions alone.
        matrix.Tx = std::round(matrix.Tx);
        matrix.Ty = std::round(matrix.Ty);
    } else if (graphic.HasSharpEdges() && matrix.IsAxisAligned() && std::fabs(matrix.A - _pixelsPerUnit) < 0.0001f) {
        // Not while it grows or shrinks, which would shake.
        auto const rect = node.LocalRect();
        SnapEdges(rect.X, rect.Width, matrix.A, matrix.Tx);
        SnapEdges(rect.Y, rect.Height, matrix.D, matrix.Ty);
    }

    auto const firstVertex = int(Vertices.size());
    Vertices.resize(Vertices.size() + mesh.Vertices.size());
    auto target = Vertices.data() + firstVertex;
    // In 256ths, so that a shift replaces the division: alpha 0.5 is 128 and turns a channel of
    // 200 into 100. All four channels are scaled because the colours are premultiplied.
    auto const alpha = uint32_t(std::lround(state.Alpha * 256));
    for (auto const& vertex : mesh.Vertices) {
        auto const position = matrix.Apply(vertex.Position);
        auto color = vertex.Color;
        if (alpha != 256) {
            color = {uint8_t(color.R * alpha >> 8), uint8_t(color.G * alpha >> 8), uint8_t(color.B * alpha >> 8),
                uint8_t(color.A * alpha >> 8)};
        }
        *target++ = {position.X, position.Y, color, vertex.Uv.X, vertex.Uv.Y};
    }

    for (auto const& part : mesh.Parts) {
        if (part.IndexCount == 0)
            continue;
        auto const picture = part.Texture.get();
        // The indices of the last command are at the end of Indices, so a part that joins it only
        // has to raise the count. The comparison with _layerStart also keeps back() from being
        // called on an empty list.
        auto const canJoin = Commands.size() > _layerStart && Commands.back().What == Command::Kind::Triangles
            && Commands.back().Picture == picture && Commands.back().Clip == clip;
        if (!canJoin) {
            Command command;
            command.Picture = picture;
            command.FirstIndex = uint32_t(Indices.size());
            command.Clip = clip;
            Commands.push_back(command);
        }
        Commands.back().IndexCount += part.IndexCount;
        auto const firstIndex = Indices.size();
        Indices.resize(firstIndex + part.IndexCount);
        auto index = Indices.data() + firstIndex;
        // Mesh indices count from the mesh's first vertex: index 2 of a mesh placed at vertex 40
        // becomes 42.
        for (uint32_t i = part.FirstIndex, end = part.FirstIndex + part.IndexCount; i < end; ++i)
            *index++ = int(mesh.Indices[i]) + firstVertex;
    }
}

}
