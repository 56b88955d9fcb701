#pragma once

#include <string>

namespace Lark::Shell {

class CurrentUser;

// Distances as the signed-in user reads them.
class UserUnits {
public:
    explicit UserUnits(CurrentUser const& user) : _currentUser(user) {}

    static constexpr float DistanceToShowMilesAndKilometers = 3000;
    static constexpr int InchesPerFoot = 12;
    static constexpr int FeetPerYard = 3;
    static constexpr float InchesToCentimeters = 2.54f;

    bool UseMetric() const; // For everybody but those who have chosen yards.
    std::string UsedUnitSystemAsString() const { return UseMetric() ? "m" : "yds"; }

    // Metres as "150m", "164yds", and from 3 km on as "3.1 mi". scaleUnit sets that unit small on a second line.
    std::string DistanceToYardsOrMeters(float distance, bool includeUnit = true, bool scaleUnit = false) const;
    static std::string MetersToDistance(float meters, bool useMetric, bool scaleUnit = false);

    // The length of a putt: "0.25 m", "1 yds 4 in".
    std::string InchesToString(float inches, bool truncateDecimals = false, bool noYards = false) const;
    static std::string InchesToMetricString(float inches, bool truncate = false);
    static std::string InchesToImperialString(int inches, bool noYards = false);
    static constexpr float InchesToMeters(float inches) { return inches * InchesToCentimeters / 100; }

private:
    CurrentUser const& _currentUser;
};

}
