#include "Backend/Time.h"

#include <chrono>

#include "Core/DateTime.h"

namespace Lark::Backend {

int64_t UnixNow()
{
    using namespace std::chrono;
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

std::string ToIso(int64_t unixTime) { return DateTime::FromUnixSeconds(double(unixTime)).ToText(); }

std::optional<int64_t> FromIso(std::string_view text)
{
    auto const time = DateTime::Parse(text);
    return time ? std::optional(int64_t(time->UnixSeconds())) : std::nullopt;
}

}
