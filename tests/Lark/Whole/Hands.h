#pragma once

#include <cstdlib>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "Lark/AppTest.h"
#include "Stage/ScreenReader.h"

namespace Lark::Testing {

// Uses whatever is on the screen, at random. LARK_TEST_STEPS=1 prints what they do.
class Hands {
public:
    Hands(AppTest& phone, unsigned seed) : _phone(phone), _random(seed) {}

    // A number from the environment, for a run by hand.
    static int Setting(char const* name, int fallback)
    {
        auto const value = std::getenv(name);
        return value ? std::atoi(value) : fallback;
    }

    int Below(size_t limit) { return int(_random() % limit); }
    auto const& AnyOf(auto const& items) { return items[size_t(Below(std::size(items)))]; }
    void Seed(unsigned seed) { _random.seed(seed); }
    static void Tell(std::string const& deed);

    bool CanReachAnything();
    bool TapOn(std::string const& place); // The name of a node, or a text. False if no finger can reach it.
    void TapSomething(); // It prefers what it has seldom tapped, and so gets deeper.
    void DragSomewhere();
    void TypeSomething();
    void GoBack();
    void Pause();

private:
    std::vector<Stage::ScreenReader::Seen> Reachable(std::vector<Stage::ScreenReader::Seen> found, size_t count);
    void TapOn(Stage::ScreenReader::Seen const& seen);
    Stage::Vec2 AnyPoint() { return {float(Below(1080)), float(Below(1920))}; }

    AppTest& _phone;
    std::mt19937 _random;
    std::map<std::string, int> _tapCounts; // By the path of the node.
};

}
