#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Backend/Courses/Place.h"
#include "Backend/Json.h"

namespace Lark::Backend {

// The coasts and borders of a country, as lines that together enclose it.
struct Outline {
    std::vector<std::vector<Place>> Lines;

    // Whether everything within `radius` metres of the place is in the country.
    bool Holds(Place const& place, double radius) const;
};

// The countries of the earth, from the atlas in the packaged world (TopoJSON, exact to some hundred metres).
class Land {
public:
    explicit Land(std::string const& worldFolder); // Throws std::exception.

    Outline Country(std::string_view name) const; // Throws for a name that the atlas doesn't have.
    std::vector<std::vector<Place>> Shores() const; // Closed rings around all land, and around the seas inside it.
    std::vector<std::vector<Place>> Borders() const; // The lines between countries.

private:
    std::vector<Place> ReadArc(int64_t number) const;

    Json _atlas;
};

}
