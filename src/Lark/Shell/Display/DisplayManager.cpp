/*
 * Tracks the screen's size, safe area and keyboard, and converts what the phone covers from pixels
 * to the units of the canvas or of a panel. Init has to run first, with the canvas: it subscribes
 * to the device and the scene, and reports the first values. Later changes pass through Refresh,
 * which compares them with the shared state and raises events only for real differences. The
 * getters ask the device and the scene anew at each call.
 */
#include "Lark/Shell/Display/DisplayManager.h"

#include <algorithm>

#include "Device/ScreenArea.h"
#include "Device/SystemInfo.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

// The share of the height that is kept free at the bottom while the phone doesn't say what its bars cover.
constexpr float UnknownSafeAreaFactor = 0.045f;

struct State {
    Handle<Node> Canvas;
    float KeyboardHeight = 0;
    Rect SafeArea;
    bool IsSafeAreaKnown = false;
    Subscriptions Changes;
};

// The one state of the process, created at first use.
State& Current()
{
    static State state;
    return state;
}

void Refresh()
{
    auto& state = Current();
    auto const keyboardHeight = Device::ScreenArea::Get().KeyboardHeight();
    // The input takes the height as a share of the screen: 960 pixels of 1920 are 0.5.
    // KeyboardHeight turns that share back into pixels.
    if (std::exchange(state.KeyboardHeight, keyboardHeight) != keyboardHeight)
        Scene::Current().GetInput().SetKeyboardHeight(keyboardHeight / float(DisplayManager::Height()));
    auto const area = DisplayManager::GetSafeArea();
    ScrollView::CoveredPixels = area.Bottom();
    // The new area is stored before the event is raised, so a listener that causes another Refresh
    // doesn't set off the same event again.
    if (std::exchange(state.SafeArea, area) != area)
        DisplayManager::OnSafeAreaChanged(area);
}

void TellResolution()
{
    // Refreshed first, so that listeners to the resolution find the scroll views and the safe area
    // up to date.
    Refresh();
    DisplayManager::OnResolutionChanged({float(DisplayManager::Width()), float(DisplayManager::Height())});
}

}

void DisplayManager::Init(Node* canvas)
{
    auto& state = Current();
    // Drops the subscriptions of an earlier Init, which would otherwise react twice, and forgets
    // the old safe area, so that it is compared afresh below.
    state = {};
    state.Canvas = canvas;
    Device::ScreenArea::Get().ShowSystemBars(true);
    state.Changes += Device::ScreenArea::Get().OnChanged.Add(Refresh);
    state.Changes += canvas->GetScene().OnScreenChanged.Add(TellResolution);
    state.Changes += canvas->GetScene().GetInput().OnKeyboardHeightChanged.Add([](float) { OnKeyboardChanged(); });
    // Needs the canvas to be set, as listeners may ask for GetSafeAreaOffset at once.
    TellResolution();
}

int DisplayManager::Width() { return Scene::Current().Screen().Width; }
int DisplayManager::Height() { return Scene::Current().Screen().Height; }

float DisplayManager::GetAspectRatio()
{
    // The same in portrait and landscape, and at least 1: 1080 by 1920 gives about 1.78 either
    // way.
    auto const [shorter, longer] = std::minmax({float(Width()), float(Height())});
    return longer / shorter;
}

void DisplayManager::SetSleepTimeout(int seconds) { Device::ScreenArea::Get().SetSleepTimeout(seconds); }

float DisplayManager::KeyboardHeight() { return GetKeyboardHeightRatio() * float(Height()); }
float DisplayManager::GetKeyboardHeightRatio() { return Scene::Current().GetInput().KeyboardHeight(); }

Rect DisplayManager::GetSafeArea()
{
    auto insets = Device::ScreenArea::Get().SafeInsets();
    auto& state = Current();
    // A phone with bars says nothing of them until its window has been laid out.
    state.IsSafeAreaKnown |= insets.Top > 0 || insets.Bottom > 0;
    // On a screen 2000 pixels high this keeps 90 free.
    if (!state.IsSafeAreaKnown && Device::SystemInfo::Get().PlatformName() == "Android")
        insets.Bottom = UnknownSafeAreaFactor * float(Height());
    // Measured from the lower left corner. With a height of 2400 and insets of 100 above and 60
    // below, Y is 60 and the height 2240.
    return {insets.Left, insets.Bottom, float(Width()) - insets.Left - insets.Right,
        float(Height()) - insets.Top - insets.Bottom};
}

DisplayManager::SafeAreaStruct DisplayManager::GetSafeAreaOffset()
{
    auto const area = GetSafeArea();
    auto const canvas = Current().Canvas.Get();
    // Without a canvas both factors become 1, and the result is in pixels. A canvas 1080 wide on a
    // screen of 540 pixels doubles the insets at the sides.
    auto const size = canvas ? canvas->Size() : Vec2{float(Width()), float(Height())};
    auto const x = size.X / float(Width());
    auto const y = size.Y / float(Height());
    return {
        (float(Height()) - area.Height - area.Y) * y,
        (float(Width()) - area.Width - area.X) * x,
        area.Y * y,
        area.X * x,
    };
}

DisplayManager::SafeAreaStruct DisplayManager::GetCoverOf(Node const& panel)
{
    // In screen pixels, like the safe area. A panel that reaches up to 2400 on a screen as high,
    // with a safe area ending at 2300, is covered by 100 pixels at the top.
    auto const place = panel.WorldRect();
    auto const area = GetSafeArea();
    // Nothing of an empty panel can be covered, and the divisions below need a size above 0.
    if (place.Width <= 0 || place.Height <= 0)
        return {};
    // Units of the panel per pixel, so that the result fits its own layout even when it is shown
    // scaled.
    auto const x = panel.Width() / place.Width;
    auto const y = panel.Height() / place.Height;
    // What lies beyond the screen, as a page does before it slides in, isn't covered.
    return {
        std::max(0.f, std::min(place.Top(), float(Height())) - area.Top()) * y,
        std::max(0.f, std::min(place.Right(), float(Width())) - area.Right()) * x,
        std::max(0.f, area.Bottom() - std::max(place.Bottom(), 0.f)) * y,
        std::max(0.f, area.Left() - std::max(place.Left(), 0.f)) * x,
    };
}

}
