#pragma once

#include <cstdint>
#include <string>

#include "Core/Record.h"
#include "Core/Task.h"

namespace Lark::Maps {

struct ShotDistanceData {
    int64_t UserId = 0;
    int64_t GameId = 0;
    int64_t CourseId = 0;
    int HoleNumber = 0;
    float Distance = 0; // Metres.
    std::string Club;
    int64_t Timestamp = 0; // Unix seconds.

    static MemberTable const& Members();
};

// Reports a shot of the signed-in golfer in the current round; the user, the game and the time are filled in. A failure
// is neither shown nor tried again.
Task<> SendMeasuredDistance(ShotDistanceData shot);

}
