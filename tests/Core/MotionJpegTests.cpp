/*
 * Writes short picture sequences as a video and reads them back, once as the first picture alone
 * and once as the full list of frames. The inputs are then cut or malformed to see that the result
 * is empty.
 */
#include "Core/MotionJpeg.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE("The first frame of a video is found again, and nothing in files of other kinds")
{
    std::string const picture = "\xff\xd8\xff first \xff\xd9";
    auto const video = MotionJpeg::Write(3, 4, {{picture, 80}, {"\xff\xd8\xff second \xff\xd9", 80}});
    CHECK(MotionJpeg::FirstPicture(video) == picture);
    // The opening 60 bytes must already hold the 12-byte picture, so finding it can't depend on
    // what stands at the end.
    CHECK(MotionJpeg::FirstPicture(std::string_view(video).substr(0, 60)) == picture);
    CHECK(video.substr(4, 4) == "ftyp");
    // Where the frames begin stands at the end.
    CHECK(uint8_t(video.back()) == video.find(picture));

    using namespace std::string_literals;
    // A box starts with four bytes of length. A length of 0 gives no way on to the mdat behind it,
    // and 0xffffffff points past the end.
    for (auto const& other : {""s, "\0\0\0\x10"s + "mdatpixels", "\0\0\0\0mdat"s,
             "\0\0\0\0free\0\0\0\x10mdat"s + picture, "\xff\xff\xff\xff" + "free"s + picture})
        CHECK(MotionJpeg::FirstPicture(other).empty());
}

TEST_CASE("A video gives its frames back, and a damaged one none")
{
    auto const video = Lark::MotionJpeg::Write(4, 3, {{"\xff\xd8one", 40}, {"\xff\xd8second", 900}});
    auto const frames = Lark::MotionJpeg::Read(video);
    REQUIRE(frames.size() == 2);
    CHECK(frames[1].Picture == "\xff\xd8second");
    CHECK(frames[1].Milliseconds == 900);
    // Even a video that lacks just its last byte gives no frames, not the ones that are still
    // whole.
    for (std::size_t size = 0; size < video.size(); ++size)
        CHECK(Lark::MotionJpeg::Read(video.substr(0, size)).empty());
}
