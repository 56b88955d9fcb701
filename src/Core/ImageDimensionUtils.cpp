#include "Core/ImageDimensionUtils.h"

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
    if (content.size() < PngSignature.size() + 16 || content.substr(PngSignature.size() + 4, 4) != PngHeader)
        return Refuse("Invalid PNG file structure.");
    reader.Skip(PngHeader.size());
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

}
