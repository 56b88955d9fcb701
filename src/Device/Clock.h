#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "Device/Provided.h"

namespace Lark::Device {

// The clocks of the device.
class Clock : public Provided<Clock> {
public:
    using Time = std::chrono::sys_time<std::chrono::milliseconds>;

    // The wall clock. The user and the network may set it, back too.
    virtual Time UtcNow() const = 0;
    // Seconds since the device was switched on, sleep included. Never goes back.
    virtual double Uptime() const = 0;
    // Name of the device's time zone, like "Europe/Copenhagen". "UTC" when it is unknown.
    virtual std::string TimeZone() const = 0;

    static std::unique_ptr<Clock> Create();
};

// Stands still until it is moved.
class SimulatedClock final : public Clock {
public:
    Time UtcNow() const override { return Now; }
    double Uptime() const override { return UptimeSeconds; }
    std::string TimeZone() const override { return Zone; }

    void Advance(std::chrono::milliseconds time)
    {
        Now += time;
        UptimeSeconds += double(time.count()) / 1000;
    }

    Time Now = Time(std::chrono::days(20'000)); // 2024-10-04
    double UptimeSeconds = 1000;
    std::string Zone = "UTC";
};

}
