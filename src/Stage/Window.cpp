/*
 * Shows a scene in an SDL window, turns SDL events into pointer, key, wheel and text input, and
 * runs the frames until the window is closed. Open tunes the heap and makes the renderer, and the
 * constructor connects it to the scene. Run then hands the waiting events to Take, draws a frame
 * and sleeps as long as FramePacer says. SDL measures from the top in window units or fractions,
 * the scene from the bottom in screen pixels, so positions are converted in both directions.
 */
#include "Stage/Window.h"

#include "Core/MainLoop.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/FramePacer.h"
#include "Stage/Input/Input.h"
#include "Stage/Resources.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/EditableText.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <malloc.h>
#include <thread>

namespace Lark::Stage {

namespace {

constexpr double SecondsBetweenReloads = 0.5;

// Android's back button counts as Escape. Other letters than these five become Key::Other, as
// typed text arrives separately with SDL_TEXTINPUT.
Key KeyOf(SDL_Keycode code)
{
    switch (code) {
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Key::Return;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return Key::Escape;
    case SDLK_BACKSPACE:
        return Key::Backspace;
    case SDLK_DELETE:
        return Key::Delete;
    case SDLK_LEFT:
        return Key::Left;
    case SDLK_RIGHT:
        return Key::Right;
    case SDLK_UP:
        return Key::Up;
    case SDLK_DOWN:
        return Key::Down;
    case SDLK_HOME:
        return Key::Home;
    case SDLK_END:
        return Key::End;
    case SDLK_TAB:
        return Key::Tab;
    case SDLK_a:
        return Key::A;
    case SDLK_c:
        return Key::C;
    case SDLK_v:
        return Key::V;
    case SDLK_x:
        return Key::X;
    case SDLK_z:
        return Key::Z;
    default:
        return Key::Other;
    }
}

// Of the fastest display, as the window may be moved there.
double RefreshRate()
{
    int fastest = 0;
    for (int display = 0; display < SDL_GetNumVideoDisplays(); ++display) {
        SDL_DisplayMode mode{};
        if (SDL_GetCurrentDisplayMode(display, &mode) == 0)
            fastest = std::max(fastest, mode.refresh_rate);
    }
    // SDL gives whole numbers, so 59.94 Hz may come as 59, which makes 60 here. If no display
    // tells its rate, 60 is assumed.
    return fastest > 0 ? fastest + 1 : 60; // It was rounded.
}

}

std::unique_ptr<Window> Window::Open(Scene& scene, std::string const& title)
{
    // Without X11 or Wayland there is no window to open, so the caller must expect null.
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        return nullptr;
    // Pictures as large as the window get memory of their own. In the heap, each new size would leave a hole.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // Setting a threshold by hand also stops glibc from adjusting both by itself, so they stay at
    // 1 MiB and 64 MiB.
    mallopt(M_TRIM_THRESHOLD, 64 << 20); // Or the heap would shrink and grow while a list is scrolled.
    auto const renderer = Renderer::Create({.Title = title, .IsVisible = true});
    if (!renderer)
        return nullptr;
    return std::unique_ptr<Window>(new Window(scene, renderer));
}

Window::Window(Scene& scene, std::shared_ptr<Renderer> renderer) : _scene(scene), _renderer(std::move(renderer))
{
    _scene.SetScreen({_renderer->Width(), _renderer->Height()});
    _scene.SetRenderer(_renderer);
    FitDisplay();
    SDL_StartTextInput();
    // Posted work from other threads ends the sleep between two frames.
    MainLoop::SetWakeUp([] {
        // SDL_PushEvent may be called from any thread. The event carries nothing: Take ignores it,
        // and Run doesn't count it as input.
        SDL_Event event{};
        event.type = SDL_USEREVENT;
        SDL_PushEvent(&event);
    });
}

Window::~Window()
{
    MainLoop::SetWakeUp(nullptr);
    _scene.SetRenderer(nullptr);
}

// Wider than a phone there is nothing to see.
void Window::FitDisplay()
{
    auto const window = _renderer->GetWindow();
    Renderer::Options const phone;
    SDL_Rect display{};
    // Multiplies before dividing, as Width / Height in whole numbers would be 0 for an upright
    // phone. With 9 to 16, a usable height of 1600 allows a width of 900.
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &display) == 0)
        SDL_SetWindowMaximumSize(window, display.h * phone.Width / phone.Height, display.h);
}

