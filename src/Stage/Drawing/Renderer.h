#pragma once

#include "Stage/Color.h"
#include "Stage/Drawing/DrawList.h"
#include "Stage/Drawing/Texture.h"

#include <memory>
#include <string>
#include <vector>

struct SDL_Renderer;
struct SDL_Window;

namespace Lark::Stage {

// Draws scenes on the GPU: into a window, or without a display into pictures only.
class Renderer {
public:
    struct Options {
        std::string Title = "Lark";
        int Width = 1080;   // Of the window, in the system's units.
        int Height = 1920;
        bool IsVisible = false;
    };

    // Null if rendering isn't possible on this machine; the log says why.
    static std::shared_ptr<Renderer> Create(Options const& options);
    ~Renderer();
    Renderer(Renderer const&) = delete;
    Renderer& operator=(Renderer const&) = delete;

    // The existing renderer, if any. Textures are uploaded to it.
    static Renderer* Current();
    uint64_t Id() const { return _id; }
    SDL_Renderer* GetSdlRenderer() const { return _renderer; }
    SDL_Window* GetWindow() const { return _window; }

    // Pixels that a frame has.
    int Width() const;
    int Height() const;

    void Draw(Scene& scene); // The whole screen into the window.

    // Draws into a picture that can be read. Pending layout and changes are applied first.
    TexturePtr Render(Scene& scene, View const& view, Color const& background = Color::Clear());
    // The same into a picture that stays on the GPU.
    void RenderTo(Texture& target, Scene& scene, View const& view, Color const& background);
    TexturePtr Capture(Scene& scene) { return Render(scene, View::WholeScreen(scene), Background); }
    // Pixels of a target.
    std::vector<uint32_t> Read(Texture& target);

    Color Background{1, 1, 1, 1};

private:
    Renderer() = default;
    void Submit(DrawList const& list, SDL_Texture* target);
    void RoundCorners(int width, int height, float radius);

    SDL_Window* _window = nullptr;
    SDL_Renderer* _renderer = nullptr;
    bool _isHidden = false; // Until there is something to see.
    uint64_t _id = 0;
    DrawList _list;
    DrawList _captureList;
    std::vector<TexturePtr> _maskTargets; // Free ones, for the next mask of that size.
};

}
