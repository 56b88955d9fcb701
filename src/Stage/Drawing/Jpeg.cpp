#include "Stage/Drawing/Jpeg.h"

#include <SDL.h>
#include <SDL_image.h>

#include <memory>

namespace Lark::Stage::Jpeg {

std::string Encode(Texture const& picture, int quality)
{
    if (!picture.IsReadable())
        return {};
    auto pixels = picture.Pixels();
    std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> const surface(
        SDL_CreateRGBSurfaceWithFormatFrom(
            pixels.data(), picture.Width(), picture.Height(), 32, picture.Width() * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    std::string result(pixels.size() * 4 + 65536, '\0');
    auto const target = SDL_RWFromMem(result.data(), int(result.size()));
    bool const isSaved = surface && target && IMG_SaveJPG_RW(surface.get(), target, 0, quality) == 0;
    result.resize(isSaved ? std::size_t(SDL_RWtell(target)) : 0);
    if (target)
        SDL_RWclose(target);
    return result;
}

}
