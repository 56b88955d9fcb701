/*
 * Decodes JPEG files into upright textures and encodes textures as JPEG. Decode owns the pixels
 * and the decoder's state and lends them to Read, which lets the library shrink the picture while
 * decoding; TurnUpright then reorders the pixels as the file's orientation asks. Errors in the
 * library end in a jump back into Read, which turns them into false and so into a null texture.
 * Encode takes the other way, through SDL_image and a buffer in memory.
 */
#include "Stage/Drawing/Jpeg.h"

#include "Core/ImageDimensionUtils.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio> // The next one needs it.
#include <memory>

#include <jpeglib.h>

namespace Lark::Stage::Jpeg {

namespace {

constexpr double NearlyAll = 0.95; // Half of a photo with 4032 pixels does for 2048.

// A progressive picture is held as a whole while it is read, others only as they are returned. This does for 40 megapixels
// with half of their colours, as most are stored.
constexpr long MostMemory = 128'000'000;
// A progressive picture has about ten, each of which goes over all of it.
constexpr int MostScans = 100;

struct Picture {
    int Width = 0;
    int Height = 0;
    std::vector<uint32_t> Pixels;
};

// Lives outside Read, so that the library's memory is released on success, on failure and after a
// jump. The state starts zeroed, which lets the destructor run even if nothing was created. It
// holds pointers to its own members once Read has begun, so it must not be moved.
struct Reader {
    ~Reader() { jpeg_destroy_decompress(&State); }

