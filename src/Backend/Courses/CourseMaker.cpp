#include "Backend/Courses/CourseMaker.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

namespace Lark::Backend {

namespace {

struct Point {
    double X = 0, Y = 0;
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

// A nine runs in four lanes that lie side by side: out, back, out and back again.
struct Routing {
    std::array<int, 3> Turns{}; // The holes that begin the second, third and fourth lane.
    double Start = 0;           // How far out the first tee lies, when the nearest point is at 0.

    int LaneOf(int hole) const { return (hole >= Turns[0]) + (hole >= Turns[1]) + (hole >= Turns[2]); }
};

// Turns so that the lanes are about equally long and, above all, the last one ends near the club house.
Routing FindRouting(std::vector<Hole> const& nine, double walk)
{
    std::array<double, 10> upTo{}; // The way from the first tee to each tee, if all lay in a row.
    for (size_t i = 0; i < nine.size(); ++i)
        upTo[i + 1] = upTo[i] + nine[i].Length + walk;
    auto const lane = [&](int first, int end) { return upTo[size_t(end)] - upTo[size_t(first)] - walk; };

    Routing best;
    double lowestCost = std::numeric_limits<double>::max();
    for (int second = 1; second <= 6; ++second) {
        for (int third = second + 1; third <= 7; ++third) {
            for (int fourth = third + 1; fourth <= 8; ++fourth) {
                double const middle = lane(0, second) - lane(second, third);
                double const end = middle + lane(third, fourth) - lane(fourth, 9);
                double const start = -std::min({0.0, middle, end});
                double const overhang = lane(0, second) - middle - lane(third, fourth); // Between the two far turns.
                double const cost = std::hypot(std::hypot(start, start + middle, overhang), 4 * (start + end));
                if (cost < lowestCost) {
                    lowestCost = cost;
                    best = {{second, third, fourth}, start};
                }
            }
        }
    }
    return best;
}

enum class Side { Left = 1, Right = -1 };

// Lays the nine on one side of the line that leaves the club house in the direction. It ends in the innermost lane.
void LayOut(World& world, std::vector<Hole>& nine, double direction, Side side)
{
    constexpr double forecourt = 40; // Between the club house and the holes.
    constexpr double sway = 10;      // Of tees and greens to either side of their lane.
    double const laneWidth = world.Real(60, 68);
    double const walk = world.Real(35, 60);
    double phase = world.Real(0, 2 * std::numbers::pi);
    auto const place = [&](int lane, double along) {
        phase += 2.4;
        double const across = int(side) * ((3.5 - lane) * laneWidth + sway * std::sin(phase));
        return Point{along * std::cos(direction) - across * std::sin(direction),
            along * std::sin(direction) + across * std::cos(direction)};
    };

    Routing const routing = FindRouting(nine, walk);
    double along = forecourt + routing.Start;
    for (int i = 0; i < 9; ++i) {
        Hole& hole = nine[size_t(i)];
        int const lane = routing.LaneOf(i);
        int const heading = lane % 2 == 0 ? 1 : -1;
        hole.Tee = place(lane, along);
        along += heading * hole.Length;
        hole.Green = place(lane, along);
        if (routing.LaneOf(i + 1) == lane)
            along += heading * walk;
    }
}

}

Json ToGeolocation(Place const& place)
{
    return JsonObject{{"lat", Round(place.Latitude, 6)}, {"lon", Round(place.Longitude, 6)}};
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
        LayOut(world, nine, direction, start == 0 ? Side::Left : Side::Right);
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
