/*
 * Encodes readable textures as PNG in memory and writes the result to disk. Textures hold colours
 * multiplied by their alpha and PNG doesn't, so this is undone first.
 */
#include "Stage/Drawing/Png.h"

#include <SDL.h>
#include <SDL_image.h>

#include <fstream>
#include <memory>

namespace Lark::Stage::Png {

std::string Encode(Texture const& picture)
{
    if (!picture.IsReadable())
        return {};
    auto pixels = picture.Pixels();
    for (auto& pixel : pixels) {
        auto const alpha = pixel >> 24;
        // Nothing can be divided by an alpha of 0, and 255 changes nothing.
        if (alpha == 0 || alpha == 255)
            continue;
        // Half the alpha is added to round to the nearest: a channel of 64 at alpha 128 gives
        // (16320 + 64) / 128 = 128.
        auto const divide = [alpha](uint32_t channel) { return std::min(255u, (channel * 255 + alpha / 2) / alpha); };
        pixel = divide(pixel & 255) | divide(pixel >> 8 & 255) << 8 | divide(pixel >> 16 & 255) << 16 | alpha << 24;
    }
    std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> const surface(
        SDL_CreateRGBSurfaceWithFormatFrom(
            pixels.data(), picture.Width(), picture.Height(), 32, picture.Width() * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    // Room for a picture that can't be compressed.
    std::string result(pixels.size() * 4 + pixels.size() / 64 + 65536, '\0');
    auto const target = SDL_RWFromMem(result.data(), int(result.size()));
    if (!surface || !target || IMG_SavePNG_RW(surface.get(), target, 0) != 0)
        return {};
    // Cuts the buffer down to what was written, which the stream's position tells.
    result.resize(std::size_t(SDL_RWtell(target)));
    SDL_RWclose(target);
    return result;
}

bool Save(Texture const& picture, std::string const& path)
{
    auto const content = Encode(picture);
    std::ofstream file(path, std::ios::binary);
    file.write(content.data(), std::streamsize(content.size()));
    // Flushing here makes a late write error, such as a full disk, count in the answer.
    return !content.empty() && bool(file.flush());
}

}