    jpeg_decompress_struct State{};
    jpeg_error_mgr Errors{};
    jpeg_progress_mgr Progress{};
    std::jmp_buf Exit{};
};

// The library leaves by a jump when it fails, so nothing that needs a destructor may live in here.
bool Read(Reader& owner, std::string_view file, int longSide, Picture& picture)
{
    auto& reader = owner.State;
    reader.client_data = &owner.Exit;
    reader.err = jpeg_std_error(&owner.Errors);
    reader.err->error_exit = [](j_common_ptr failed) {
        std::longjmp(*static_cast<std::jmp_buf*>(failed->client_data), 1);
    };
    // Replaces the default, which prints warnings to the error output. They don't end the reading.
    reader.err->emit_message = [](j_common_ptr, int) {};
    // Has to come before the first call that can fail. A jump arrives here a second time, with 1.
    if (setjmp(owner.Exit) != 0)
        return false;
    // Clears the whole struct except err and client_data. The memory limit and the progress
    // monitor must therefore be set after it.
    jpeg_create_decompress(&reader);
    reader.mem->max_memory_to_use = MostMemory;
    reader.progress = &owner.Progress;
    owner.Progress.progress_monitor = [](j_common_ptr running) {
        // A small file can hold a great many scans, each of which costs a pass over the full
        // picture. Going through error_exit ends the work by the same jump as any other error.
        if (reinterpret_cast<j_decompress_ptr>(running)->input_scan_number > MostScans)
            running->err->error_exit(running);
    };
    jpeg_mem_src(&reader, reinterpret_cast<unsigned char const*>(file.data()), file.size());
    jpeg_read_header(&reader, TRUE);
    auto const fullSide = double(std::max(reader.image_width, reader.image_height));
    reader.scale_denom = 8;
    reader.scale_num = 1;
    // Tries 1/8, 1/4, 1/2 and the full size. For 4032 pixels and a wanted 2048 the limit is
    // 1945.6: 504 and 1008 are too small, 2016 will do. A smaller photo ends at full size and is
    // never enlarged.
    while (reader.scale_num < 8 && fullSide * reader.scale_num / 8 < longSide * NearlyAll)
        reader.scale_num *= 2;
    bool const isForPrint = reader.jpeg_color_space == JCS_CMYK || reader.jpeg_color_space == JCS_YCCK;
    // The library doesn't convert inks to RGB, so that is done below. Both formats take four bytes
    // per pixel, so rows can be read straight into the picture and converted in place.
    reader.out_color_space = isForPrint ? JCS_CMYK : JCS_EXT_RGBA;
    jpeg_calc_output_dimensions(&reader);
    // Checks the reduced size, before memory is taken for the pixels.
    if (int64_t(reader.output_width) * reader.output_height > ImageDimensionUtils::MaxPixels)
        return false;
    jpeg_start_decompress(&reader);
    picture.Width = int(reader.output_width);
    picture.Height = int(reader.output_height);
    picture.Pixels.resize(std::size_t(picture.Width) * std::size_t(picture.Height));
    while (reader.output_scanline < reader.output_height) {
        auto const row = picture.Pixels.data() + std::size_t(reader.output_scanline) * reader.output_width;
        auto bytes = reinterpret_cast<JSAMPROW>(row);
        jpeg_read_scanlines(&reader, &bytes, 1);
        for (auto pixel = row; isForPrint && pixel < row + reader.output_width; ++pixel) {
            auto const light = *pixel >> 24; // The inks are stored as what they leave of the light.
            // An ink value of 200 under a black value of 128 gives 200 * 128 / 255 = 100.
            auto const mix = [&](int shift) { return (*pixel >> shift & 255) * light / 255 << shift; };
            *pixel = mix(0) | mix(8) | mix(16) | 0xff000000;
        }
    }
    return true;
}

// Goes over the new picture and looks up where each pixel comes from. Orientations from 5 on
// exchange the axes. For 6, a picture 4 wide and 3 high becomes 3 by 4, and its upper left pixel
// comes from x 0, y 2, the old lower left.
void TurnUpright(std::vector<uint32_t>& pixels, int& width, int& height, int orientation)
{
    if (orientation <= 1)
        return;
    bool const swaps = orientation >= 5;
    auto const newWidth = swaps ? height : width;
    auto const newHeight = swaps ? width : height;
    std::vector<uint32_t> result(pixels.size());
    for (int y = 0; y < newHeight; ++y) {
        for (int x = 0; x < newWidth; ++x) {
            int fromX = swaps ? y : x;
            int fromY = swaps ? x : y;
            if (orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8)
                fromX = width - 1 - fromX;
            if (orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7)
                fromY = height - 1 - fromY;
            result[std::size_t(y) * std::size_t(newWidth) + std::size_t(x)] =
                pixels[std::size_t(fromY) * std::size_t(width) + std::size_t(fromX)];
        }
    }
    pixels = std::move(result);
    width = newWidth;
    height = newHeight;
}

}

// Looks at the first two bytes only, so Decode may still return null.
bool IsJpeg(std::string_view fileContent) { return fileContent.starts_with("\xff\xd8"); }

TexturePtr Decode(std::string_view fileContent, int longSide, bool isReadable)
{
    // Both live here and not in Read, where a jump would skip their destructors.
    Picture picture;
    Reader reader;
    if (!Read(reader, fileContent, longSide, picture))
        return nullptr;
    TurnUpright(picture.Pixels, picture.Width, picture.Height, ImageDimensionUtils::ReadOrientation(fileContent));
    return std::make_shared<Texture>(picture.Width, picture.Height, std::move(picture.Pixels), isReadable);
}

std::string Encode(Texture const& picture, int quality)
{
    if (!picture.IsReadable())
        return {};
    auto pixels = picture.Pixels();
    // The surface borrows the pixels without copying them. It is declared after them and so goes
    // first.
    std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> const surface(
        SDL_CreateRGBSurfaceWithFormatFrom(
            pixels.data(), picture.Width(), picture.Height(), 32, picture.Width() * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    // The stream can't grow beyond this buffer; if the file doesn't fit, saving fails and the
    // result is empty.
    std::string result(pixels.size() * 4 + 65536, '\0');
    auto const target = SDL_RWFromMem(result.data(), int(result.size()));
    bool const isSaved = surface && target && IMG_SaveJPG_RW(surface.get(), target, 0, quality) == 0;
    // The stream's position is the length of the file. That is why saving is told, with 0, to
    // leave the stream open.
    result.resize(isSaved ? std::size_t(SDL_RWtell(target)) : 0);
    if (target)
        SDL_RWclose(target);
    return result;
}

}
