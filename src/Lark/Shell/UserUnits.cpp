#include "Lark/Shell/UserUnits.h"

#include <cmath>

#include "Core/Format.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Shell {

// std::nearbyint rounds halves to the even neighbour.

bool UserUnits::UseMetric() const
{
    auto const user = _currentUser.User();
    return !user || user->Units != "us";
}

std::string UserUnits::DistanceToYardsOrMeters(float distance, bool includeUnit, bool scaleUnit) const
{
    bool const isMetric = UseMetric();
    if (distance > DistanceToShowMilesAndKilometers)
        return MetersToDistance(distance, isMetric, scaleUnit);
    auto const shown = std::nearbyint(isMetric ? distance : distance * 1.09361f);
    return Format::Number(shown, "F0") + (includeUnit ? UsedUnitSystemAsString() : "");
}

std::string UserUnits::MetersToDistance(float meters, bool useMetric, bool scaleUnit)
{
    auto const tenths = std::nearbyint(double(meters) * 10 * (useMetric ? 0.001 : 0.000621371));
    std::string const unit = useMetric ? "km" : "mi";
    return Format::Number(tenths * 0.1, "F1") + (scaleUnit ? "\n<size=38>" + unit + "</size>" : " " + unit);
}

std::string UserUnits::InchesToString(float inches, bool truncateDecimals, bool noYards) const
{
    return UseMetric() ? InchesToMetricString(inches, truncateDecimals) : InchesToImperialString(int(inches), noYards);
}

std::string UserUnits::InchesToMetricString(float inches, bool truncate)
{
    auto const meters = double(inches) * 2.54 / 100;
    return (truncate ? Format::Number(std::nearbyint(meters), "F0")
                     : Format::Number(std::nearbyint(meters * 100) / 100, "F2"))
        + " m";
}

std::string UserUnits::InchesToImperialString(int inches, bool noYards)
{
    constexpr int inchesPerYard = InchesPerFoot * FeetPerYard;
    std::string text;
    if (inches >= inchesPerYard && !noYards)
        text = std::to_string(inches / inchesPerYard) + " yds";
    auto const feet = noYards ? inches / InchesPerFoot : inches / InchesPerFoot % FeetPerYard;
    if (feet > 0)
        text += " " + std::to_string(feet) + " ft";
    auto const rest = inches % InchesPerFoot;
    if (rest > 0 || (std::abs(inches) < inchesPerYard && feet <= 0))
        text += " " + std::to_string(rest) + " in";
    return text;
}

}
