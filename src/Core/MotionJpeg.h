#pragma once

#include <string>
#include <vector>

// Videos whose frames are single JPEG pictures, in an MP4 file. They need no library, and most players know them.
namespace Lark::MotionJpeg {

struct Frame {
    std::string Picture;
    int Milliseconds = 0; // How long it shows.
};

std::string Write(int width, int height, std::vector<Frame> const& frames);

}
