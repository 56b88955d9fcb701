/*
 * Edits an MP4 file in place, so the film is neither copied nor encoded again. FindChildren walks
 * the boxes within a range of the file; FindMatrix uses it to go down to the first track's header,
 * and BlankNotes to find the boxes to wipe. Positions are absolute offsets, and no write changes
 * the size of a box, so offsets found earlier still hold afterwards.
 */
#include "Lark/Media/Services/MetadataUtil.h"

#include <algorithm>
#include <cstdint>
#include <fstream>
#include <iterator>
#include <optional>
#include <vector>

#include "Core/IOUtils.h"

namespace Lark::Media::MetadataUtil {

namespace {

constexpr int MatrixSize = 36;

// The content of a box, as positions in the file.
struct Atom {
    uint64_t Start = 0;
    uint64_t End = 0;
    uint64_t Type = 0; // Where its four letters stand.
};

// Past the end, get() yields bytes of 0xff, so the value means something only while the stream is
// good. The caller has to check that.
uint64_t ReadBigEndian(std::istream& file, int bytes)
{
    uint64_t value = 0;
    for (int i = 0; i < bytes; ++i)
        value = value << 8 | uint8_t(file.get());
    return value;
}

std::vector<Atom> FindChildren(std::istream& file, Atom parent, std::string_view childName)
{
    std::vector<Atom> children;
    for (auto position = parent.Start; parent.End - position >= 8;) {
        auto size = ReadBigEndian(file.seekg(std::streamoff(position)), 4);
        char type[4] = {};
        file.read(type, sizeof type);
        // A size of 1 says that the real one follows the letters in eight more bytes, which makes
        // the header 16 bytes long.
        uint64_t const headerSize = size == 1 ? 16 : 8;
        if (size == 1)
            size = ReadBigEndian(file, 8);
        // A size of 0 would keep the walk in place, and one beyond the parent would make the
        // unsigned End - position wrap around. The children found so far are kept.
        if (!file || size < headerSize || size > parent.End - position)
            break;
        if (std::string_view(type, sizeof type) == childName)
            children.push_back({position + headerSize, position + size, position + 4});
        position += size;
    }
    // A short read leaves the stream failed, and later reads would fail with it.
    file.clear();
    return children;
}

std::optional<uint64_t> FindMatrix(std::istream& file, uint64_t fileSize)
{
    Atom box{0, fileSize};
    for (auto const name : {"moov", "trak", "tkhd"}) {
        auto const children = FindChildren(file, box, name);
        if (children.empty())
            return std::nullopt;
        box = children.front();
    }
    // Version 1 of the track header has three times of 64 bits in place of 32.
    auto const version = ReadBigEndian(file.seekg(std::streamoff(box.Start)), 1);
    // Three times with 4 more bytes each move the matrix from 40 to 52.
    auto const matrix = box.Start + (version == 0 ? 40 : 52);
    return version <= 1 && matrix + MatrixSize <= box.End ? std::optional(matrix) : std::nullopt;
}

}

Rotation GetRotationMatrix(Device::Orientation orientation, bool flipHorizontal)
{
    using enum Device::Orientation;
    if (orientation == PortraitUpsideDown)
        return {-1, 0, 0, -1};
    if (orientation != LandscapeLeft && orientation != LandscapeRight)
        return {1, 0, 0, 1};
    // Mirroring reverses the sense of a quarter turn. A half turn is the same either way, so it is
    // settled above.
    bool const isClockwise = (orientation == LandscapeRight) != flipHorizontal;
    return isClockwise ? Rotation{0, 1, -1, 0} : Rotation{0, -1, 1, 0};
}

bool TryRotateVideoFile(std::string const& assetPath, Device::Orientation orientation, bool flipHorizontal)
{
    std::fstream file(assetPath, std::ios::in | std::ios::out | std::ios::binary);
    auto const location = FindMatrix(file, uint64_t(IOUtils::FileSize(assetPath)));
    if (!location)
        return false;

    // Fixed-point numbers: the last column has 30 bits behind the point, the others have 16.
    constexpr int One = 1 << 16;
    auto const turn = GetRotationMatrix(orientation, flipHorizontal);
    file.seekp(std::streamoff(*location));
    for (int const value : {turn.M11 * One, turn.M12 * One, 0, turn.M21 * One, turn.M22 * One, 0, 0, 0, 1 << 30}) {
        for (int shift = 24; shift >= 0; shift -= 8)
            file.put(char(value >> shift));
    }
    // Writes are buffered, so a failure may show only at the flush.
    return file.flush().good();
}

void BlankNotes(std::string const& assetPath)
{
    std::fstream file(assetPath, std::ios::in | std::ios::out | std::ios::binary);
    Atom const whole{0, uint64_t(IOUtils::FileSize(assetPath))};
    auto holders = FindChildren(file, whole, "moov");
    // Loops over a copy, because the tracks are appended to the same vector.
    for (auto const& film : std::vector(holders))
        std::ranges::move(FindChildren(file, film, "trak"), std::back_inserter(holders));
    holders.push_back(whole);
    for (auto const& holder : holders) {
        for (auto const name : {"udta", "meta", "uuid"}) {
            for (auto const& notes : FindChildren(file, holder, name)) {
                // Players skip a free box. Its size stays, so the film's data, which is found by
                // offset, doesn't move.
                file.seekp(std::streamoff(notes.Type)).write("free", 4);
                file.seekp(std::streamoff(notes.Start));
                std::fill_n(std::ostreambuf_iterator(file), notes.End - notes.Start, '\0');
            }
        }
    }
}

}
