#include "Backend/Courses/CourseMaker.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Lark::Backend {

namespace {

struct Point {
    double X = 0, Y = 0;
    double DistanceTo(Point const& other) const { return std::hypot(X - other.X, Y - other.Y); }
};

struct Hole {
    int Par = 4;
    double Length = 0; // Metres from the back tee.
    int Index = 0;
    int IndexWomen = 0;
    Point Tee, Green;
};

double Round(double value, int digits)
{
    double const factor = std::pow(10, digits);
    return std::round(value * factor) / factor;
}

// Two short and two long holes in most nines, never two short ones in a row and none at the start.
std::vector<Hole> MakeNine(World& world)
{
    std::vector<Hole> holes(9);
    int const firstShort = world.Int(1, 3);
    holes[size_t(firstShort)].Par = 3;
    holes[size_t(world.Int(firstShort + 2, 7))].Par = 3;
    for (int left = world.Chance(0.2) ? 1 : 2; left > 0;) {
        Hole& hole = holes[size_t(world.Int(0, 8))];
        if (hole.Par == 4) {
            hole.Par = 5;
            --left;
        }
    }
    for (Hole& hole : holes)
        hole.Length = std::round(hole.Par == 3 ? world.Real(125, 200)
                : hole.Par == 4                ? world.Real(295, 425)
                                               : world.Real(440, 540));
    return holes;
}

// The hardest hole of the nine gets the first index, and so on in steps of two.
void SetIndexes(World& world, std::vector<Hole>& nine, int first)
{
    std::array<std::pair<double, Hole*>, 9> byHardness;
    for (size_t i = 0; i < nine.size(); ++i) {
        Hole& hole = nine[i];
        double const usual = hole.Par == 3 ? 205 : hole.Par == 4 ? 355 : 520;
        byHardness[i] = {hole.Length / usual + world.Real(-0.05, 0.05), &hole};
    }
    std::sort(byHardness.rbegin(), byHardness.rend());
    for (int i = 0; i < 9; ++i)
        byHardness[size_t(i)].second->Index = byHardness[size_t(i)].second->IndexWomen = first + 2 * i;
    if (world.Chance(0.5)) {
        int const place = world.Int(0, 7);
        std::swap(byHardness[size_t(place)].second->IndexWomen, byHardness[size_t(place) + 1].second->IndexWomen);
    }
}

// Lays the nine along a bent oval that leaves the club house in the direction and comes back to it.
void LayOut(World& world, std::vector<Hole>& nine, double direction)
{
    double const wave = world.Real(-0.08, 0.08);
    double const turn = world.Chance(0.5) ? 1 : -1; // Some nines run clockwise.
    double const walk = world.Real(40, 70);
    auto const place = [&](double angle, double size) {
        double const bend = 1 + wave * std::sin(3 * angle);
        double const along = 60 + size * bend * (1 - std::cos(angle));
        double const across = turn * size * 0.5 * bend * std::sin(angle);
        return Point{along * std::cos(direction) - across * std::sin(direction),
            along * std::sin(direction) + across * std::cos(direction)};
    };
    // Sets the holes on an oval of the size. Returns how far around it they reach.
    auto const lay = [&](double size) {
        double angle = 0.05;
        auto const advance = [&](Point const& from, double distance) {
            // No point of the oval moves faster than this, so no step goes too far.
            double const speed = 1.7 * size;
            while (angle < 10) {
                double const left = distance - place(angle, size).DistanceTo(from);
                if (left < 0.5)
                    break;
                angle += left / speed;
            }
            return place(angle, size);
        };
        for (Hole& hole : nine) {
            hole.Tee = place(angle, size);
            hole.Green = advance(hole.Tee, hole.Length);
            advance(hole.Green, walk);
        }
        return angle;
    };
    double small = 200, large = 2000;
    for (int i = 0; i < 15; ++i) {
        double const middle = (small + large) / 2;
        (lay(middle) > 2 * std::numbers::pi ? small : large) = middle;
    }
    lay(large);
}

}

Json ToGeolocation(Place const& place)
{
    return JsonObject{{"lat", Round(place.Latitude, 6)}, {"lon", Round(place.Longitude, 6)}};
}

Place Move(Place const& from, double east, double north)
{
    constexpr double metresPerDegree = 111320;
    return {from.Latitude + north / metresPerDegree,
        from.Longitude + east / (metresPerDegree * std::cos(from.Latitude * std::numbers::pi / 180))};
}

JsonObject MakeScorecard(World& world, int holeCount, JsonArray const& teeNames, Place const& clubHouse,
    double direction, int64_t firstTeeId)
{
    bool const hasPositions = world.Chance(0.9);
    double length = 0;
    JsonArray holes;
    for (int start = 0; start < holeCount; start += 9) {
        std::vector<Hole> nine = MakeNine(world);
        SetIndexes(world, nine, start == 0 ? 1 : 2);
        LayOut(world, nine, direction + (start == 0 ? 0 : std::numbers::pi));
        for (Hole const& hole : nine) {
            length += hole.Length;
            Json positions;
            if (hasPositions)
                positions = JsonObject{{"Teebox", ToGeolocation(Move(clubHouse, hole.Tee.X, hole.Tee.Y))},
                    {"Green", ToGeolocation(Move(clubHouse, hole.Green.X, hole.Green.Y))}, {"IsOfficial", true}};
            holes.push_back(JsonObject{{"HoleNumber", int(holes.size()) + 1}, {"Par", hole.Par}, {"HcpMen", hole.Index},
                {"HcpWomen", hole.IndexWomen}, {"FairwayGps", positions}});
        }
    }

    // Ratings follow from the length, as the rating bodies reckon them: what a scratch player and what an average one needs.
    double const trouble = world.Real(-0.8, 1.6);
    double const averageTrouble = trouble + world.Real(0.5, 5);
    JsonArray tees;
    for (size_t i = 0; i < teeNames.size(); ++i) {
        double const yards = length * (1 - 0.065 * double(i)) * 1.0936 * 18 / holeCount;
        double const share = holeCount / 18.0;
        double const scratchMen = yards / 220 + 40.9 + trouble;
        double const bogeyMen = yards / 160 + 50.7 + averageTrouble;
        double const scratchWomen = yards / 180 + 40.1 + trouble;
        double const bogeyWomen = yards / 120 + 51.3 + averageTrouble;
        bool const isForMen = i + 1 < teeNames.size();
        bool const isForWomen = i > 0;
        tees.push_back(JsonObject{{"Id", firstTeeId + int64_t(i)}, {"teeboxName", teeNames[i]},
            {"RatingMen", isForMen ? Round(scratchMen * share, 1) : 0.0},
            {"SlopeMen", isForMen ? std::lround(5.381 * (bogeyMen - scratchMen)) : 0},
            {"RatingWomen", isForWomen ? Round(scratchWomen * share, 1) : 0.0},
            {"SlopeWomen", isForWomen ? std::lround(4.24 * (bogeyWomen - scratchWomen)) : 0}});
    }
    return {{"Holes", std::move(holes)}, {"Teeboxes", std::move(tees)},
        {"DefaultTeeboxId", JsonObject{{"Men", firstTeeId + 1}, {"Women", firstTeeId + int64_t(teeNames.size()) - 1}}}};
}

}
