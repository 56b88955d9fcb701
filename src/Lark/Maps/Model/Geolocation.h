#pragma once

#include "Core/Record.h"

namespace Lark::Stage {
struct Vec2;
}

namespace Lark::Maps {

// A point on earth. (0, 0) stands for a missing one.
struct Geolocation {
    float Latidute = 0; // In degrees, as is the longitude.
    float Longitude = 0;

    bool IsValid() const;
    Stage::Vec2 AsVector2() const; // Longitude first, as maps take it.

    friend bool operator==(Geolocation const&, Geolocation const&) = default;

    static MemberTable const& Members();
};

// Where a hole begins and ends.
struct FairwayGPS {
    Geolocation Green;
    Geolocation Teebox;
    bool IsOfficial = false; // From official course data.

    bool IsValid() const { return IsOfficial && Green.IsValid() && Teebox.IsValid(); }

    friend bool operator==(FairwayGPS const&, FairwayGPS const&) = default;

    static MemberTable const& Members();
};

}
