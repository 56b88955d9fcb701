/*
 * Turns pictures, plain rectangles and partly filled shapes into triangles. Setters that change
 * the look store a value and mark the mesh as dirty; BuildMesh later reads these fields and picks
 * one of the Add functions by type, sprite and fill amount. Those work in the node's space, where
 * Y grows upwards, while texture fractions grow downwards from the top, so vertical shares are
 * turned over on the way. RawImage shares AddPicture with Image but shows a texture without a
 * sprite.
 */
#include "Stage/Drawing/Image.h"

#include "Stage/Drawing/Shapes.h"
#include "Stage/Drawing/SpriteDecoding.h"

#include <cmath>
#include <numbers>

namespace Lark::Stage {

namespace {

// Takes fractions of the part, not of the whole texture. Of a part from 0.5 to 1, the fractions
// 0.5 to 1 give 0.75 to 1. A mirrored part, whose right is less than its left, stays mirrored
// because the width keeps its sign.
Uv Within(Uv const& part, float left, float top, float right, float bottom)
{
    auto const width = part.Right - part.Left;
    auto const height = part.Bottom - part.Top;
    return {part.Left + width * left, part.Top + height * top, part.Left + width * right, part.Top + height * bottom};
}

// Divides by the box's width and height, so the box must not be empty. The box and part are
// captured by copy, so the mapping doesn't depend on the caller's variables.
Shapes::Mapping MapTo(Rect const& box, Uv const& part)
{
    return [box, part](Vec2 point) -> Vec2 {
        // Points outside the box, such as those of a soft edge, take the colour at the part's edge
        // instead of what lies beside it in the texture.
        auto const x = std::clamp((point.X - box.X) / box.Width, 0.f, 1.f);
        auto const y = std::clamp((box.Top() - point.Y) / box.Height, 0.f, 1.f);
        return {Lerp(part.Left, part.Right, x), Lerp(part.Top, part.Bottom, y)};
    };
}

void AddPicture(Mesh& mesh, Rect const& box, float radius, float pixelsPerUnit, TexturePtr const& texture,
    Uv const& part, Color32 color)
{
    if (box.Width <= 0 || box.Height <= 0)
        return;
    // So many pixels the whole texture would take, of which a part is shown.
    Vec2 const drawn{box.Width * pixelsPerUnit / std::max(0.001f, std::fabs(part.Right - part.Left)),
        box.Height * pixelsPerUnit / std::max(0.001f, std::fabs(part.Bottom - part.Top))};
    // A box 100 units wide at 2 pixels per unit that shows a quarter of the texture's width asks
    // for 200 / 0.25 = 800 pixels. The size is taken without its sign, for mirrored parts, and the
    // lower limit of 0.001 keeps an empty part from dividing by zero.
    if (texture)
        mesh.UseTexture(Texture::ForSize(texture, drawn));
    else
        Shapes::UsePlainColor(mesh);
    Shapes::AddRounded(
        mesh, box, {radius, radius, radius, radius}, pixelsPerUnit, [color](Vec2) { return color; },
        texture ? MapTo(box, part) : Shapes::Mapping());
}

void AddSliced(Mesh& mesh, Rect const& box, Sprite const& sprite, float multiplier, Color32 color)
{
    auto border = sprite.Border;
    // Borders that don't fit share the space.
    auto const scaleX = std::min(1 / multiplier, border.Horizontal() > 0 ? box.Width / border.Horizontal() : 1e9f);
    // With a multiplier of 1, borders of 20 and 20 in a box 30 wide get a scale of 30 / 40 = 0.75,
    // so each takes 15 and nothing is left for the middle. The axes are scaled apart from each
    // other. 1e9 stands for no limit where there are no borders.
    auto const scaleY = std::min(1 / multiplier, border.Vertical() > 0 ? box.Height / border.Vertical() : 1e9f);
    float const xs[] = {
        box.Left(), box.Left() + border.Left * scaleX, box.Right() - border.Right * scaleX, box.Right()};
    float const ys[] = {
        box.Top(), box.Top() - border.Top * scaleY, box.Bottom() + border.Bottom * scaleY, box.Bottom()};
    // The cuts in the texture stay where they are however much the borders shrink in the box: a
    // border of 20 in a sprite of 80 ends at 0.25.
    float const us[] = {0, border.Left / sprite.Size.X, 1 - border.Right / sprite.Size.X, 1};
    float const vs[] = {0, border.Top / sprite.Size.Y, 1 - border.Bottom / sprite.Size.Y, 1};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            // Leaves out cells without an area, such as those of a missing border or a middle that
            // the borders have used up. The ys fall from top to bottom, so a cell's lower edge is
            // the next entry.
            if (xs[column + 1] > xs[column] && ys[row] > ys[row + 1])
                mesh.AddQuad({xs[column], ys[row + 1], xs[column + 1] - xs[column], ys[row] - ys[row + 1]},
                    Within(sprite.Part, us[column], vs[row], us[column + 1], vs[row + 1]), color);
        }
    }
}

