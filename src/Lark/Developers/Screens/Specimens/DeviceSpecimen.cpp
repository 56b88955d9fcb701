// What the page resources/UI/Developers/SpecimenDevice.xml does.

#include "Core/Format.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Device/Location.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Input/Pointer.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <stdexcept>

namespace Lark::Developers {

using namespace Stage;

namespace {

// Shows live readings from the device: position, time, focus, keyboard and touches. OnStart takes
// the starting times and subscribes to events, and OnUpdate then rewrites the labels that no event
// announces. Two buttons throw on purpose, one uncaught here and one reported.
class DeviceSpecimen : public Component, public PointerClickHandler {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<DeviceSpecimen>({
            Field<&DeviceSpecimen::_position>(),
            Field<&DeviceSpecimen::_clock>(),
            Field<&DeviceSpecimen::_focus>(),
            Field<&DeviceSpecimen::_keyboard>(),
            Field<&DeviceSpecimen::_touch>(),
            Handler<&DeviceSpecimen::OnClick_Popup>(),
            Handler<&DeviceSpecimen::OnClick_Throw>(),
            Handler<&DeviceSpecimen::OnClick_ThrowAndReport>(),
        });
        return table;
    }

    // Taps and pinches write to the same label, so it shows whichever came last.
    void OnPointerClick(PointerEvent& event) override { _touch->SetText(Format::Text("Taps: {0}", event.ClickCount)); }

protected:
    void OnStart() override
    {
        // Both clocks are read at the same moment, so the two spans shown later have a common
        // beginning.
        _startTime = Device::Clock::Get().UtcNow();
        _startUptime = Device::Clock::Get().Uptime();
        _subscriptions += Device::Lifecycle::Get().OnFocus.Add(
            [this](bool hasFocus) { _focus->SetText(hasFocus ? "Back again" : "In the background"); });
        // The gesture is added in code to this component's own node, so the page need not contain
        // it.
        _subscriptions += GetNode()->AddComponent<PinchGesture>()->OnGesture.Add(
            [this](Gesture const& pinch) { _touch->SetText(Format::Text("Pinched to {0:F1}", pinch.Scale)); });
    }

    void OnUpdate() override
    {
        auto& location = Device::Location::Get();
        // Asked for on every update, so the location also starts again after OnDisable has stopped
        // it, without a handler of its own for that.
        location.Start(1, 1);
        // The last fix is read only while the service is running; in any other state an old
        // position must not pass for a current one.
        auto const fix = location.Status() == Device::LocationStatus::Running ? location.LastFix() : std::nullopt;
        // Five decimals of a degree of latitude are about one metre, fine enough to see a tester
        // walk.
        _position->SetText(!fix
                ? "No position"
                : Format::Text("{0:F5}, {1:F5} within {2} m", fix->Latitude, fix->Longitude, fix->HorizontalAccuracy));
        auto const& clock = Device::Clock::Get();
        // Both spans are in seconds and are divided into hours: 7200 seconds show as 2 h. Each is
        // measured against its own clock, so a changed system time makes the two figures differ.
        _clock->SetText(Format::Text("Open for {0:F0} h, by the wall clock {1:F0} h",
            (clock.Uptime() - _startUptime) / 3600, (clock.UtcNow() - _startTime).TotalSeconds() / 3600));
        _keyboard->SetText(Format::Text("Keyboard: {0:F0} px", Shell::DisplayManager::KeyboardHeight()));
    }

    // Ends the location requests when the page is hidden, so they do not go on in the background.
    void OnDisable() override { Device::Location::Get().Stop(); }

private:
    void OnClick_Popup() { Shell::PopupManager::Ok("A popup", "It covers the page.", "OK"); }
    // Nothing in this class catches it, so it leaves the handler and shows how the app takes an
    // unexpected error.
    void OnClick_Throw() { throw std::logic_error("Thrown on purpose"); }
    void OnClick_ThrowAndReport()
    {
        try {
            OnClick_Throw();
        } catch (...) {
            // std::current_exception gives the thrown error only while it is being handled, so the
            // call has to stay inside the catch block.
            Services::Need<Analytics::CrashReport>().LogException(std::current_exception());
        }
    }

    Handle<Label> _position;
    Handle<Label> _clock;
    Handle<Label> _focus;
    Handle<Label> _keyboard;
    Handle<Label> _touch;
    DateTime _startTime;
    double _startUptime = 0;
    // The focus and pinch callbacks capture "this", so they are kept with the component.
    Subscriptions _subscriptions;
};

ComponentType const Registered = ComponentType::Add<DeviceSpecimen>("DeviceSpecimen");

}

}
