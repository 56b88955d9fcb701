/*
 * Reads a packed TopoJSON atlas into memory once and draws lines from it. Countries and land hold
 * only numbers of arcs, which ForEachArc finds at any depth of nesting and ReadArc turns into
 * places, anew for each call. Country collects such lines into an Outline, whose Holds then tests
 * a place against their edges.
 */
#include "Backend/Courses/Land.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>
#include <memory>
#include <set>
#include <stdexcept>

#include <zlib.h>

namespace Lark::Backend {

namespace {

Json ReadAtlas(std::string const& path)
{
    std::unique_ptr<gzFile_s, decltype(&gzclose)> const file(gzopen(path.c_str(), "rbe"), gzclose);
    if (!file)
        throw std::runtime_error("Can't read " + path);
    // Half a million small lists are freed all at once.
    boost::json::stream_parser parser;
    // Must come before the first write. The parsed value shares ownership of this memory, so it
    // lives as long as the atlas does.
    parser.reset(boost::json::make_shared_resource<boost::json::monotonic_resource>());
    std::string buffer(1 << 16, 0);
    // gzread gives 0 at the end and -1 on an error, and either ends the loop.
    for (int size = 0; (size = gzread(file.get(), buffer.data(), unsigned(buffer.size()))) > 0;)
        parser.write(buffer.data(), size_t(size));
    parser.finish(); // Throws if the file was cut off.
    return parser.release();
}

// `arcs` holds polygons, which hold rings, which hold numbers of arcs.
void ForEachArc(Json const& arcs, std::function<void(int64_t)> const& visit)
{
    // A single polygon nests its arcs one level less than a group of polygons, so the depth isn't
    // fixed.
    if (!arcs.is_array())
        return visit(arcs.as_int64());
    for (Json const& item : arcs.as_array())
        ForEachArc(item, visit);
}

// From the origin to the line between two points.
double DistanceToEdge(double x1, double y1, double x2, double y2)
{
    double const dx = x2 - x1, dy = y2 - y1;
    double const length = dx * dx + dy * dy;
    // The nearest point as a share of the way, kept between the two ends. From (-3, 4) to (3, 4)
    // it is 18 / 36 = 0.5, at distance 4; from (3, 4) to (6, 4) it is -1, so 0, at distance 5. Two
    // equal points would divide by zero.
    double const share = length == 0 ? 0 : std::clamp(-(x1 * dx + y1 * dy) / length, 0.0, 1.0);
    return std::hypot(x1 + share * dx, y1 + share * dy);
}

}

// From inside, the way to the north crosses the outline an odd number of times.
bool Outline::Holds(Place const& place, double radius) const
{
    double const metresPerLongitude = place.MetresPerLongitude();
    bool isInside = false;
    for (std::vector<Place> const& line : Lines) {
        // Each line needs at least one point. The end of a line isn't joined to the start of the
        // next.
        for (Place const *from = line.data(), *last = &line.back(); from != last; ++from) {
            Place const* const to = from + 1;
            double const x1 = (from->Longitude - place.Longitude) * metresPerLongitude;
            double const x2 = (to->Longitude - place.Longitude) * metresPerLongitude;
            // With both ends further east or west than the radius, the edge can neither come too
            // near nor cross the way north.
            bool const isAside = (x1 > radius && x2 > radius) || (x1 < -radius && x2 < -radius);
            if (isAside || std::abs(to->Longitude - from->Longitude) > 180) // The latter crosses the date line.
                continue;
            double const y1 = (from->Latitude - place.Latitude) * MetresPerDegree;
            double const y2 = (to->Latitude - place.Latitude) * MetresPerDegree;
            if (DistanceToEdge(x1, y1, x2, y2) < radius)
                return false;
            // Counting 0 as west makes a corner due north count once, not twice, and rules out x1
            // == x2 in the division. From (-10, 5) to (10, 15) the edge passes at 5 + 10 * 10 / 20
            // = 10 metres north, so it counts.
            if ((x1 > 0) != (x2 > 0) && y1 - x1 * (y2 - y1) / (x2 - x1) > 0)
                isInside = !isInside;
        }
    }
    return isInside;
}

Land::Land(std::string const& worldFolder) : _atlas(ReadAtlas(worldFolder + "/atlas/countries-10m.json.gz")) {}

Outline Land::Country(std::string_view name) const
{
    for (Json const& country : List(_atlas.at("objects").at("countries"), "geometries")) {
        if (Text(Member(country, "properties"), "name") == name) {
            Outline outline;
            // The arcs stay separate lines in no special order, which is enough for Holds: it only
            // counts crossings.
            ForEachArc(country.at("arcs"), [&](int64_t number) { outline.Lines.push_back(ReadArc(number)); });
            return outline;
        }
    }
    throw std::runtime_error("The atlas has no country " + std::string(name));
}

std::vector<std::vector<Place>> Land::Shores() const
{
    std::vector<std::vector<Place>> rings;
    for (Json const& land : List(_atlas.at("objects").at("land"), "geometries")) {
        for (Json const& polygon : List(land, "arcs")) {
            for (Json const& arcs : polygon.as_array()) {
                std::vector<Place>& ring = rings.emplace_back();
                // Arcs of a ring start where the one before ended, so that point is in the ring
                // twice.
                ForEachArc(arcs, [&](int64_t number) { std::ranges::copy(ReadArc(number), std::back_inserter(ring)); });
            }
        }
    }
    return rings;
}

// A border is an arc that two countries share.
std::vector<std::vector<Place>> Land::Borders() const
{
    std::vector<std::vector<Place>> borders;
    std::set<int64_t> seen;
    for (Json const& country : List(_atlas.at("objects").at("countries"), "geometries")) {
        ForEachArc(country.at("arcs"), [&](int64_t number) {
            // An arc and its reverse count as the same: 5 backwards is -6, and ~-6 is 5. The first
            // country only marks the arc, the second one adds it, and a coast, used once, is never
            // added.
            if (!seen.insert(number < 0 ? ~number : number).second)
                borders.push_back(ReadArc(number));
        });
    }
    return borders;
}

// A negative number means an arc taken backwards.
std::vector<Place> Land::ReadArc(int64_t number) const
{
    Json const& transform = _atlas.at("transform");
    auto const read = [](Json const& pair) {
        // The atlas gives longitude first, Place takes latitude first.
        return Place{pair.at(1).to_number<double>(), pair.at(0).to_number<double>()};
    };
    Place const scale = read(transform.at("scale"));
    Place const origin = read(transform.at("translate"));
    std::vector<Place> line;
    int64_t x = 0, y = 0; // Each point is given as the step from the one before.
    for (Json const& step : _atlas.at("arcs").at(size_t(number < 0 ? ~number : number)).as_array()) {
        x += step.at(0).as_int64();
        y += step.at(1).as_int64();
        line.push_back({origin.Latitude + double(y) * scale.Latitude, origin.Longitude + double(x) * scale.Longitude});
    }
    // Only now, since the steps add up from the arc's own first point.
    if (number < 0)
        std::ranges::reverse(line);
    return line;
}

}
