#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <set>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Device/Location.h"
#include "Lark/Base/Services.h"
#include "Lark/Maps/Model/Geolocation.h"
#include "Stage/Geometry.h"

namespace Lark::Shell {
class DeviceManager;
}

namespace Lark::Maps {

// Something that wants the device's position. The receiver runs while at least one is registered.
class ILocation {
public:
    virtual ~ILocation() = default;
};

// Follows the device's position. A screen calls EnsurePermissions and Register when it opens, and Unregister when it closes.
class LocationService final : public IAppService, public Trackable {
public:
    struct LocationData {
        Stage::Vec2 LocationVector; // Longitude and latitude.
        Stage::Vec2 LocationAccuracy; // Horizontal and vertical, in metres.

        bool IsZero() const; // (0, 0) stands for no position.
        Geolocation AsGeolocation() const { return {.Latidute = LocationVector.Y, .Longitude = LocationVector.X}; }

        // Compare by place alone, whatever the accuracy.
        static bool Equals(LocationData const& a, LocationData const& b);
        static std::size_t GetHashCode(LocationData const& data);

        friend bool operator==(LocationData const&, LocationData const&) = default;
    };

    // The device is read every `pollRate` while the receiver runs, and every `checkRate` while it is wanted but doesn't.
    LocationService(Shell::DeviceManager& deviceManager, TimeSpan pollRate, TimeSpan checkRate);
    ~LocationService() override;

    void Register(ILocation const* listener);
    void Unregister(ILocation const* listener) { _iLocations.erase(listener); }

    // Asks for the permission, unless an earlier call was granted it. Either callback may be empty.
    void EnsurePermissions(
        std::function<void()> onPermissionsGranted = {}, std::function<void()> onPermissionsMissing = {});

    bool HasLocation() const { return _status == Device::LocationStatus::Running && !_currentData.IsZero(); }
    LocationData CurrentLocation() const { return _currentData; } // Stays after the receiver has stopped.
    Stage::Vec2 CurrentAccuracy() const { return _currentData.LocationAccuracy; }

    Event<LocationData const&> OnLocationChanged;
    Event<> OnLocationLost; // It has been switched off, say. HasLocation is false from now on.
    bool IsEnabledByUser = false; // Location is switched on at the device, and the permission is held.

private:
    static constexpr float Accuracy = 1; // Metres, as is the next.
    static constexpr float DistanceUpdateInterval = 1;

    Task<> Poll();
    TimeSpan Check(); // Returns how long to wait until the next.
    TimeSpan Check(bool hadLocation);
    bool ReadFix(Device::Location const& device); // Whether it is a new one.
    Task<> RequestPermission(std::function<void()> onGranted, std::function<void()> onMissing);

    Shell::DeviceManager& _deviceManager;
    TimeSpan _pollRate;
    TimeSpan _startCheckRate;
    std::set<ILocation const*> _iLocations;
    std::optional<TaskSource<>> _wakeUp; // Set while the loop sleeps for want of listeners.
    bool _hasPermission = false;
    Device::LocationStatus _status = Device::LocationStatus::Stopped;
    LocationData _currentData;
};

// Waits for a first fix, but not for ever: `co_await WaitForLocationOrTime(&location, TimeSpan::FromSeconds(3)).Wait();`
class WaitForLocationOrTime {
public:
    WaitForLocationOrTime(LocationService* service, TimeSpan maxWaitTime); // Without a service there is no wait.

    bool KeepWaiting() const;
    Task<> Wait() const;

private:
    Handle<LocationService> _service;
    double _startTime;
    TimeSpan _maxWaitTime;
};

}
