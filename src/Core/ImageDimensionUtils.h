#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Result.h"

namespace Lark {

struct ImageDimensions {
    int Width = 0; // In pixels, as the picture is stored: phones turn it when it is shown.
    int Height = 0;

    int64_t PixelCount() const { return int64_t(Width) * Height; }
};

// The size of a PNG or JPEG picture as its header tells, without decoding it.
namespace ImageDimensionUtils {

// A small file can claim a size that no phone has the memory for. Cameras take less.
constexpr int64_t MaxPixels = 8192 * 8192;

Result<ImageDimensions> GetImageDimensions(std::string const& filePath);
Result<ImageDimensions> ReadImageDimensions(std::string_view fileContent);
Result<ImageDimensions> ReadUprightDimensions(std::string_view fileContent); // As it is shown.

// How a camera was held, as its picture says: 1 is upright, and from 5 on width and height change places. Only JPEG files
// tell.
int ReadOrientation(std::string_view file);

}

}
