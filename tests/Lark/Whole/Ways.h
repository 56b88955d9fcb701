#pragma once

#include <string>
#include <vector>

#include "Lark/AppTest.h"

namespace Lark::Testing {

// How a golfer gets to a screen.
struct Way {
    std::string From; // A route. Empty goes on where the former way has ended, and "back" on the screen before that.
    std::vector<std::string> Taps; // Texts, and nodes with a # before their name. The page is scrolled down to them.
    std::string To; // A regular expression for the whole route.
};

// Fails the test at the first way that doesn't end on its route.
void Follow(AppTest& app, std::vector<Way> const& ways);

}
