#pragma once

#include "App/PictureCamera.h"
#include "App/Scripting/Network.h"
#include "App/Scripting/Step.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Device/Clock.h"
#include "Device/Location.h"
#include "Device/ScreenArea.h"
#include "Device/Speaker.h"
#include "Device/SystemInfo.h"
#include "Stage/Scene.h"

#include <memory>
#include <string>
#include <string_view>

namespace Lark::App {

// The device that a script runs Lark on, and the steps that change it. They work before Lark has started too.
class Handset {
public:
    Handset();

    static bool Knows(std::string_view verb);
    Failure Run(Step step); // For a verb that it knows.

    Stage::ScreenSize Screen() const { return _screen; }
    void Attach(Stage::Scene& scene); // Lark has started. No step may run after the end of its scene.

private:
    // The real clock, moved.
    struct ShiftedClock final : Device::Clock {
        DateTime UtcNow() const override { return Real->UtcNow() + Shift; }
        DateTime LocalNow() const override { return Real->LocalNow() + Shift; }
        double Uptime() const override { return Real->Uptime() + SkippedSeconds; }
        std::string TimeZone() const override { return Real->TimeZone(); }

        std::unique_ptr<Clock> Real = Clock::Create();
        TimeSpan Shift;
        double SkippedSeconds = 0;
    };

    using Action = Failure (Handset::*)(Step&);
    static Action FindAction(std::string_view verb);

    Failure SetNetwork(Step& step);
    Failure MoveClock(Step& step);
    Failure SetLanguage(Step& step);
    Failure SetPosition(Step& step);
    Failure SetCamera(Step& step);
    Failure SetScreen(Step& step);
    Failure SetKeyboard(Step& step);
    void UpdateKeyboard();

    Device::StandIn<Network> _network;
    Device::StandIn<ShiftedClock> _clock;
    Device::StandIn<Device::SimulatedSystemInfo> _system;
    Device::StandIn<Device::SimulatedLocation> _location;
    Device::StandIn<Device::SimulatedScreenArea> _area;
    Device::StandIn<PictureCamera> _camera;
    Device::StandIn<Device::SimulatedSpeaker> _speaker;
    Stage::ScreenSize _screen;
    Stage::Scene* _scene = nullptr;
    bool _hasKeyboard = false;
    Handle<Stage::Node> _keyboard; // Made when it first comes up.
    Subscription _keyboardWanted;
};

}
