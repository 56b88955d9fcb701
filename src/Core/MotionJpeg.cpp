/*
 * Builds a whole MP4 file in memory from nested boxes, each a string made of its size, its name
 * and its content. Write goes through the frames once to collect the pictures and their sizes and
 * times, then puts out the file type, the pictures back to back, and last the index that describes
 * them. Because the pictures come before the index, their position depends on the file type box
 * alone.
 */
#include "Core/MotionJpeg.h"

#include <cstdint>
#include <numeric>
#include <string_view>

namespace Lark::MotionJpeg {

namespace {

// Frame times are written as they are, so this has to stay at milliseconds.
constexpr int UnitsPerSecond = 1000;

// Numbers are big-endian.
std::string Number(uint64_t value, int bytes)
{
    std::string result;
    for (int shift = (bytes - 1) * 8; shift >= 0; shift -= 8)
        result += char(value >> shift & 255);
    return result;
}
std::string Int(uint64_t value) { return Number(value, 4); }
std::string Short(uint64_t value) { return Number(value, 2); }
std::string Zeros(std::size_t count) { return std::string(count, '\0'); }

// The size includes the 8 bytes of size and name: 4 bytes of content make a box of 12.
std::string Box(std::string_view name, std::string const& content)
{
    return Int(content.size() + 8) + std::string(name) + content;
}
// The version shares the four bytes with the flags and stays 0 as long as these fit into 24 bits.
std::string FullBox(std::string_view name, std::string const& content, int flags = 0)
{
    return Box(name, Int(uint64_t(flags)) + content);
}
// A part of the decoder's description; all of them are short.
std::string Descriptor(int tag, std::string const& content)
{
    // The length is a single byte whose top bit would announce another, so the content must stay
    // below 128 bytes.
    return Number(uint64_t(tag), 1) + Number(content.size(), 1) + content;
}

std::string const& Unchanged() // The matrix that turns and scales nothing.
{
    // Nine numbers in 36 bytes. The first two ones have 16 fractional bits, the last has 30, hence
    // the different constants.
    static auto const matrix = Int(0x10000) + Zeros(12) + Int(0x10000) + Zeros(12) + Int(0x40000000);
    return matrix;
}

std::string SampleDescription(int width, int height)
{
    constexpr int JpegPictures = 0x6C;
    constexpr int VisualStream = 0x11;
    auto const decoder =
        Descriptor(4, Number(JpegPictures, 1) + Number(VisualStream, 1) + Zeros(11)); // Of any size and bit rate.
    auto const stream = FullBox("esds", Descriptor(3, Short(1) + Zeros(1) + decoder + Descriptor(6, "\2")));
    constexpr int DotsPerInch = 72 << 16;
    auto const format = Zeros(6) + Short(1) + Zeros(16) + Short(uint64_t(width)) + Short(uint64_t(height))
        + Int(DotsPerInch) + Int(DotsPerInch) + Zeros(4) + Short(1) + Zeros(32) + Short(24) + Short(0xffff);
    return FullBox("stsd", Int(1) + Box("mp4v", format + stream));
}

}

std::string Write(int width, int height, std::vector<Frame> const& frames)
{
    std::string pictures;
    std::string sizes;
    std::string times;
    uint64_t duration = 0;
    for (auto const& frame : frames) {
        pictures += frame.Picture;
        sizes += Int(frame.Picture.size());
        // One entry per frame, even if neighbours last equally long: 40 and 60 ms give (1, 40) and
        // (1, 60) and a duration of 100. That lets `count` serve as the number of entries and of
        // pictures.
        times += Int(1) + Int(uint64_t(frame.Milliseconds));
        duration += uint64_t(frame.Milliseconds);
    }
    auto const count = Int(frames.size());
    auto const head = Box("ftyp", "isom" + Int(0x200) + "isomiso2mp41");

    // All pictures form one chunk, which starts after the head and the 8 bytes that open "mdat":
    // 28 + 8 = 36. A box inserted between the two would make this offset wrong.
    auto const samples = Box("stbl",
        SampleDescription(width, height) + FullBox("stts", count + times)
            + FullBox("stsc", Int(1) + Int(1) + count + Int(1)) + FullBox("stsz", Int(0) + count + sizes)
            + FullBox("stco", Int(1) + Int(head.size() + 8)));
    auto const place = Box("dinf", FullBox("dref", Int(1) + FullBox("url ", "", 1))); // This file.
    auto const media = Box("mdia",
        FullBox("mdhd", Zeros(8) + Int(UnitsPerSecond) + Int(duration) + Short(0x55c4) + Zeros(2)) // No language.
            + FullBox("hdlr", Zeros(4) + "vide" + Zeros(12) + "Video" + Zeros(1))
            + Box("minf", FullBox("vmhd", Zeros(8), 1) + place + samples));
    constexpr int IsShown = 7;
    // Width and height have 16 fractional bits here, but are plain 16-bit numbers in the sample
    // description.
    auto const track = Box("trak",
        FullBox("tkhd",
            Zeros(8) + Int(1) + Zeros(4) + Int(duration) + Zeros(16) + Unchanged() + Int(uint64_t(width) << 16)
                + Int(uint64_t(height) << 16),
            IsShown)
            + media);
    // The closing 2 is the next free track number, as the only track is 1.
    auto const movie = FullBox("mvhd",
        Zeros(8) + Int(UnitsPerSecond) + Int(duration) + Int(0x10000) + Short(0x100) + Zeros(10) + Unchanged()
            + Zeros(24) + Int(2));
    return head + Box("mdat", pictures) + Box("moov", movie + track);
}

}
