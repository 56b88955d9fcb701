/*
 * Tells missing coordinates from real ones, turns a position into a vector and lists the stored
 * fields of positions and fairways.
 */
#include "Lark/Maps/Model/Geolocation.h"

#include "Core/MathUtils.h"
#include "Core/MemberTable.h"
#include "Stage/Geometry.h"

namespace Lark::Maps {

bool Geolocation::IsValid() const
{
    // Both coordinates must be near zero to count as missing, so (0, 10) is valid.
    return !MathUtils::Approximately(Latidute, 0.f) || !MathUtils::Approximately(Longitude, 0.f);
}

Stage::Vec2 Geolocation::AsVector2() const { return {Longitude, Latidute}; }

MemberTable const& Geolocation::Members()
{
    // Each coordinate appears twice: with a short JSON key, and as a write-only entry without one.
    static auto const table = MemberTable::Of<Geolocation>({
        Field<&Geolocation::Latidute>().Json("lat"),
        Field<&Geolocation::Longitude>().Json("lon"),
        // As files of this device have them.
        Field<&Geolocation::Latidute>().WriteOnly(),
        Field<&Geolocation::Longitude>().WriteOnly(),
    });
    return table;
}

MemberTable const& FairwayGPS::Members()
{
    static auto const table = MemberTable::Of<FairwayGPS>({
        Field<&FairwayGPS::Green>(),
        Field<&FairwayGPS::Teebox>(),
        Field<&FairwayGPS::IsOfficial>(),
    });
    return table;
}

}