// From the lower left corner; the last tile of a row and column is cut.
void AddTiled(Mesh& mesh, Rect const& box, Sprite const& sprite, float multiplier, Color32 color)
{
    auto tile = sprite.Size / multiplier;
    if (tile.X <= 0 || tile.Y <= 0)
        return;
    constexpr float MaxTiles = 128; // In a row or column. Tiles that would be too small to be seen grow.
    // A tile of 4 in a box 1280 wide grows to 1280 / 128 = 10. This bounds the number of quads,
    // whatever the sizes are.
    tile = {std::max(tile.X, box.Width / MaxTiles), std::max(tile.Y, box.Height / MaxTiles)};
    for (float y = 0; y < box.Height; y += tile.Y) {
        auto const height = std::min(tile.Y, box.Height - y);
        for (float x = 0; x < box.Width; x += tile.X) {
            auto const width = std::min(tile.X, box.Width - x);
            // In a box 80 wide, tiles of 32 get the widths 32, 32 and 16, and the last shows the
            // fractions 0 to 0.5. A row that is cut loses the top of the picture, as tiles stand
            // on their lower edge.
            mesh.AddQuad({box.X + x, box.Y + y, width, height},
                Within(sprite.Part, 0, 1 - height / tile.Y, width / tile.X, 1), color);
        }
    }
}

// The share of the box that a hand on a clock has passed.
void AddRadial(Mesh& mesh, Rect const& box, float amount, bool isReversed, float startDegrees,
    Shapes::Mapping const& map, Color32 color)
{
    auto const center = box.Center();
    auto const uvAt = [&](Vec2 point) { return map ? map(point) : Shapes::PlainUv(); };
    // Degrees run clockwise from the top: 0 points up and 90 to the right. The ray from the center
    // ends at whichever side it meets first, hence the smaller reach; a direction along an axis
    // never meets the sides parallel to it and gets 1e9.
    auto const edgeAt = [&](float degrees) {
        auto const angle = (90 - degrees) * std::numbers::pi_v<float> / 180;
        Vec2 const direction{std::cos(angle), std::sin(angle)};
        auto const reachX = std::fabs(direction.X) > 1e-6f ? box.Width / 2 / std::fabs(direction.X) : 1e9f;
        auto const reachY = std::fabs(direction.Y) > 1e-6f ? box.Height / 2 / std::fabs(direction.Y) : 1e9f;
        return center + direction * std::min(reachX, reachY);
    };
    auto const sweep = 360 * amount;
    auto const sign = isReversed ? -1.f : 1.f;
    // All triangles share this vertex, like a fan.
    auto const middle = mesh.AddVertex(center, color, uvAt(center));
    // Corners are met on the way, so that the edge stays straight between two steps.
    auto const corner = std::atan2(box.Width, box.Height) * 180 / std::numbers::pi_v<float>;
    std::array<float, 10> steps{0, sweep};
    std::size_t count = 2;
    for (auto const degrees : {corner, 180 - corner, 180 + corner, 360 - corner}) {
        // How far the hand turns from its start until it meets the corner. Starting at 90, the
        // corner at 45 comes after 315 degrees and the one at 135 after 45, so a sweep of 180
        // passes only the second of these. Adding 720 keeps the remainder from being negative for
        // starts within a turn either way.
        auto const step = std::fmod((degrees - startDegrees) * sign + 720, 360.f);
        if (step > 0 && step < sweep)
            steps[count++] = step;
    }
    // Each triangle joins a point to the one before it, so the corners have to stand in order
    // between the start and the end of the sweep.
    std::sort(steps.begin(), steps.begin() + std::ptrdiff_t(count));
    for (std::size_t i = 0; i < count; ++i) {
        auto const point = edgeAt(startDegrees + steps[i] * sign);
        auto const index = mesh.AddVertex(point, color, uvAt(point));
        if (i > 0)
            mesh.AddTriangle(middle, index - 1, index);
    }
}

}

