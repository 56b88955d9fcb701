#pragma once

#include "Core/Timezone.h"
#include "Lark/Base/Services.h"

namespace Lark {

// Changes one part of a date and keeps the others. The offset stays too: give the result to TimezoneUtils::WithZone.
namespace DateTimeOffsetUtils {

DateTime ChangeTime(DateTime value, TimeSpan newTime);
DateTime ChangeDate(DateTime value, DateTime newDate);
DateTime RoundToNextOnTheHour(DateTime value); // A full hour stays.
DateTime RemoveSeconds(DateTime value); // Fractions of a second stay.

}

namespace TimezoneUtils {

Timezone DeviceZone();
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
