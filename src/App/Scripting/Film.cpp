/*
 * Collects a fixed number of shrunken screen pictures in one strip, side by side, and writes it
 * when the film is destroyed. The owner calls Record again and again; it takes a picture only when
 * one is due, and answers false once the film is over.
 */
#include "App/Scripting/Film.h"

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Stage/Drawing/Png.h"
#include "Stage/Drawing/Renderer.h"

#include <filesystem>

namespace Lark::App {

using namespace Stage;

namespace {

constexpr int Pictures = 8;
constexpr int Shrinking = 4;

// The average of the pixels that become one.
uint32_t Shrink(Texture const& picture, int x, int y)
{
    // The channels are added separately, so that none spills into its neighbor.
    int sums[4] = {};
    for (int i = 0; i < Shrinking * Shrinking; ++i) {
        auto const row = std::size_t(y * Shrinking + i / Shrinking);
        auto const column = std::size_t(x * Shrinking + i % Shrinking);
        auto const pixel = picture.Pixels()[row * std::size_t(picture.Width()) + column];
        for (int channel = 0; channel < 4; ++channel)
            sums[channel] += int(pixel >> (8 * channel) & 0xff);
    }
    uint32_t pixel = 0;
    for (int channel = 0; channel < 4; ++channel)
        pixel |= uint32_t(sums[channel] / (Shrinking * Shrinking)) << (8 * channel);
    return pixel;
}

}

bool SavePicture(Texture const& picture, std::string const& path)
{
    std::error_code error;
    if (auto const folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder, error);
    return Png::Save(picture, path);
}

// With 8 pictures there are 7 gaps, so 14 seconds give an interval of 2.
Film::Film(std::string path, double seconds, ScreenSize screen)
    : _path(std::move(path)),
      _screen(screen),
      _width(screen.Width / Shrinking),
      _height(screen.Height / Shrinking),
      _interval(seconds / (Pictures - 1)),
      _nextTime(MainLoop::Now()),
      _pixels(std::size_t(_width) * std::size_t(_height) * Pictures)
{
}

// Pictures that were never taken stay zero in the strip.
Film::~Film()
{
    if (!SavePicture(Texture(_width * Pictures, _height, _pixels, true), _path))
        Log::Error(_path + " can't be written");
}

bool Film::Record(Renderer& renderer, Scene& scene)
{
    // Another size wouldn't fit the strip, so the film ends here.
    if (scene.Screen() != _screen)
        return false;
    if (MainLoop::Now() < _nextTime)
        return true;
    auto const picture = renderer.Capture(scene);
    for (int y = 0; y < _height; ++y) {
        auto const row = std::size_t(y) * std::size_t(_width * Pictures) + std::size_t(_taken * _width);
        for (int x = 0; x < _width; ++x)
            _pixels[row + std::size_t(x)] = Shrink(*picture, x, y);
    }
    // Keeps to the plan, however late this picture was.
    _nextTime += _interval;
    return ++_taken < Pictures;
}

}