// ---- Image

void Image::SetSprite(SpritePtr sprite)
{
    if (sprite == _sprite)
        return;
    _sprite = std::move(sprite);
    MarkMeshDirty();
    // Sizes depends on the sprite, so a new one can move other nodes as well.
    Layout::MarkForRebuild(GetNode());
}

void Image::SetType(ImageType type)
{
    _type = type;
    MarkMeshDirty();
}

void Image::SetPreserveAspect(bool preservesAspect)
{
    _preservesAspect = preservesAspect;
    MarkMeshDirty();
}

void Image::SetPixelsPerUnitMultiplier(float multiplier)
{
    // AddSliced, AddTiled and Sizes divide by this, so it must stay above zero.
    _multiplier = std::max(0.01f, multiplier);
    MarkMeshDirty();
}

void Image::SetRadius(float radius)
{
    _radius = radius;
    MarkMeshDirty();
}

void Image::SetFillAmount(float amount)
{
    auto const clamped = amount > 0 ? std::min(amount, 1.f) : 0; // Also for a value that is not a number.
    // An amount that is set again and again, as by a progress bar that stands still, costs no new
    // mesh.
    if (clamped == _fillAmount)
        return;
    _fillAmount = clamped;
    MarkMeshDirty();
}

void Image::SetFill(FillMethod method, bool isReversed, float startDegrees)
{
    // Choosing how to fill also makes the picture a filled one, including through SetFillMethod.
    _type = ImageType::Filled;
    _fillMethod = method;
    _isFillReversed = isReversed;
    _fillStart = startDegrees;
    MarkMeshDirty();
}

void Image::SetNativeSize()
{
    if (auto const& sprite = GetSprite())
        GetNode()->SetSize(sprite->Size);
}

// Sliced and tiled pictures ask only for their borders, as the rest adapts to the box: borders of
// 20 and 20 with a multiplier of 2 ask for 20. Others ask for the sprite's own size.
LayoutSize Image::Sizes(int axis) const
{
    auto const& sprite = GetSprite();
    if (!sprite)
        return {};
    if (_type == ImageType::Sliced || _type == ImageType::Tiled)
        return {0, (axis == 0 ? sprite->Border.Horizontal() : sprite->Border.Vertical()) / _multiplier, -1};
    return {0, sprite->Size[axis], -1};
}