Vec2 Window::ToPixels(float x, float y) const
{
    // Starts at 1 so that the division below holds even if SDL writes no size.
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(_renderer->GetWindow(), &width, &height);
    auto const& screen = _scene.Screen();
    // In a window of 500 x 1000 with a screen of 1000 x 2000, the point (100, 250) becomes (200,
    // 1500).
    return {x * float(screen.Width) / float(width), float(screen.Height) - y * float(screen.Height) / float(height)};
}

// Gives a finger the index of its place in _fingers, which it keeps until Take clears the place on
// SDL_FINGERUP. If ids 70 and 71 hold 0 and 1 and 70 is lifted, the next new finger gets 0 while
// 71 stays 1.
int Window::FingerFor(int64_t id)
{
    // Places hold the id plus one, so that 0 can mean free even though SDL may use 0 as an id.
    auto place = std::find(std::begin(_fingers), std::end(_fingers), id + 1);
    if (place == std::end(_fingers))
        place = std::find(std::begin(_fingers), std::end(_fingers), 0);
    if (place == std::end(_fingers))
        return 9;
    *place = id + 1;
    return int(place - std::begin(_fingers));
}

// An input method shows its choices beside the caret.
void Window::PlaceCandidates()
{
    auto const node = _scene.GetInput().Selected();
    auto const field = node ? node->GetComponent<EditableText>() : nullptr;
    if (!field)
        return;
    auto const caret = field->CaretRect();
    auto const top = node->ToWorld({caret.Left(), caret.Top()});
    auto const bottom = node->ToWorld({caret.Right(), caret.Bottom()});
    int height = 1;
    SDL_GetWindowSize(_renderer->GetWindow(), nullptr, &height);
    auto const& screen = _scene.Screen();
    float const scale = float(height) / float(screen.Height);
    // Back from screen pixels to window units, with y from the top. For a screen 2000 high in a
    // window 1000 high, a caret from 1500 down to 1440 is placed at 250 with a height of 30.
    SDL_Rect const place{
        int(top.X * scale), int((float(screen.Height) - top.Y) * scale), 1, int((top.Y - bottom.Y) * scale)};
    SDL_SetTextInputRect(&place);
}

void Window::Take(SDL_Event const& event)
{
    auto& input = _scene.GetInput();
    auto const& screen = _scene.Screen();
    auto const touched = [&] {
        // SDL gives touches as fractions of the window: (0.5, 0.25) on a screen of 1000 x 2000 is
        // (500, 1500).
        return Vec2{event.tfinger.x * float(screen.Width), (1 - event.tfinger.y) * float(screen.Height)};
    };
    switch (event.type) {
    case SDL_QUIT:
        // Only a flag: Run still takes the remaining events and runs one frame before it ends.
        _isOpen = false;
        break;
    case SDL_APP_LOWMEMORY:
        if (OnLowMemory)
            OnLowMemory();
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
            _scene.SetScreen({_renderer->Width(), _renderer->Height()});
        else if (event.window.event == SDL_WINDOWEVENT_EXPOSED)
            _scene.RequestDraw();
        else if (event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED)
            FitDisplay();
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) {
            for (auto const finger : input.HeldPointers())
                input.PointerCancel(finger->Id); // It may be lifted elsewhere.
        }
        // Comes after the pointers were cancelled, so nothing is held any more when OnFocus(false)
        // is called.
        if (OnFocus
            && (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_RESTORED))
            OnFocus(event.window.event == SDL_WINDOWEVENT_RESTORED);
        break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) {
            SDL_CaptureMouse(SDL_TRUE); // The finger may leave the window.
            input.PointerDown(PointerEvent::Mouse, ToPixels(float(event.button.x), float(event.button.y)));
        } else if (event.button.button == SDL_BUTTON_RIGHT) {
            input.PressSecondary();
        }
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
            SDL_CaptureMouse(SDL_FALSE);
            input.PointerUp(PointerEvent::Mouse, ToPixels(float(event.button.x), float(event.button.y)));
        } else if (event.button.button == SDL_BUTTON_X1) {
            // The mouse's back button acts as Escape, on release rather than on press.
            input.PressKey({Key::Escape});
        }
        break;
    case SDL_MOUSEMOTION:
        input.PointerMove(PointerEvent::Mouse, ToPixels(float(event.motion.x), float(event.motion.y)));
        break;
    case SDL_MOUSEWHEEL:
        input.Wheel(ToPixels(float(event.wheel.mouseX), float(event.wheel.mouseY)),
            {event.wheel.preciseX, event.wheel.preciseY});
        break;
    case SDL_FINGERDOWN:
        input.PointerDown(FingerFor(event.tfinger.fingerId), touched());
        break;
    case SDL_FINGERMOTION:
        input.PointerMove(FingerFor(event.tfinger.fingerId), touched());
        break;
    case SDL_FINGERUP: {
        auto const finger = FingerFor(event.tfinger.fingerId);
        input.PointerUp(finger, touched());
        // Freed only after PointerUp has used the number, so that the next finger can have it.
        _fingers[finger] = 0;
        break;
    }
    case SDL_TEXTINPUT:
        input.Type(event.text.text);
        break;
    case SDL_TEXTEDITING: {
        std::string const text = event.edit.text;
        auto caret = text.begin(); // The event counts characters.
        // Compose takes an offset in bytes. Each step skips UTF-8 continuation bytes (10xxxxxx),
        // so one character into a text that begins with a two-byte letter gives 2. A start beyond
        // the text stops at its end.
        for (int i = 0; i < event.edit.start && caret != text.end(); ++i)
            caret = std::find_if(caret + 1, text.end(), [](char c) { return (uint8_t(c) & 0xC0) != 0x80; });
        input.Compose(text, int(caret - text.begin()));
        PlaceCandidates();
        break;
    }
    case SDL_KEYDOWN: {
        auto const modifiers = event.key.keysym.mod;
        // Ctrl and the Command or Windows key count as the same modifier. Key repeats aren't
        // filtered out, so a held key is pressed again and again.
        input.PressKey({KeyOf(event.key.keysym.sym), (modifiers & KMOD_SHIFT) != 0,
            (modifiers & (KMOD_CTRL | KMOD_GUI)) != 0, (modifiers & KMOD_ALT) != 0});
        break;
    }
    default:
        break;
    }
}

