#pragma once

#include <doctest/doctest.h>

#include <cstdint>
#include <cstdlib>
#include <string>

namespace Lark::Testing {

// Has ffmpeg make a clip of 128 x 64 and two seconds with a tone. Its left half is red. The right one is blue in the first
// second and green in the second.
inline std::string MakeClip(std::string const& path, std::string const& encoding = "-c:v libx264 -pix_fmt yuv420p")
{
    auto const command =
        "ffmpeg -nostdin -loglevel error -y -f lavfi -i color=blue:128x64:10:2 -f lavfi -i sine=d=2 -vf "
        "\"drawbox=0:0:64:64:red:fill,drawbox=64:0:64:64:lime:fill:enable='gte(t,1)'\" "
        + encoding + " '" + path + "'";
    REQUIRE(std::system(command.c_str()) == 0);
    return path;
}

// A copy that is to be turned clockwise when it is played, as a phone marks it.
inline std::string TurnClip(std::string const& source, std::string const& path, int degrees)
{
    auto const command = "ffmpeg -nostdin -loglevel error -y -i '" + source
        + "' -c copy -metadata:s:v rotate=" + std::to_string((360 - degrees) % 360) + " '" + path + "'";
    REQUIRE(std::system(command.c_str()) == 0);
    return path;
}

// 'R', 'G' or 'B' for an opaque pixel that is clearly of that colour.
inline char ColourOf(uint32_t pixel)
{
    auto const strong = pixel & 0xf0c0c0c0;
    return strong == 0xf00000c0 ? 'R' : strong == 0xf000c000 ? 'G' : strong == 0xf0c00000 ? 'B' : '?';
}

// Upper left, upper right, lower left, lower right: "RBRB".
inline std::string CornersOf(auto const& pixels, int width)
{
    auto const row = std::size_t(width);
    return {ColourOf(pixels.front()), ColourOf(pixels[row - 1]), ColourOf(pixels[pixels.size() - row]),
        ColourOf(pixels.back())};
}

}
