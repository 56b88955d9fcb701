#pragma once

#include "Stage/Geometry.h"

#include <functional>
#include <memory>
#include <string>

union SDL_Event;

namespace Lark::Stage {

class Renderer;
class Scene;

// A phone-shaped desktop window, as large as the screen allows. The mouse acts as a finger, the wheel scrolls, and
// escape is the back key. Touch screens work too.
class Window {
public:
    // Null without a display.
    static std::unique_ptr<Window> Open(Scene& scene, std::string const& title);
    ~Window();

    // Runs frames until the window is closed, and sleeps while nothing is to be done.
    void Run();
    void Close() { _isOpen = false; }
    void Minimize();
    void BringToFront();
    void MoveAside(); // To the right of where it opens, as far as the screen goes.
    void SetIcon(std::string const& path); // Of a picture among the packaged files.

    bool WatchesTemplates = false; // Reloads templates and the theme when they are saved.
    std::function<void(bool hasFocus)> OnFocus;
    std::function<void()> OnLowMemory; // The system reports low memory.

private:
    Window(Scene& scene, std::shared_ptr<Renderer> renderer);
    void Take(SDL_Event const& event);
    void FitDisplay();
    void PlaceCandidates();
    Vec2 ToPixels(float x, float y) const; // From the window's units to pixels from the lower left corner.
    int FingerFor(int64_t id);

    Scene& _scene;
    std::shared_ptr<Renderer> _renderer;
    bool _isOpen = true;
    int64_t _fingers[10] = {}; // Which finger has which number; 0 is free.
};

}
