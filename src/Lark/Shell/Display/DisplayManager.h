#pragma once

#include "Core/Event.h"
#include "Stage/Geometry.h"

namespace Lark::Stage {

class Node;

}

namespace Lark::Shell {

// Screen metrics for layouts, updated when the device reports a change.
class DisplayManager {
public:
    static constexpr float TallDeviceAspectRatio = 1.8f;
    static constexpr float ExtraTallDeviceAspectRatio = 2.5f;

    // The root canvas, whose units count.
    static void Init(Stage::Node* canvas);

    static int Width(); // Pixels.
    static int Height();
    static float GetAspectRatio(); // The longer side by the shorter one.
    static bool IsTallDevice() { return GetAspectRatio() > TallDeviceAspectRatio; }
    static bool IsExtraTallDevice() { return GetAspectRatio() > ExtraTallDeviceAspectRatio; }

    // Seconds until the screen sleeps: Device::ScreenArea::NeverSleep or SystemSetting.
    static void SetSleepTimeout(int seconds);

    static float KeyboardHeight(); // Pixels that the on-screen keyboard covers.
    static float GetKeyboardHeightRatio(); // The same as a fraction of the screen's height.

    // What no notch or system bar covers, in pixels from the lower left corner.
    static Stage::Rect GetSafeArea();

    // The safe area's inset at each edge, in canvas units.
    struct SafeAreaStruct {
        float Top = 0;
        float Right = 0;
        float Bottom = 0;
        float Left = 0;
    };
    static SafeAreaStruct GetSafeAreaOffset();
    // The insets that overlap a page or panel, in its own units; 0 at edges that it doesn't reach.
    static SafeAreaStruct GetCoverOf(Stage::Node const& panel);

    static inline Event<> OnKeyboardChanged;
    static inline Event<Stage::Vec2> OnResolutionChanged;
    static inline Event<Stage::Rect> OnSafeAreaChanged;
};

}
