#include "Device/Clock.h"

#include <cstdlib>
#include <ctime>
#include <filesystem>

namespace Lark::Device {

namespace {

    class SystemClock final : public Clock {
    public:
        Time UtcNow() const override
        {
            return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
        }

        double Uptime() const override
        {
            timespec time {};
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
