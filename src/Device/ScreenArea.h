#pragma once

#include <memory>

#include "Core/Event.h"
#include "Device/Provided.h"

namespace Lark::Device {

// Distances from the four edges of the screen, in pixels.
struct ScreenInsets {
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
    float Left = 0;

    bool operator==(ScreenInsets const&) const = default;
};

// What the device itself takes of the screen: notches and bars, the on-screen keyboard.
class ScreenArea : public Provided<ScreenArea> {
public:
    // What notches, rounded corners and system bars cover.
    virtual ScreenInsets SafeInsets() const = 0;
    // Pixels that the on-screen keyboard covers from below; 0 while it is closed.
    virtual float KeyboardHeight() const = 0;

    virtual void ShowStatusBar(bool show) = 0;
    virtual void ShowNavigationBar(bool show) = 0;
    // White icons in the system bars, for dark screens; otherwise dark ones.
    virtual void UseWhiteIcons(bool white) = 0;

    // The insets or the keyboard have changed.
    Event<> OnChanged;

    static std::unique_ptr<ScreenArea> Create();
};

// A screen with nothing in its way until somebody says so.
class SimulatedScreenArea final : public ScreenArea {
public:
    ScreenInsets SafeInsets() const override { return _insets; }
    float KeyboardHeight() const override { return _keyboardHeight; }
    void ShowStatusBar(bool show) override { IsStatusBarShown = show; }
    void ShowNavigationBar(bool show) override { IsNavigationBarShown = show; }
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

    bool IsStatusBarShown = true;
    bool IsNavigationBarShown = true;
    bool HasWhiteIcons = false;

private:
    ScreenInsets _insets;
    float _keyboardHeight = 0;
};

}
