/*
 * Finds a picture's width and height in the bytes of its header, without decoding the image. Data
 * with the PNG signature is read at fixed places, while everything else is treated as JPEG and
 * walked segment by segment up to a frame. Sizes found either way go through Check, which refuses
 * zero and what an int can't hold. The orientation comes from a separate walk, which answers 1
 * when it finds none, and decides whether the sides are swapped.
 */
#include "Core/ImageDimensionUtils.h"

#include <algorithm>

#include "Core/IOUtils.h"

namespace Lark::ImageDimensionUtils {

namespace {

constexpr std::string_view PngSignature = "\x89PNG\r\n\x1a\n";
constexpr std::string_view PngHeader = "IHDR";

ErrorPtr Refuse(char const* message) { return Error::Make(message, ErrorCode::MediaError); }

// Big-endian numbers; what lies behind the end reads as 0.
class Reader {
public:
    explicit Reader(std::string_view content) : _content(content) {}

    bool HasEnded() const { return _position >= _content.size(); }
    void Skip(std::size_t count) { _position += count; }
    uint32_t Read(int bytes)
    {
        uint32_t value = 0;
        // The position moves on behind the end as well, so a cut-off number is filled up with
        // zeros. The bytes 0F A0 give 15 * 256 + 160 = 4000.
        for (int i = 0; i < bytes; ++i, ++_position)
            value = value << 8 | (HasEnded() ? 0 : uint8_t(_content[_position]));
        return value;
    }

private:
    std::string_view _content;
    std::size_t _position = 0;
};

Result<ImageDimensions> Check(uint32_t width, uint32_t height)
{
    if (width == 0 || height == 0 || width > INT32_MAX || height > INT32_MAX)
        return Refuse("The picture has no size.");
    return ImageDimensions{int(width), int(height)};
}

Result<ImageDimensions> GetPngDimensions(std::string_view content)
{
    Reader reader(content);
    reader.Skip(PngSignature.size() + 4);
    // The header needs 24 bytes: 8 of signature, then 4 each for length, name, width and height.
    // Testing the size first also keeps substr within the content.
    if (content.size() < PngSignature.size() + 16 || content.substr(PngSignature.size() + 4, 4) != PngHeader)
        return Refuse("Invalid PNG file structure.");
    reader.Skip(PngHeader.size());
    // Read on its own, since the order in which arguments are evaluated isn't fixed.
    auto const width = reader.Read(4);
    return Check(width, reader.Read(4));
}

Result<ImageDimensions> GetJpegDimensions(std::string_view content)
{
    constexpr uint32_t EndOfImage = 0xD9;
    constexpr uint32_t StartOfScan = 0xDA;
    constexpr uint32_t FirstFrame = 0xC0; // The next three are frames, too.

    Reader reader(content);
    if (reader.Read(2) != 0xFFD8)
        return Refuse("Not a valid JPEG file.");
    while (!reader.HasEnded()) {
        if (reader.Read(1) != 0xFF)
            return Refuse("Not a valid JPEG file.");
        auto marker = reader.Read(1);
        while (marker == 0xFF) // Any number of these may stand before a marker.
            marker = reader.Read(1);
        if (marker == EndOfImage || marker == StartOfScan)
            break;
        auto const length = reader.Read(2);
        if (length < 2) // It counts itself. Less would lead back, and round and round.
            return Refuse("Not a valid JPEG file.");
        // Clears the two lowest bits, so C0 to C3 match and C4 doesn't.
        if ((marker & ~3u) == FirstFrame) {
            reader.Skip(1);
            auto const height = reader.Read(2);
            return Check(reader.Read(2), height);
        }
        reader.Skip(length - 2);
    }
    return Refuse("No valid JPEG frame found.");
}

}

Result<ImageDimensions> GetImageDimensions(std::string const& filePath)
{
    auto const content = IOUtils::FileRead(filePath);
    return content ? ReadImageDimensions(*content) : Refuse("The picture can't be read.");
}

Result<ImageDimensions> ReadImageDimensions(std::string_view fileContent)
{
    return fileContent.starts_with(PngSignature) ? GetPngDimensions(fileContent) : GetJpegDimensions(fileContent);
}

int ReadOrientation(std::string_view file)
{
    auto const byte = [&](std::size_t at) { return at < file.size() ? unsigned(uint8_t(file[at])) : 0u; };
    if (byte(0) != 0xFF || byte(1) != 0xD8)
        return 1;
    std::size_t at = 2;
    while (at + 4 < file.size() && byte(at) == 0xFF) {
        auto const marker = byte(at + 1);
        auto const length = byte(at + 2) << 8 | byte(at + 3);
        if (marker == 0xDA)
            return 1;
        if (marker != 0xE1 || file.substr(std::min(at + 4, file.size()), 4) != "Exif") {
            at += 2 + length;
            continue;
        }
        // Marker and length take 4 bytes, "Exif" and its two zeros 6. Offsets inside the block
        // count from here.
        auto const start = at + 10;
        bool const isLittle = byte(start) == 'I';
        auto const read16 = [&](std::size_t offset) {
            return isLittle ? byte(offset) | byte(offset + 1) << 8 : byte(offset) << 8 | byte(offset + 1);
        };
        auto const read32 = [&](std::size_t offset) {
            return isLittle ? read16(offset) | read16(offset + 2) << 16 : read16(offset) << 16 | read16(offset + 2);
        };
        auto const directory = start + read32(start + 4);
        auto const count = read16(directory);
        // The count comes from the file; the second test stops the loop at the end of the data,
        // however large the count is.
        for (unsigned i = 0; i < count && directory + i * 12 < file.size(); ++i) {
            auto const entry = directory + 2 + i * 12;
            if (read16(entry) == 0x0112) {
                // Number, type and count take the first 8 of an entry's 12 bytes; the value
                // follows.
                auto const value = int(read16(entry + 8));
                return value >= 1 && value <= 8 ? value : 1;
            }
        }
        return 1;
    }
    return 1;
}

Result<ImageDimensions> ReadUprightDimensions(std::string_view fileContent)
{
    auto size = ReadImageDimensions(fileContent);
    // From 5 on the picture is turned by a quarter: 4000 x 3000 with orientation 6 becomes 3000 x
    // 4000.
    if (size.HasError() || ReadOrientation(fileContent) < 5)
        return size;
    return ImageDimensions{size.Value().Height, size.Value().Width};
}

}
