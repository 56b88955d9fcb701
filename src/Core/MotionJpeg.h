#pragma once

#include <string>
#include <string_view>
#include <vector>

// Videos whose frames are single JPEG pictures, in an MP4 file. They need no library, and most players know them.
namespace Lark::MotionJpeg {

struct Frame {
    std::string Picture;
    int Milliseconds = 0; // How long it shows.
};

std::string Write(int width, int height, std::vector<Frame> const& frames);

// The frames of a video that Write has made. Empty for others, and for a damaged one.
std::vector<Frame> Read(std::string_view video);

// The first frame of such a video, for which the beginning of the file is enough. Empty for others.
std::string_view FirstPicture(std::string_view video);

}
