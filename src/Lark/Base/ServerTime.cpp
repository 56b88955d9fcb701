#include "Lark/Base/ServerTime.h"

#include "Core/Log.h"
#include "Device/Clock.h"
#include "Lark/Base/TimeService.h"

namespace Lark::ServerTime {

namespace {

struct Reference {
    DateTime Time;
    double TakenAt = 0; // By a clock that nobody sets.
};
std::optional<Reference> s_serverTime;

}

DateTime Time()
{
    if (!s_serverTime)
        return Device::Clock::Get().UtcNow();
    return s_serverTime->Time.AddSeconds(Device::Clock::Get().Uptime() - s_serverTime->TakenAt);
}

bool IsKnown() { return s_serverTime.has_value(); }

int ThisYear() { return TimezoneUtils::ToZone(Time(), TimezoneUtils::DeviceZone()).Year(); }

void DetermineTime(std::optional<int64_t> timestamp)
{
    // An answer without a time has 0, and what no calendar can show is no time.
    if (!timestamp || *timestamp <= 0 || *timestamp > 253'402'300'799)
        return;
    auto const time = DateTime::FromUnixSeconds(double(*timestamp));
    if (!s_serverTime || time > s_serverTime->Time)
        s_serverTime = Reference{time, Device::Clock::Get().Uptime()};
}

void Clear() { s_serverTime.reset(); }

void ResetAll()
{
    Log::Info("ServerTime::ResetAll");
    Clear();
}

}
