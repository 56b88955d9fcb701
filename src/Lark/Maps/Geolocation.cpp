/*
 * Tells missing coordinates from real ones and lists the fields under which positions and fairways
 * are stored.
 */
#include "Lark/Maps/Geolocation.h"

#include "Core/MathUtils.h"
#include "Core/MemberTable.h"

namespace Lark::Maps {

bool Geolocation::IsValid() const
{
    // One coordinate away from zero is enough: (0, 10) on the equator is valid, (0, 0) is not.
    return !MathUtils::Approximately(Latidute, 0.f) || !MathUtils::Approximately(Longitude, 0.f);
}

MemberTable const& Geolocation::Members()
{
    // Each coordinate has two entries, one with a short JSON key and a write-only one under its
    // member name.
    static auto const table = MemberTable::Of<Geolocation>({
        Field<&Geolocation::Latidute>("Latidute").Json("lat"),
        Field<&Geolocation::Longitude>("Longitude").Json("lon"),
        // As files of this device have them.
        Field<&Geolocation::Latidute>("Latidute").WriteOnly(),
        Field<&Geolocation::Longitude>("Longitude").WriteOnly(),
    });
    return table;
}

MemberTable const& FairwayGPS::Members()
{
    static auto const table = MemberTable::Of<FairwayGPS>({
        Field<&FairwayGPS::Green>("Green"),
        Field<&FairwayGPS::Teebox>("Teebox"),
        Field<&FairwayGPS::IsOfficial>("IsOfficial"),
    });
    return table;
}

}
