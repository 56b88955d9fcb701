#pragma once

#include <memory>
#include <string>

#include "Core/DateTime.h"
#include "Device/Provided.h"

namespace Lark::Device {

// The clocks of the device.
class Clock : public Provided<Clock> {
public:
    // The wall clock, without offset. The user and the network may set it, back too.
    virtual DateTime UtcNow() const = 0;
    // The same instant as the device shows it to the user.
    virtual DateTime LocalNow() const = 0;
    // Monotonic seconds since the device booted, including sleep.
    virtual double Uptime() const = 0;
    // Name of the device's time zone, like "Europe/Copenhagen". "UTC" when it is unknown.
    virtual std::string TimeZone() const = 0;

    static std::unique_ptr<Clock> Create();
};

// Only advances when the test moves it.
class SimulatedClock final : public Clock {
public:
    DateTime UtcNow() const override { return Now; }
    DateTime LocalNow() const override { return Now.ToOffset(Offset); }
    double Uptime() const override { return UptimeSeconds; }
    std::string TimeZone() const override { return Zone; }

    void Advance(TimeSpan time)
    {
        Now += time;
        UptimeSeconds += time.TotalSeconds();
    }

    DateTime Now = DateTime(2026, 5, 1, 10);
    TimeSpan Offset;
    double UptimeSeconds = 1000;
    std::string Zone = "UTC";
};

}
