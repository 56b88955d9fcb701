/*
 * Opens the window and draws scenes with SDL, to the screen or into textures. Draw and RenderTo
 * each build a list of commands from a scene, and Submit carries these out in order: triangles go
 * to the current target, and a mask redirects them into a picture of its own that is rounded and
 * copied back when it ends. Colours are multiplied by their alpha throughout, which the blend
 * modes rely on. Whoever changes the render target sets it back to the window afterwards, so each
 * call can start from there.
 */
#include "Stage/Drawing/Renderer.h"

#include "Core/Log.h"
#include "Stage/Drawing/Atlas.h"
#include "Stage/Drawing/Shapes.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Scene.h"

#include <SDL.h>

#include <algorithm>
#include <span>
#include <utility>

namespace Lark::Stage {

namespace {

// DrawTriangles reads the list's vertices as SDL's own. Only the size is checked here; the order
// of the fields has to match too.
static_assert(sizeof(DrawList::Vertex) == sizeof(SDL_Vertex));

constexpr int TitleBarHeight = 60;

Renderer* s_latest = nullptr;
uint64_t s_lastId = 0;

SDL_BlendMode PremultipliedBlend()
{
    // Adds the source to what the alpha leaves of the target: half transparent white, stored as
    // 128, over 100 gives 128 + 100 * 127 / 255, about 178.
    static auto const mode = SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
        SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return mode;
}

// Leaves of a picture what the alpha of the triangles says.
SDL_BlendMode KeepBlend()
{
    // The colour of the triangles counts for nothing. An alpha of 128 turns a target of 200 with
    // alpha 255 into about 100 with alpha 128, so it stays multiplied by its alpha.
    static auto const mode = SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA,
        SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return mode;
}

void DrawTriangles(SDL_Renderer* renderer, DrawList const& list, DrawList::Command const& command)
{
    auto const vertices = reinterpret_cast<SDL_Vertex const*>(list.Vertices.data());
    std::span const indices(list.Indices.data() + command.FirstIndex, command.IndexCount);
    auto picture = command.Picture;
    auto uv = &vertices->tex_coord;
    int uvStride = sizeof(SDL_Vertex);
    // When a picture with fewer rows stands in for the atlas, V has to be stretched to match: with
    // a scale of 4, 0.2 becomes 0.8. U stays the same.
    if (auto const rows = Atlas::FindUsedRows(picture)) {
        static std::vector<SDL_FPoint> scaled;
        // The indices count from the start of the whole list, so there must be room for all its
        // vertices, though only those of this command are filled in. Being static, it keeps its
        // memory between calls.
        scaled.resize(list.Vertices.size());
        for (auto const index : indices) {
            auto const& vertex = list.Vertices[std::size_t(index)];
            scaled[std::size_t(index)] = {vertex.U, std::min(vertex.V * rows->ScaleOfV, 1.f)};
        }
        picture = rows->Picture;
        uv = scaled.data();
        uvStride = sizeof(SDL_FPoint);
    }
    auto const texture = picture ? picture->Upload() : nullptr;
    // SDL takes the blend mode from the texture if there is one, and otherwise from the renderer.
    if (texture)
        SDL_SetTextureBlendMode(texture, PremultipliedBlend());
    else
        SDL_SetRenderDrawBlendMode(renderer, PremultipliedBlend());
    SDL_RenderGeometryRaw(renderer, texture, &vertices->position.x, sizeof(SDL_Vertex), &vertices->color,
        sizeof(SDL_Vertex), &uv->x, uvStride, int(list.Vertices.size()), indices.data(), int(indices.size()),
        sizeof(int));
}

}

std::shared_ptr<Renderer> Renderer::Create(Options const& options)
{
    // Hints have to be set before the video system, the window and the renderer that read them are
    // created.
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // Else the first click on another window does nothing.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // Left to itself, SDL opens a window that nobody sees when the display can't be reached.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, options.IsVisible ? "x11,wayland" : "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Error(std::string("No video driver: ") + SDL_GetError());
        return nullptr;
    }

    // Made only once the video system runs, as the destructor shuts that down again. The failures
    // below can simply return, since the destructor also copes with a missing window or renderer.
    std::shared_ptr<Renderer> result(new Renderer());
    auto const flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN
        | (options.IsVisible ? SDL_WINDOW_RESIZABLE : 0);
    // Keeps the proportions when the height is cut. A window of 1080 by 1920 on a display with
    // 1000 usable rows gets 940 of them and a width of about 528.
    auto const widthAt = [&options](int height) { return height * options.Width / options.Height; };
    SDL_Rect display{};
    bool const mustFit = options.IsVisible && SDL_GetDisplayUsableBounds(0, &display) == 0;
    auto const height = mustFit ? std::min(options.Height, display.h - TitleBarHeight) : options.Height;
    result->_window = SDL_CreateWindow(
        options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, widthAt(height), height, Uint32(flags));
    if (result->_window)
        result->_renderer = SDL_CreateRenderer(result->_window, -1,
            SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE
                | (options.IsVisible ? SDL_RENDERER_PRESENTVSYNC : 0));
    if (!result->_renderer) {
        Log::Error(std::string("Nothing can be drawn: ") + SDL_GetError());
        return nullptr;
    }
    // A visible window stays hidden until Draw has its first picture, so that no empty one is
    // seen. One that isn't meant to be visible starts with false, so Draw doesn't show it.
    result->_isHidden = options.IsVisible;
    result->_id = ++s_lastId;
    s_latest = result.get();
    return result;
}

