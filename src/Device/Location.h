#pragma once

#include <memory>
#include <optional>

#include "Device/Provided.h"

namespace Lark::Device {

enum class LocationStatus { Stopped = 0, Initializing = 1, Running = 2, Failed = 3 };

// One reading of the receiver.
struct LocationFix {
    double Latitude = 0; // Degrees.
    double Longitude = 0;
    float HorizontalAccuracy = 0; // Metres.
    float VerticalAccuracy = 0;
};

// Where the device is. The receiver drains the battery, so it runs only between Start and Stop.
class Location : public Provided<Location> {
public:
    // The switch in the system settings. Whether this application may use it is a question for IDevicePermission.
    virtual bool IsEnabledByUser() const = 0;
    virtual LocationStatus Status() const = 0;

    // In metres: the accuracy wanted, and how far the device must move for a new fix. Harmless while it runs.
    virtual void Start(float desiredAccuracy, float updateDistance) = 0;
    virtual void Stop() = 0;

    // The newest fix, which stays after Stop. None until the receiver has had one.
    virtual std::optional<LocationFix> LastFix() const = 0;

    // For developers: a position that goes before the receiver's, until it is taken away again.
    virtual void Simulate(std::optional<LocationFix> position) = 0;

    static std::unique_ptr<Location> Create();
};

// Is wherever a test or a script puts it, and reports even the smallest move. Without a position it is switched off.
class SimulatedLocation final : public Location {
public:
    bool IsEnabledByUser() const override { return _position.has_value(); }
    LocationStatus Status() const override { return _status; }
    void Start(float desiredAccuracy, float updateDistance) override;
    void Stop() override { _status = LocationStatus::Stopped; }
    std::optional<LocationFix> LastFix() const override { return _lastFix; }

    void Simulate(std::optional<LocationFix> position) override { position ? SetPosition(*position) : SwitchOff(); }

    void SetPosition(LocationFix position);
    void SwitchOff();

private:
    std::optional<LocationFix> _position;
    std::optional<LocationFix> _lastFix;
    LocationStatus _status = LocationStatus::Stopped;
};

}
