#pragma once

#include "Stage/Scene.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Lark::Stage {
class Texture;
}

namespace Lark::App {

// Creates the folder too. False when the file can't be written.
bool SavePicture(Stage::Texture const& picture, std::string const& path);

// Small pictures of the screen side by side, taken at equal intervals from now on.
class Film {
public:
    Film(std::string path, double seconds, Stage::ScreenSize screen);
    ~Film(); // Saves the pictures taken so far; the rest stays empty.
    Film(Film const&) = delete;

    // Call after every frame. False once the film is full, or the screen has another size.
    bool Record(Stage::Renderer& renderer, Stage::Scene& scene);

private:
    std::string _path;
    Stage::ScreenSize _screen;
    int _width; // Of one picture.
    int _height;
    double _interval;
    double _nextTime;
    int _taken = 0;
    std::vector<uint32_t> _pixels;
};

}
