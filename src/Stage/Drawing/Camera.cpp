/*
 * Keeps the enabled cameras, works out which part of the world each one sees, and renders that
 * part into its target texture. The capture functions below read pixels back from a renderer and
 * return them as new readable textures, or null when the request can't be met. Their rectangles
 * count from the lower edge, while pixel rows are stored from the top; Cut converts between the
 * two.
 */
#include "Stage/Drawing/Camera.h"

#include "Stage/Drawing/Renderer.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

namespace {

// In the order in which they were enabled.
std::vector<Camera*> s_enabled;

}

// If several have the name, the one with the lowest Depth is taken. Without the name it is the
// lowest of all, and null when no camera is enabled.
Camera* Camera::Main()
{
    auto const cameras = All();
    for (auto const camera : cameras) {
        if (camera->GetNode()->Name() == "Main Camera")
            return camera;
    }
    return cameras.empty() ? nullptr : cameras.front();
}

std::vector<Camera*> Camera::All()
{
    // Sorts a copy, so the list keeps its order of enabling and a caller can go through the result
    // while cameras are switched on or off. The stable sort leaves cameras of equal Depth in that
    // order.
    auto cameras = s_enabled;
    std::stable_sort(
        cameras.begin(), cameras.end(), [](Camera const* a, Camera const* b) { return a->Depth < b->Depth; });
    return cameras;
}

void Camera::OnEnable() { s_enabled.push_back(this); }

void Camera::OnDisable() { std::erase(s_enabled, this); }

Rect Camera::SeenWorld() const
{
    auto const& screen = GetScene().Screen();
    // Without a size, one world unit is one screen pixel, counted from the lower left corner.
    if (OrthographicSize <= 0)
        return {0, 0, float(screen.Width), float(screen.Height)};
    // The camera's own aspect comes first, then that of its target, then the screen's.
    auto const aspect = Aspect > 0 ? Aspect
        : Target                   ? float(Target->Width()) / float(Target->Height())
                                   : float(screen.Width) / float(screen.Height);
    auto const middle = GetNode()->WorldPosition();
    // OrthographicSize is half the height: 5 with an aspect of 2 sees 20 by 10 units, from (-10,
    // -5) when the camera is at the origin.
    auto const height = OrthographicSize * 2;
    return {middle.X - height * aspect / 2, middle.Y - OrthographicSize, height * aspect, height};
}

Vec2 Camera::WorldToViewport(Vec2 world) const
{
    auto const seen = SeenWorld();
    // What is seen lies within 0..1, with 0 at the left and lower edges; points outside give
    // values beyond that.
    return {(world.X - seen.X) / seen.Width, (world.Y - seen.Y) / seen.Height};
}

Vec2 Camera::WorldToScreen(Vec2 world) const
{
    auto const& screen = GetScene().Screen();
    // Scales to the whole screen even when the camera has a target of another size.
    return WorldToViewport(world) * Vec2{float(screen.Width), float(screen.Height)};
}

void Camera::Render()
{
    auto const renderer = Renderer::Current(); // In a script the scene has none of its own.
    if (!renderer || !Target)
        return;
    renderer->RenderTo(*Target, GetScene(), {SeenWorld(), Target->Width(), Target->Height(), Only.Get()}, Background);
}

