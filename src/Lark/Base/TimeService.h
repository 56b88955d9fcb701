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

// With daylight saving. A name that nobody knows has the zone's own fixed offset, a blank one none.
TimeSpan GetOffsetForZone(DateTime value, Timezone const& zone);

// What the device's clock shows now, as if it hung in that zone.
DateTime GetCurrentTimeInZone(Timezone const& zone);

}

// Ends the server's time with the other services.
class TimeService final : public IAppService, public IDisposable {
public:
    // For developers: the functions above then log what they do.
    explicit TimeService(bool debugMode = false);
    void Dispose() override;
};

}
