/*
 * Feeds small handmade PNG and JPEG headers to the reader and compares width, height and error
 * message. The pictures are put together from segments, so that a single one can be added, swapped
 * or damaged.
 */
#include "Core/ImageDimensionUtils.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("The header of a picture tells its size, and a broken one is refused")
{
    using namespace std::string_literals;
    auto const start = "\xff\xd8"s;
    // The length 4 counts its own two bytes, so two bytes of text follow.
    auto const comment = "\xff\xfe\0\4ab"s;
    auto const frame = "\0\x11\x08\0\x10\1\0\3"s; // 256 by 16, from the length on.

    struct Case {
        std::string Content;
        int Width;
        int Height;
        std::string Error;
    };
    // Additional FF bytes before a marker are skipped. A segment length of 0 would never lead on
    // to the next segment, so it is an error. The width FF000000 would be negative in a signed
    // 32-bit int.
    for (auto const& [content, width, height, error] : {
             Case{"\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\1\0\0\0\0\x10"s, 256, 16, ""},
             Case{"\x89PNG\r\n\x1a\n\0\0\0\x0dIDAT\0\0\1\0\0\0\0\x10"s, 0, 0, "Invalid PNG file structure."},
             Case{"\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\xff\0\0\0\0\0\0\1"s, 0, 0, "The picture has no size."},
             Case{start + comment + "\xff\xc0" + frame, 256, 16, ""},
             Case{start + comment + "\xff\xff\xff\xc2" + frame, 256, 16, ""},
             Case{start + comment + "\xff\xda" + frame, 0, 0, "No valid JPEG frame found."},
             Case{start + comment, 0, 0, "No valid JPEG frame found."},
             Case{start + "\xff\xfe\0\0"s + comment, 0, 0, "Not a valid JPEG file."},
             Case{"GIF89a", 0, 0, "Not a valid JPEG file."},
             Case{"", 0, 0, "Not a valid JPEG file."},
         }) {
        auto const result = ImageDimensionUtils::ReadImageDimensions(content);
        // The value can be read after an error too, and is then 0 by 0.
        CHECK(result.Value().Width == width);
        CHECK(result.Value().Height == height);
        CHECK((result.HasError() ? result.Error()->Message : "") == error);
    }
    CHECK(ImageDimensionUtils::GetImageDimensions("/nowhere").HasError());
}
