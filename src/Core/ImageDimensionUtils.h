#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Result.h"

namespace Lark {

struct ImageDimensions {
    int Width = 0; // In pixels, as stored, before the EXIF orientation is applied.
    int Height = 0;

    int64_t PixelCount() const { return int64_t(Width) * Height; }
};

// The size of a PNG or JPEG picture as its header tells, without decoding it.
namespace ImageDimensionUtils {

// A small file can declare a size that would exhaust a phone's memory. Larger photos are read at a smaller size.
constexpr int64_t MaxPixels = 8192 * 8192;

Result<ImageDimensions> GetImageDimensions(std::string const& filePath);
Result<ImageDimensions> ReadImageDimensions(std::string_view fileContent);
Result<ImageDimensions> ReadUprightDimensions(std::string_view fileContent); // After the EXIF orientation is applied.

// The EXIF orientation of a JPEG file: 1 is upright, and from 5 on width and height are swapped.
int ReadOrientation(std::string_view file);

}

}