void Window::SetIcon(std::string const& path)
{
    // If the picture can't be loaded, the window keeps its icon. SDL copies the surface, so it can
    // be freed here.
    std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> const icon(
        IMG_Load(Resources::Find(path).c_str()), &SDL_FreeSurface);
    if (icon)
        SDL_SetWindowIcon(_renderer->GetWindow(), icon.get());
}

void Window::Minimize() { SDL_MinimizeWindow(_renderer->GetWindow()); }

void Window::BringToFront()
{
    auto const window = _renderer->GetWindow();
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) // A maximised one would shrink.
        SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Window::MoveAside()
{
    auto const window = _renderer->GetWindow();
    int x = 0;
    int y = 0;
    int width = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, nullptr);
    SDL_Rect display{};
    // One window width to the right, but not beyond the right edge of display 0. At x = 1200 with
    // a width of 500, a display 1920 wide allows 1420 instead of 1700.
    if (SDL_GetDisplayUsableBounds(0, &display) == 0)
        SDL_SetWindowPosition(window, std::min(x + width, display.x + display.w - width), y);
}

void Window::Run()
{
    FramePacer pacer(_scene);
    pacer.RefreshRate = RefreshRate();
    double nextReload = 0;
    while (_isOpen) {
        for (SDL_Event event; SDL_PollEvent(&event);) {
            // A wake-up from posted work is no user input, so the pacer isn't told of it.
            if (event.type != SDL_USEREVENT)
                pacer.NoteInput();
            Take(event);
        }
        if (WatchesTemplates && MainLoop::Now() >= nextReload) {
            Templates::ReloadChanged();
            // Takes the time again, so the pause counts from the end of the reload, however long
            // that took.
            nextReload = MainLoop::Now() + SecondsBetweenReloads;
        }
        pacer.RunFrame();
        auto const seconds = pacer.SecondsToSleep();
        // No time left, or closed meanwhile: the loop condition decides at once.
        if (seconds <= 0 || !_isOpen)
            continue;
        bool const isIdle = pacer.IsIdle();
        // Without a place to store it, the event stays in the queue for the next SDL_PollEvent.
        // Rounded up, as 0.4 ms would otherwise become 0 and the loop would spin. An event may end
        // this wait early, so the sleep below asks the pacer again for what is left.
        if (!pacer.HasDrawn())
            SDL_WaitEventTimeout(nullptr, int(std::ceil(seconds * 1000)));
        // A mouse moves up to a thousand times a second. Unless Lark was idle, that waits for the next frame.
        if (!isIdle && (pacer.HasDrawn() || !SDL_HasEvent(SDL_USEREVENT)))
            std::this_thread::sleep_for(std::chrono::duration<double>(pacer.SecondsToSleep()));
        // One frame takes the time slept and runs the timers. The next, at once, sees what they did and takes the input,
        // so that a new touch doesn't count as held for all that time.
        if (isIdle)
            pacer.RunFrame();
    }
}

}
