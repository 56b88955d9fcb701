/*
 * Gives the time as Unix seconds and turns it into ISO text and back through DateTime. While
 * SteerClock has set a function, UnixNow asks that instead of the system clock.
 */
#include "Backend/Time.h"

#include <chrono>

#include "Backend/SteeredClock.h"
#include "Core/DateTime.h"

namespace Lark::Backend {

static std::function<int64_t()> s_steeredNow;

void SteerClock(std::function<int64_t()> now) { s_steeredNow = std::move(now); }

int64_t UnixNow()
{
    if (s_steeredNow)
        return s_steeredNow();
    using namespace std::chrono;
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

std::string ToIso(int64_t unixTime) { return DateTime::FromUnixSeconds(double(unixTime)).ToText(); }

std::optional<int64_t> FromIso(std::string_view text)
{
    auto const time = DateTime::Parse(text);
    // The cast drops fractions of a second.
    return time ? std::optional(int64_t(time->UnixSeconds())) : std::nullopt;
}

}
