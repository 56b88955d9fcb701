/*
 * Places a label on a line, starting at the middle and sliding towards the end that is better in
 * view. The axis that needs the longer slide decides, and the slide stops short of the marker at
 * that end.
 */
#include "Lark/Maps/Model/SegmentLabel.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Lark::Maps {

using Stage::Vec2;

namespace {

constexpr float ScreenMarginX = 200;
constexpr float ScreenMarginY = 0.2f; // Of the height.
constexpr float MarkerMargin = 90; // Kept free at both ends of the line.
constexpr float MinZoomForMovingMarkers = 18.2f;

bool IsCloserToScreenCenter(Vec2 first, Vec2 second, Stage::Rect const& screen)
{
    if (screen.Contains(first) != screen.Contains(second))
        return screen.Contains(first);
    return (first - screen.Center()).Length() < (second - screen.Center()).Length();
}

}

Vec2 LabelPosition(Vec2 from, Vec2 to, Stage::Rect const& screen, float zoom)
{
    // From here on "to" is the end nearer to the view, so a positive slide heads there.
    if (IsCloserToScreenCenter(from, to, screen))
        std::swap(from, to);
    auto const middle = Lerp(from, to, 0.5f);
    auto const length = (to - from).Length();
    if (length <= 2 * MarkerMargin)
        return middle;

    auto const direction = (to - from) / length;
    Vec2 const margin{ScreenMarginX, ScreenMarginY * screen.Height};
    float slide = 0;
    for (int const axis : {0, 1}) {
        auto const inside =
            std::max(screen.Min()[axis] + margin[axis], std::min(middle[axis], screen.Max()[axis] - margin[axis]));
        if (std::abs(direction[axis]) > 1e-5f) // Sliding along a level line can't change the height.
            slide = std::max(slide, std::abs((inside - middle[axis]) / direction[axis]));
    }
    // A line of 300 units allows a slide of 60, which leaves 90 to its end.
    slide = std::min(slide, length / 2 - MarkerMargin);
    // The slide grows from nothing at zoom 18.2 to its full length at 19.2, without a jump.
    return middle + direction * (slide * std::clamp(zoom - MinZoomForMovingMarkers, 0.f, 1.f));
}

}