void Image::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    auto box = GetNode()->LocalRect();
    if (box.Width <= 0 || box.Height <= 0)
        return;
    auto const color = VertexColor();
    auto const& sprite = GetSprite();
    auto const part = sprite ? sprite->Part : Uv();
    if (sprite) {
        // AddPicture may choose another texture for the size drawn. That replaces this one in the
        // same mesh part, as no triangle has been added to it yet.
        mesh.UseTexture(sprite->Texture);
        Sprites::RedrawWhenDecoded(*sprite, *this);
    } else {
        Shapes::UsePlainColor(mesh);
    }

    if (_preservesAspect && sprite && _type != ImageType::Sliced && _type != ImageType::Tiled && sprite->Size.X > 0
        && sprite->Size.Y > 0) {
        // A sprite of 100 by 50 in a box of 200 by 200 is scaled by 2 and becomes 200 by 100. The
        // pivot shares out the 100 left over: at 0.5 there are 50 below and 50 above. Filled
        // pictures get this too, so the fill is measured on the smaller box.
        auto const scale = std::min(box.Width / sprite->Size.X, box.Height / sprite->Size.Y);
        auto const size = sprite->Size * scale;
        auto const pivot = GetNode()->Pivot();
        box = {box.X + (box.Width - size.X) * pivot.X, box.Y + (box.Height - size.Y) * pivot.Y, size.X, size.Y};
    }

    if (_type == ImageType::Sliced && sprite) {
        AddSliced(mesh, box, *sprite, _multiplier, color);
    } else if (_type == ImageType::Tiled && sprite) {
        AddTiled(mesh, box, *sprite, _multiplier, color);
    } else if (_type == ImageType::Filled && _fillAmount < 1) {
        if (_fillAmount <= 0)
            return;
        if (_fillMethod == FillMethod::Radial) {
            AddRadial(mesh, box, _fillAmount, _isFillReversed, _fillStart,
                sprite ? MapTo(box, part) : Shapes::Mapping(), color);
            return;
        }
        auto shown = box;
        auto const share = _fillAmount;
        // Where the shown strip begins, from the left or from the bottom. With a share of 0.25
        // this is 0, or 0.75 when reversed.
        auto from = _isFillReversed ? 1 - share : 0.f;
        if (_fillMethod == FillMethod::Horizontal) {
            shown = {box.X + box.Width * from, box.Y, box.Width * share, box.Height};
            AddPicture(mesh, shown, _radius, pixelsPerUnit, sprite ? sprite->Texture : nullptr,
                Within(part, from, 0, from + share, 1), color);
        } else {
            // The box counts from below and the texture from above. The lowest quarter of the box,
            // with from 0 and share 0.25, therefore shows the fractions 0.75 to 1.
            shown = {box.X, box.Y + box.Height * from, box.Width, box.Height * share};
            AddPicture(mesh, shown, _radius, pixelsPerUnit, sprite ? sprite->Texture : nullptr,
                Within(part, 0, 1 - from - share, 1, 1 - from), color);
        }
    } else {
        AddPicture(mesh, box, _radius, pixelsPerUnit, sprite ? sprite->Texture : nullptr, part, color);
    }
}

// ---- RawImage

void RawImage::SetTexture(TexturePtr texture)
{
    if (texture == _texture)
        return;
    _texture = std::move(texture);
    // The layout isn't told, unlike in Image::SetSprite, as this class is no source of sizes for
    // it.
    MarkMeshDirty();
}

void RawImage::SetUvRect(Rect const& uvRect)
{
    if (uvRect == _uvRect)
        return;
    _uvRect = uvRect;
    MarkMeshDirty();
}

void RawImage::SetRadius(float radius)
{
    _radius = radius;
    MarkMeshDirty();
}

void RawImage::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    // Turns the rectangle over, since its origin is at the bottom and that of Uv at the top. The
    // lower left quarter, 0, 0, 0.5, 0.5, becomes top 0.5 and bottom 1.
    Uv const part{_uvRect.Left(), 1 - _uvRect.Top(), _uvRect.Right(), 1 - _uvRect.Bottom()};
    AddPicture(mesh, GetNode()->LocalRect(), _radius, pixelsPerUnit, _texture, part, VertexColor());
}

}
