#pragma once

#include <string>

#include "Device/ScreenArea.h"

// Changes what an MP4 file says about its film, which needs no new encoding.
namespace Lark::Media::MetadataUtil {

// The turning part of a track's matrix.
struct Rotation {
    int M11, M12, M21, M22;
};

Rotation GetRotationMatrix(Device::Orientation orientation, bool flipHorizontal);

// Overwrites the matrix of the first track, and nothing else. A file that has none stays as it is.
bool TryRotateVideoFile(std::string const& assetPath, Device::Orientation orientation, bool flipHorizontal);

// Blanks what isn't needed to play the film, such as where and with which phone it was taken.
void BlankNotes(std::string const& assetPath);

}
