/*
 * Runs the device's receiver while someone wants the position, and reports new and lost positions.
 * A single loop, Poll, starts with the service and calls Check again and again; Check brings the
 * receiver in line with listeners and permission, then reads the position. Register and Unregister
 * merely change the set of listeners, apart from waking a sleeping loop, so it is Check that
 * starts and stops the receiver. HasLocation depends on the status that Check last noted.
 */
#include "Lark/Maps/Services/LocationService.h"

#include <algorithm>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Shell/DeviceManager.h"

namespace Lark::Maps {

using Device::LocationStatus;

namespace {

// Compares squares to save the root: the limit is about 0.00001 degrees, roughly a metre of
// latitude.
bool IsTiny(Stage::Vec2 degrees) { return degrees.X * degrees.X + degrees.Y * degrees.Y < 9.9999994e-11f; }

// Takes a copy, which lives in the coroutine: the object whose Wait was called is often a
// temporary and may be gone before the wait ends.
Task<> WaitOut(WaitForLocationOrTime const wait)
{
    while (wait.KeepWaiting())
        co_await MainLoop::NextFrame();
}

}

bool LocationService::LocationData::IsZero() const { return IsTiny(LocationVector); }

bool LocationService::LocationData::Equals(LocationData const& a, LocationData const& b)
{
    return IsTiny(a.LocationVector - b.LocationVector);
}

std::size_t LocationService::LocationData::GetHashCode(LocationData const& data)
{
    return std::hash<float>()(data.LocationVector.X) * 31 + std::hash<float>()(data.LocationVector.Y);
}

LocationService::LocationService(Shell::DeviceManager& deviceManager, TimeSpan pollRate, TimeSpan checkRate)
    : _deviceManager(deviceManager), _pollRate(pollRate), _startCheckRate(checkRate)
{
    // Started in the body, when all the members that the loop uses have been initialised.
    TaskUtils::Forget(Poll());
}

LocationService::~LocationService()
{
    // The loop sleeps only while the receiver is stopped, so in that case there is just the wait
    // to end.
    if (_wakeUp)
        _wakeUp->SetCancelled();
    else
        Device::Location::Get().Stop();
}

void LocationService::Register(ILocation const* listener)
{
    if (!listener)
        return;
    _iLocations.insert(listener);
    // Emptied before it is completed, because the loop may go on at once and set _wakeUp anew.
    if (auto const wakeUp = std::exchange(_wakeUp, std::nullopt))
        wakeUp->SetCompleted();
}

void LocationService::EnsurePermissions(
    std::function<void()> onPermissionsGranted, std::function<void()> onPermissionsMissing)
{
    // With the permission held, the callback runs before this returns; otherwise it runs in a
    // later frame.
    if (!_hasPermission)
        TaskUtils::Forget(RequestPermission(std::move(onPermissionsGranted), std::move(onPermissionsMissing)));
    else if (onPermissionsGranted)
        onPermissionsGranted();
}

Task<> LocationService::RequestPermission(std::function<void()> onGranted, std::function<void()> onMissing)
{
    auto answers = co_await _deviceManager.RequestPermission({Device::Permission::Location});
    co_await MainLoop::NextFrame(); // The caller goes on first, even if the answer was there at once.
    _hasPermission = answers[Device::Permission::Location];
    // Set here too, so that the callback can already read it instead of waiting for the next
    // Check.
    IsEnabledByUser = _hasPermission && Device::Location::Get().IsEnabledByUser();
    if (auto const& callback = _hasPermission ? onGranted : onMissing)
        callback();
}

Task<> LocationService::Poll()
{
    double begin = 0;
    for (;;) {
        // No timer runs while nobody wants the position, so that an idle application sleeps.
        if (_iLocations.empty() && _status == LocationStatus::Stopped) {
            co_await _wakeUp.emplace().GetTask();
            // The three seconds of quick checks below count from the moment someone began to
            // listen, not from the start of the application.
            begin = MainLoop::Now();
        }
        // Stays in force if Check throws. The exception is logged and the loop goes on, as
        // otherwise no position would ever be read again.
        TimeSpan wait = _pollRate;
        try {
            wait = Check();
        } catch (...) {
            LogException("LocationService");
        }
        // Pages wait for a first position, but no longer than that.
        if (!HasLocation() && MainLoop::Now() - begin < 3)
            wait = std::min(wait, TimeSpan::FromMilliseconds(100));
        co_await TaskUtils::SafeDelay(wait);
    }
}

TimeSpan LocationService::Check()
{
    bool const hadLocation = HasLocation();
    auto const wait = Check(hadLocation);
    // Raised only when a position that was there has gone, so a receiver that stays off is
    // reported once.
    if (hadLocation && !HasLocation())
        OnLocationLost();
    return wait;
}

TimeSpan LocationService::Check(bool hadLocation)
{
    auto& device = Device::Location::Get();
    _status = device.Status();
    // Without listeners the last known value stays.
    if (!_iLocations.empty())
        IsEnabledByUser = _hasPermission && device.IsEnabledByUser();
    // Also a receiver that is still starting, or the last listener would leave it running.
    if (_iLocations.empty() || !IsEnabledByUser) {
        // Reached at every check while a listener waits without permission, so a permission
        // granted later is noticed within one check interval.
        device.Stop();
        _status = LocationStatus::Stopped;
        return _startCheckRate;
    }
    if (_status != LocationStatus::Running) {
        device.Start(Accuracy, DistanceUpdateInterval);
        // HasLocation stays false until a later Check sees the device running. Until then, each
        // check calls Start again.
        _status = LocationStatus::Initializing;
        return _startCheckRate;
    }
    // Whoever began to listen while the receiver was off must hear the position, even if it is the one from before.
    if (ReadFix(device) || (!hadLocation && HasLocation()))
        OnLocationChanged(LocationData(_currentData));
    return _pollRate;
}

bool LocationService::ReadFix(Device::Location const& device)
{
    auto const fix = device.LastFix();
    if (!fix)
        return false;
    LocationData const data{
        {float(fix->Longitude), float(fix->Latitude)}, {fix->HorizontalAccuracy, fix->VerticalAccuracy}};
    // A fix at (0, 0) is refused before the exchange, so the last good position stays. The
    // comparison includes the accuracy: a fix at the same place with another accuracy counts as
    // new.
    return !data.IsZero() && std::exchange(_currentData, data) != data;
}

WaitForLocationOrTime::WaitForLocationOrTime(LocationService* service, TimeSpan maxWaitTime)
    : _service(service), _startTime(MainLoop::Now()), _maxWaitTime(maxWaitTime)
{
}

bool WaitForLocationOrTime::KeepWaiting() const
{
    // Ends at once if a position is already there, else with the first one or when the time is up.
    return _service && !_service->HasLocation() && MainLoop::Now() - _startTime < _maxWaitTime.TotalSeconds();
}

Task<> WaitForLocationOrTime::Wait() const { return WaitOut(*this); }

}
