#pragma once

#include <optional>

#include "Core/DateTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Base/Timezone.h"

namespace Lark {

// Changes one part of a date and keeps the others. Offsets stay unless another is given.
namespace DateTimeOffsetUtils {

DateTime ChangeTime(DateTime value, TimeSpan newTime, std::optional<TimeSpan> offset = {});
DateTime ChangeDate(DateTime value, DateTime newDate, std::optional<TimeSpan> offset = {});
DateTime RoundToNextOnTheHour(DateTime value); // A full hour stays.
DateTime RemoveSeconds(DateTime value); // Fractions of a second stay.

}

namespace TimezoneUtils {

// Includes daylight saving. For an unknown name it uses the zone's fixed offset, for a blank one UTC.
TimeSpan GetOffsetForZone(DateTime value, Timezone const& zone);

// The present moment, as clocks in that zone show it.
DateTime GetCurrentTimeInZone(Timezone const& zone);

}

// Resets the server time when the services are disposed.
class TimeService final : public IAppService, public IDisposable {
public:
    // For developers: the functions above then log what they do.
    explicit TimeService(bool debugMode = false);
    void Dispose() override;
};

}