Renderer::~Renderer()
{
    // A newer renderer may have taken the place, which must then stay as it is.
    if (s_latest == this)
        s_latest = nullptr;
    // These textures belong to the renderer and have to be let go while it still exists.
    _maskTargets.clear();
    if (_renderer)
        SDL_DestroyRenderer(_renderer); // Takes its textures along.
    if (_window)
        SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Renderer* Renderer::Current() { return s_latest; }

// In pixels, which can be more than the window's own units on a dense display.
int Renderer::Width() const
{
    int width = 0;
    SDL_GetRendererOutputSize(_renderer, &width, nullptr);
    return width;
}

int Renderer::Height() const
{
    int height = 0;
    SDL_GetRendererOutputSize(_renderer, nullptr, &height);
    return height;
}

void Renderer::Draw(Scene& scene)
{
    _list.Build(scene, View::WholeScreen(scene));
    SDL_SetRenderTarget(_renderer, nullptr);
    Color32 const background = Background;
    SDL_SetRenderDrawColor(_renderer, background.R, background.G, background.B, 255);
    SDL_RenderClear(_renderer);
    Submit(_list, nullptr);
    if (std::exchange(_isHidden, false))
        SDL_ShowWindow(_window);
    SDL_RenderPresent(_renderer);
}

void Renderer::RenderTo(Texture& target, Scene& scene, View const& view, Color const& background)
{
    // Positions must be settled before the list is built from them.
    scene.GetLayoutQueue().Run();
    // A list of its own, so that a capture leaves the one for the screen alone.
    _captureList.Build(scene, view);
    auto const upload = target.Upload();
    SDL_SetRenderTarget(_renderer, upload);
    SDL_SetRenderDrawBlendMode(_renderer, SDL_BLENDMODE_NONE);
    // The target holds multiplied colours, so the background must be one too: white with alpha 0.5
    // is cleared to 0.5 in all four channels.
    Color32 const color =
        Color{background.R * background.A, background.G * background.A, background.B * background.A, background.A};
    SDL_SetRenderDrawColor(_renderer, color.R, color.G, color.B, color.A);
    SDL_RenderClear(_renderer);
    // Submit needs to know the target in order to come back to it after a mask.
    Submit(_captureList, upload);
    SDL_SetRenderTarget(_renderer, nullptr);
}

TexturePtr Renderer::Render(Scene& scene, View const& view, Color const& background)
{
    auto const target = Texture::CreateTarget(view.Width, view.Height);
    RenderTo(*target, scene, view, background);
    // Copies the pixels back from the graphics card, so the result can be read and encoded, unlike
    // a mere target. They stay multiplied by their alpha, as Png::Encode expects.
    return std::make_shared<Texture>(view.Width, view.Height, Read(*target), /*isReadable=*/true);
}

std::vector<uint32_t> Renderer::Read(Texture& target)
{
    // Starts as transparent black, which is what remains where nothing could be read.
    std::vector<uint32_t> pixels(std::size_t(target.Width()) * std::size_t(target.Height()));
    SDL_SetRenderTarget(_renderer, target.Upload());
    if (SDL_RenderReadPixels(_renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data(), target.Width() * 4) != 0)
        Log::Error(std::string("The picture can't be read back: ") + SDL_GetError());
    SDL_SetRenderTarget(_renderer, nullptr);
    return pixels;
}

void Renderer::Submit(DrawList const& list, SDL_Texture* target)
{
    struct Masked {
        TexturePtr Picture;
        SDL_Texture* Outer;
    };
    // A stack, as masks can lie within each other. Each entry remembers the target to return to,
    // and every EndMask needs its BeginMask before it.
    std::vector<Masked> masks;

    // No real clip has a negative size, so the first command sets its own.
    DrawList::PixelRect clip{0, 0, -1, -1};
    auto const setClip = [&](DrawList::PixelRect const& wanted) {
        if (wanted == clip)
            return;
        clip = wanted;
        SDL_Rect const rect{clip.X, clip.Y, clip.Width, clip.Height};
        SDL_RenderSetClipRect(_renderer, &rect);
    };
    for (auto const& command : list.Commands) {
        using enum DrawList::Command::Kind;
        switch (command.What) {
        case Triangles:
            setClip(command.Clip);
            DrawTriangles(_renderer, list, command);
            break;
        case BeginMask: {
            // A texture can't be without pixels, even if the mask is empty.
            auto const width = std::max(1, command.Clip.Width);
            auto const height = std::max(1, command.Clip.Height);
            auto const free = std::find_if(_maskTargets.begin(), _maskTargets.end(),
                [&](TexturePtr const& texture) { return texture->Width() == width && texture->Height() == height; });
            TexturePtr picture;
            if (free != _maskTargets.end()) {
                // Taken out of the store while in use, so that a mask of the same size inside this
                // one gets another.
                picture = std::move(*free);
                _maskTargets.erase(free);
            } else {
                picture = Texture::CreateTarget(width, height);
            }
            masks.push_back({picture, target});
            target = picture->Upload();
            SDL_SetRenderTarget(_renderer, target);
            // The clip doesn't carry over to another target. Forgetting it makes the next command
            // set it, even if it is equal to the last.
            clip = {0, 0, -1, -1};
            // A used picture still holds what the last mask drew, so it is made transparent.
            SDL_SetRenderDrawColor(_renderer, 0, 0, 0, 0);
            SDL_RenderClear(_renderer);
            break;
        }
        case EndMask: {
            // The last command may have left a smaller clip, which would keep some corners from
            // being cut.
            setClip({0, 0, command.Clip.Width, command.Clip.Height});
            RoundCorners(command.Clip.Width, command.Clip.Height, command.Radius);
            auto const masked = std::move(masks.back());
            masks.pop_back();
            target = masked.Outer;
            SDL_SetRenderTarget(_renderer, target);
            clip = {0, 0, -1, -1};
            setClip(command.OuterClip);
            SDL_Rect const place{command.Clip.X, command.Clip.Y, command.Clip.Width, command.Clip.Height};
            auto const picture = masked.Picture->Upload();
            SDL_SetTextureBlendMode(picture, PremultipliedBlend());
            SDL_RenderCopy(_renderer, picture, nullptr, &place);
            // Keeps up to eight pictures for the next masks and frames; others are freed once
            // nothing holds them.
            if (_maskTargets.size() < 8)
                _maskTargets.push_back(masked.Picture);
            break;
        }
        }
    }
    SDL_RenderSetClipRect(_renderer, nullptr);
}

// Takes away what lies between the rounded outline and the corners, softly at the edge.
void Renderer::RoundCorners(int width, int height, float radius)
{
    // Both keep their memory between calls, so rounding every frame seldom allocates.
    static std::vector<SDL_Vertex> vertices;
    static std::vector<int> indices;
    vertices.clear();
    indices.clear();
    Rect const box{0, 0, float(width), float(height)};
    auto const limit = std::min({radius, box.Width / 2, box.Height / 2});
    // The box is measured in pixels already, hence the 1.
    auto const& outline = Shapes::RoundedOutline(box, {radius, radius, radius, radius}, 1);
    auto const add = [](Vec2 position, Uint8 alpha) {
        vertices.push_back({{position.X, position.Y}, {0, 0, 0, alpha}, {0, 0}});
        return int(vertices.size()) - 1;
    };
    for (std::size_t i = 0; i + 1 < outline.size(); ++i) {
        auto const& from = outline[i];
        auto const& to = outline[i + 1];
        auto const middle = (from.Position + to.Position) * 0.5f;
        // Between two corners the outline runs along the edge: there is nothing to take away.
        if ((to.Position - from.Position).Length() > limit && from.Normal == to.Normal)
            continue;
        // The middle of a piece tells which corner it belongs to: in a box of 200 by 100, one
        // around 190, 95 belongs to 200, 100.
        Vec2 const corner{middle.X < box.Width / 2 ? 0 : box.Width, middle.Y < box.Height / 2 ? 0 : box.Height};
        // Half a pixel inside the outline everything is kept, half a pixel outside nothing is, and
        // the alpha between them makes the edge soft. Two triangles cover this strip and a third
        // reaches from it to the corner.
        auto const innerFrom = add(from.Position - from.Normal * 0.5f, 255);
        auto const innerTo = add(to.Position - to.Normal * 0.5f, 255);
        auto const outerFrom = add(from.Position + from.Normal * 0.5f, 0);
        auto const outerTo = add(to.Position + to.Normal * 0.5f, 0);
        auto const end = add(corner, 0);
        indices.insert(
            indices.end(), {innerFrom, outerFrom, outerTo, innerFrom, outerTo, innerTo, outerFrom, end, outerTo});
    }
    if (indices.empty())
        return;
    SDL_SetRenderDrawBlendMode(_renderer, KeepBlend());
    SDL_RenderGeometry(_renderer, nullptr, vertices.data(), int(vertices.size()), indices.data(), int(indices.size()));
}

}
