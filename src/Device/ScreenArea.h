#pragma once

#include <memory>

#include "Core/Event.h"
#include "Device/Provided.h"

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Device {

// Distances from the four edges of the screen, in pixels.
struct ScreenInsets {
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
    float Left = 0;

    bool operator==(ScreenInsets const&) const = default;
};

// How the device is held.
enum class Orientation { Unknown = 0, Portrait = 1, PortraitUpsideDown = 2, LandscapeLeft = 3, LandscapeRight = 4 };
EnumNames const& NamesOf(Orientation);

// The device's screen: the areas covered by notches, system bars and the keyboard, its orientation and its sleep
// timeout.
class ScreenArea : public Provided<ScreenArea> {
public:
    // What notches, rounded corners and system bars cover.
    virtual ScreenInsets SafeInsets() const = 0;
    // Pixels that the on-screen keyboard covers from below; 0 while it is closed.
    virtual float KeyboardHeight() const = 0;

    // Unknown while it lies flat. What is shown stays upright.
    virtual Orientation GetOrientation() const = 0;

    // Seconds without a touch until the screen sleeps.
    static constexpr int NeverSleep = -1;
    static constexpr int SystemSetting = -2;
    virtual void SetSleepTimeout(int seconds) = 0;

    virtual void ShowSystemBars(bool show) = 0; // The status and the navigation bar, which come and go together.
    // White icons in the system bars, for dark screens; otherwise dark ones.
    virtual void UseWhiteIcons(bool white) = 0;

    // The insets, the keyboard or the orientation have changed.
    Event<> OnChanged;

    static std::unique_ptr<ScreenArea> Create();
};

// Has no insets and no keyboard until they are set.
class SimulatedScreenArea final : public ScreenArea {
public:
    ScreenInsets SafeInsets() const override { return _insets; }
    float KeyboardHeight() const override { return _keyboardHeight; }
    Orientation GetOrientation() const override { return _orientation; }
    void SetSleepTimeout(int seconds) override { SleepTimeout = seconds; }
    void ShowSystemBars(bool show) override { AreSystemBarsShown = show; }
    void UseWhiteIcons(bool white) override { HasWhiteIcons = white; }

    void SetSafeInsets(ScreenInsets insets)
    {
        _insets = insets;
        OnChanged();
    }
    void SetKeyboardHeight(float height)
    {
        _keyboardHeight = height;
        OnChanged();
    }

    void Turn(Orientation orientation)
    {
        _orientation = orientation;
        OnChanged();
    }

    int SleepTimeout = SystemSetting;
    bool AreSystemBarsShown = true;
    bool HasWhiteIcons = false;

private:
    ScreenInsets _insets;
    float _keyboardHeight = 0;
    Orientation _orientation = Orientation::Portrait;
};

}
