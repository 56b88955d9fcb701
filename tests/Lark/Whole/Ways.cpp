/*
 * Walks a list of ways through the app by tapping, as a golfer would, and checks the route at the
 * end of each. A way may build on the screen where the one before it stopped, so their order
 * matters.
 */
#include "Lark/Whole/Ways.h"

#include <algorithm>
#include <regex>

#include "Stage/ScreenReader.h"

namespace Lark::Testing {

static void ScrollAndTap(AppTest& app, std::string const& place)
{
    bool const isNode = place.starts_with('#');
    // The bool counts as 1 for a node, which drops the #.
    auto const name = place.substr(isNode);
    auto const find = isNode ? Stage::ScreenReader::FindNodes : Stage::ScreenReader::FindText;
    auto const isInReach = [&] {
        return std::ranges::any_of(find(app.GetScene(), name),
            [&](auto const& seen) { return !Stage::ScreenReader::FindCover(app.GetScene(), seen); });
    };
    app.Settle();
    // Gives up after 20 drags and taps all the same, so a place that stays covered or absent is
    // left to the tap.
    for (int drags = 0; drags < 20 && !isInReach(); ++drags) {
        app.Drag({20, 700}, {20, 1200}, /*frames=*/40);
        app.Settle();
    }
    isNode ? app.TapNode(name) : app.Tap(name);
}

void Follow(AppTest& app, std::vector<Way> const& ways)
{
    for (auto const& way : ways) {
        CAPTURE(way.To);
        if (way.From == "back")
            app.PressBack();
        else if (!way.From.empty())
            app.Open(way.From);
        for (auto const& place : way.Taps)
            ScrollAndTap(app, place);
        REQUIRE(app.WaitUntil([to = std::regex(way.To)] { return std::regex_match(AppTest::OpenRoute(), to); }));
    }
}

}