MemberTable const& Camera::Members()
{
    static auto const table = MemberTable::Of<Camera>({
        Field<&Camera::Depth>(),
        Field<&Camera::OrthographicSize>(),
        Field<&Camera::Aspect>(),
        Field<&Camera::Background>(),
        Field<&Camera::Only>().Optional(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<Camera>("Camera");

namespace ScreenCapture {

namespace {

TexturePtr Cut(std::vector<uint32_t> const& pixels, int width, int height, Rect const& part)
{
    // Layout can give fractions of a pixel, so each value is rounded to the nearest whole one.
    auto const x = int(std::lround(part.X));
    auto const bottom = int(std::lround(part.Y));
    auto const cutWidth = int(std::lround(part.Width));
    auto const cutHeight = int(std::lround(part.Height));
    // A part that reaches outside is refused, not trimmed, so a result has exactly the rounded
    // size.
    if (x < 0 || bottom < 0 || cutWidth <= 0 || cutHeight <= 0 || x + cutWidth > width || bottom + cutHeight > height)
        return nullptr;
    // In a picture 100 high, a part with its bottom at 10 and a height of 20 starts at row 70 from
    // the top.
    auto const top = height - bottom - cutHeight;
    std::vector<uint32_t> result;
    result.reserve(std::size_t(cutWidth) * std::size_t(cutHeight));
    for (int row = 0; row < cutHeight; ++row) {
        auto const start = pixels.begin() + std::ptrdiff_t(top + row) * width + x;
        result.insert(result.end(), start, start + cutWidth);
    }
    return std::make_shared<Texture>(cutWidth, cutHeight, std::move(result), /*isReadable=*/true);
}

}

TexturePtr Take(Scene& scene, Rect const& pixels)
{
    auto const& screen = scene.Screen();
    // Tests and scripts leave their frames undrawn.
    auto const temporary = Renderer::Current() ? nullptr : Renderer::Create({});
    // The scene's own renderer goes first. The current one is asked for only after the temporary
    // one has been created, and that one lives until the function ends.
    auto const renderer = scene.GetRenderer() ? scene.GetRenderer() : Renderer::Current();
    // The tolerance of half a pixel matches the rounding in Cut: an X of -0.4 becomes 0 there.
    // Testing it first avoids drawing a whole frame for nothing.
    bool const isInside = pixels.X > -0.5f && pixels.Y > -0.5f && pixels.Right() < float(screen.Width) + 0.5f
        && pixels.Top() < float(screen.Height) + 0.5f;
    if (!renderer || !isInside || pixels.Width < 1 || pixels.Height < 1)
        return nullptr;
    auto const whole = renderer->Capture(scene);
    return Cut(whole->Pixels(), whole->Width(), whole->Height(), pixels);
}

// Uses the node's world rectangle directly as screen pixels.
TexturePtr Take(Node* node) { return node ? Take(node->GetScene(), node->WorldRect()) : nullptr; }

TexturePtr Read(Texture& target, Rect const& pixels)
{
    auto const renderer = Renderer::Current();
    if (!renderer || !target.IsTarget())
        return nullptr;
    return Cut(renderer->Read(target), target.Width(), target.Height(), pixels);
}

TexturePtr Resize(Texture const& picture, int width, int height)
{
    if (!picture.IsReadable() || width <= 0 || height <= 0)
        return nullptr;
    auto const& pixels = picture.Pixels();
    std::vector<uint32_t> result(std::size_t(width) * std::size_t(height));
    // The mean of the area that a pixel covers; between pixels when the picture grows.
    auto const scaleX = float(picture.Width()) / float(width);
    auto const scaleY = float(picture.Height()) / float(height);
    // Positions past an edge repeat the nearest edge pixel, so the borders don't darken.
    auto const at = [&](int x, int y) {
        return pixels[std::size_t(std::clamp(y, 0, picture.Height() - 1)) * std::size_t(picture.Width())
            + std::size_t(std::clamp(x, 0, picture.Width() - 1))];
    };
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // When the picture shrinks, the reach grows with the scale so that no source pixel is
            // skipped. When it grows, a reach of 1 blends the neighbours on both sides.
            auto const reachX = std::max(1.f, scaleX);
            auto const reachY = std::max(1.f, scaleY);
            // Maps the middles of pixels onto each other. At scale 2 the first pixel lands at 0.5,
            // between source pixels 0 and 1; at scale 1 each lands on itself and the result is an
            // exact copy.
            auto const centerX = (float(x) + 0.5f) * scaleX - 0.5f;
            auto const centerY = (float(y) + 0.5f) * scaleY - 0.5f;
            float sums[4] = {};
            float weights = 0;
            for (int fromY = int(std::ceil(centerY - reachY)); float(fromY) < centerY + reachY; ++fromY) {
                for (int fromX = int(std::ceil(centerX - reachX)); float(fromX) < centerX + reachX; ++fromX) {
                    // The weight falls evenly to 0 at the reach. At scale 2, with the centre at
                    // 0.5, pixels -1 to 2 weigh 0.25, 0.75, 0.75 and 0.25 along one axis.
                    auto const weight = (1 - std::fabs(float(fromX) - centerX) / reachX)
                        * (1 - std::fabs(float(fromY) - centerY) / reachY);
                    if (weight <= 0)
                        continue;
                    auto const pixel = at(fromX, fromY);
                    // The four bytes of a pixel are summed separately, or one channel would carry
                    // into the next.
                    for (int i = 0; i < 4; ++i)
                        sums[i] += weight * float(pixel >> (i * 8) & 255);
                    weights += weight;
                }
            }
            uint32_t mixed = 0;
            // Dividing by the total weight keeps each mean within 0..255, so it fits into its
            // byte.
            for (int i = 0; i < 4; ++i)
                mixed |= uint32_t(std::lround(sums[i] / std::max(weights, 1e-6f))) << (i * 8);
            result[std::size_t(y) * std::size_t(width) + std::size_t(x)] = mixed;
        }
    }
    return std::make_shared<Texture>(width, height, std::move(result), /*isReadable=*/true);
}

}

}
