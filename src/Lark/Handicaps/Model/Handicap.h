#pragma once

#include <string>
#include <string_view>

namespace Lark::Handicaps {

namespace HCPConstants {
inline constexpr float DefaultHandicap = -54;
inline constexpr int DefaultSlope = 113;
inline constexpr int InvalidCrOrSlope = -1; // A course rating or slope that isn't known.
inline constexpr int MinimumValidPar = 44;
}

// A golfer's handicap, or the strokes received on a course. Stored with the sign that the server and the scoring engine
// use: 18 is -18, plus 2 is 2.
struct Handicap {
    Handicap() = default;
    // A playing handicap may have any value. Other handicaps end at 54 and at plus 10.
    Handicap(float newValue, bool isPlayingHcp);

    float Value = 0;

    // The decimal that people know it by, -12.7 for example and not -12.699999809265137.
    double ToDecimal() const;

    std::string ToServerString() const; // "-18.5"
    std::string ToString() const { return ToServerString(); }
    // "18.5", "+2.0" with the format "N1"; "18", "+2" with "N0".
    std::string ToUserString(std::string_view decimalFormat) const;

    // Text that can't be read is 0.
    static Handicap FromServerString(std::string_view serverString);
    static Handicap FromUserString(std::string_view userString); // "18", "18,5", "+2"

    static std::string HcpToUserString(float hcp, std::string_view format);
    static std::string PlayingHcpToString(float playingHcp);
    static std::string UserToServerString(std::string_view userString);
    static std::string ServerToUserString(std::string_view serverString);
    static std::string ValidateUserString(std::string_view userString); // As it will be shown.
};

namespace HCPUtils {
// The handicap band for analytics. Takes the stored (negated) value.
std::string GroupByHcp(float hcp);
}

}
