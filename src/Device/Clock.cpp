#include "Device/Clock.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "Core/Timezone.h"

namespace Lark::Device {

namespace {

class SystemClock final : public Clock {
public:
    DateTime UtcNow() const override
    {
        auto const now = std::chrono::system_clock::now().time_since_epoch();
        return DateTime::FromUnixMilliseconds(std::chrono::floor<std::chrono::milliseconds>(now).count());
    }

    // The C library would keep the zone that the device was in when Lark started.
    DateTime LocalNow() const override { return TimezoneUtils::ToZone(UtcNow(), {.Name = TimeZone()}); }

    double Uptime() const override
    {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    }

    std::string TimeZone() const override
    {
        if (auto const name = std::getenv("TZ"); name && *name && *name != ':')
            return name;
        std::error_code error;
        auto const target = std::filesystem::read_symlink("/etc/localtime", error).string();
        constexpr std::string_view folder = "/zoneinfo/";
        auto const start = target.find(folder);
        return start == std::string::npos ? "UTC" : target.substr(start + folder.size());
    }
};

}

std::unique_ptr<Clock> Clock::Create() { return std::make_unique<SystemClock>(); }

}
