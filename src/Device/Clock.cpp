#include "Device/Clock.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include <fmt/format.h>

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
        auto const* const setting = std::getenv("TZ");
        std::string name = setting ? setting : "";
        if (name.starts_with(':'))
            name.erase(0, 1);
        if (name.empty()) {
            std::error_code error;
            auto const target = std::filesystem::read_symlink("/etc/localtime", error).string();
            constexpr std::string_view folder = "/zoneinfo/";
            auto const start = target.find(folder);
            name = start == std::string::npos ? "" : target.substr(start + folder.size());
        }
        return TimezoneUtils::IsKnown(name) ? name : PresentOffset();
    }

private:
    // For a rule such as "JST-9" and for a zone that was copied: they have no name. As zones know it: "GMT+09:00".
    static std::string PresentOffset()
    {
        tzset();
        auto const now = std::time(nullptr);
        std::tm local{};
        localtime_r(&now, &local);
        auto const minutes = std::abs(local.tm_gmtoff) / 60;
        return fmt::format("GMT{}{:02}:{:02}", local.tm_gmtoff < 0 ? '-' : '+', minutes / 60, minutes % 60);
    }
};

}

std::unique_ptr<Clock> Clock::Create() { return std::make_unique<SystemClock>(); }

}
