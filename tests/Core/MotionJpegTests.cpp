#include "Core/MotionJpeg.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("The first frame of a video is found again, and nothing in files of other kinds")
{
    std::string const picture = "\xff\xd8\xff first \xff\xd9";
    auto const video = MotionJpeg::Write(3, 4, {{picture, 80}, {"\xff\xd8\xff second \xff\xd9", 80}});
    CHECK(MotionJpeg::FirstPicture(video) == picture);
    CHECK(MotionJpeg::FirstPicture(std::string_view(video).substr(0, 60)) == picture);
    CHECK(video.substr(4, 4) == "ftyp");
    // Where the frames begin stands at the end.
    CHECK(uint8_t(video.back()) == video.find(picture));

    using namespace std::string_literals;
    for (auto const& other : {""s, "\0\0\0\x10"s + "mdatpixels", "\0\0\0\0mdat"s,
             "\0\0\0\0free\0\0\0\x10mdat"s + picture, "\xff\xff\xff\xff" + "free"s + picture})
        CHECK(MotionJpeg::FirstPicture(other).empty());
}
