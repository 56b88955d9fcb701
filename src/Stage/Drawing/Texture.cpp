/*
 * Holds pictures in memory as premultiplied pixels and mirrors them to the GPU on demand. Decode
 * or the constructor fills the pixels, Update changes them and notes the touched area, and Upload
 * sends what the current renderer lacks. ForSize picks a smaller copy for small drawings. Targets
 * are the exception: their content exists on the GPU only.
 */
#include "Stage/Drawing/Texture.h"

#include "Core/ImageDimensionUtils.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/Resources.h"

#include <SDL.h>
#include <png.h>

#include <algorithm>
#include <limits>
#include <utility>

namespace Lark::Stage {

namespace {

void Premultiply(std::vector<uint32_t>& pixels)
{
    for (auto& pixel : pixels) {
        auto const alpha = pixel >> 24;
        if (alpha == 255)
            continue;
        // Adding 127 rounds to the nearest value: channel 200 at alpha 128 gives 25727 / 255,
        // which is 100.
        auto const multiply = [alpha](uint32_t channel) { return (channel * alpha + 127) / 255; };
        pixel =
            multiply(pixel & 255) | multiply(pixel >> 8 & 255) << 8 | multiply(pixel >> 16 & 255) << 16 | alpha << 24;
    }
}

}

Texture::Texture(int width, int height, std::vector<uint32_t> pixels, bool isReadable)
    : _width(std::max(1, width)), _height(std::max(1, height)), _pixels(std::move(pixels)), _isReadable(isReadable)
{
    // Missing pixels become transparent and surplus ones are cut, so the list matches the size
    // that Upload and ForSize count on.
    _pixels.resize(std::size_t(_width) * std::size_t(_height));
}

Texture::~Texture() { ReleaseUpload(); }

TexturePtr Texture::Decode(std::string_view content, bool isReadable)
{
    // The size is checked before anything is decoded, so a small file that claims a huge picture
    // doesn't cost the memory for it.
    auto const dimensions = ImageDimensionUtils::ReadImageDimensions(content);
    if (dimensions.HasError() || dimensions.Value().PixelCount() > ImageDimensionUtils::MaxPixels)
        return nullptr;
    if (Jpeg::IsJpeg(content))
        return Jpeg::Decode(content, std::numeric_limits<int>::max(), isReadable);

    // Straight into the pixels: to get fresh memory for a copy takes longer than to decode.
    png_image image{.version = PNG_IMAGE_VERSION};
    std::unique_ptr<png_image, decltype(&png_image_free)> const cleanUp(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, content.data(), content.size()))
        return nullptr;
    image.format = PNG_FORMAT_RGBA;
    // Without this flag libpng takes 16-bit files that carry no colour information as linear, and
    // their brightness would change. It is set after the header is read because that step resets
    // the structure.
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    std::vector<uint32_t> pixels(std::size_t(image.width) * image.height);
    if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr))
        return nullptr;
    Premultiply(pixels);
    return std::make_shared<Texture>(int(image.width), int(image.height), std::move(pixels), isReadable);
}

TexturePtr Texture::Load(std::string const& path, bool isReadable) { return Decode(Resources::Read(path), isReadable); }

TexturePtr Texture::CreateTarget(int width, int height)
{
    // Made with one pixel and enlarged afterwards, so that no memory is filled for pixels that
    // stay on the GPU. Pixels() is then empty, so Update must not be called on a target.
    auto const result = std::make_shared<Texture>(1, 1, std::vector<uint32_t>());
    result->_width = std::max(1, width);
    result->_height = std::max(1, height);
    result->_pixels.clear();
    result->_isTarget = true;
    return result;
}

TexturePtr Texture::ForSize(TexturePtr const& texture, Vec2 drawnPixels)
{
    if (!texture || texture->_isTarget || texture->Filter == TextureFilter::Point || drawnPixels.X <= 0
        || drawnPixels.Y <= 0)
        return texture;
    // Halving goes on while both sides are at least twice the drawn size. 1000 by 800 drawn at 200
    // by 160 passes 500 by 400 and ends at 250 by 200.
    bool const isFine = float(texture->_width) < drawnPixels.X * 2 || float(texture->_height) < drawnPixels.Y * 2;
    if (isFine || texture->_width < 4 || texture->_height < 4)
        return texture;
    if (!texture->_half) {
        auto const width = texture->_width / 2;
        auto const height = texture->_height / 2;
        std::vector<uint32_t> pixels(std::size_t(width) * std::size_t(height));
        for (int y = 0; y < height; ++y) {
            auto const row = texture->_pixels.data() + std::ptrdiff_t(y) * 2 * texture->_width;
            for (int x = 0; x < width; ++x) {
                // The mean of four pixels, two channels at a time.
                uint32_t const four[] = {
                    row[x * 2], row[x * 2 + 1], row[x * 2 + texture->_width], row[x * 2 + 1 + texture->_width]};
                // Each channel has 16 bits to itself, enough for four times 255 plus the 2 that
                // rounds the division by four: 10, 10, 11 and 11 add up to 44 and give 11.
                uint32_t even = 0x00020002;
                uint32_t odd = 0x00020002;
                for (auto const pixel : four) {
                    even += pixel & 0x00FF00FF;
                    odd += pixel >> 8 & 0x00FF00FF;
                }
                pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)] =
                    (even >> 2 & 0x00FF00FF) | (odd >> 2 & 0x00FF00FF) << 8;
            }
        }
        texture->_half = std::make_shared<Texture>(width, height, std::move(pixels), texture->_isReadable);
    }
    return ForSize(texture->_half, drawnPixels);
}

// The area must lie within the picture, as nothing is clipped. The halves are dropped because they
// show the old pixels. Until the next Upload, changes merge into one rectangle: (2, 2) to (4, 4)
// and (10, 0) to (13, 3) become (2, 0) to (13, 4).
void Texture::Update(int x, int y, int width, int height, uint32_t const* pixels)
{
    _half = nullptr;
    for (int row = 0; row < height; ++row)
        std::copy_n(
            pixels + std::ptrdiff_t(row) * width, width, _pixels.begin() + std::ptrdiff_t(y + row) * _width + x);
    if (_dirty.Right == 0)
        _dirty = {x, y, x + width, y + height};
    else
        _dirty = {std::min(_dirty.X, x), std::min(_dirty.Y, y), std::max(_dirty.Right, x + width),
            std::max(_dirty.Bottom, y + height)};
}

SDL_Texture* Texture::Upload()
{
    auto const renderer = Renderer::Current();
    if (!renderer)
        return nullptr;
    if (_upload && _uploadedTo == renderer->Id()) {
        if (_dirty.Right > 0) {
            SDL_Rect const rect{_dirty.X, _dirty.Y, _dirty.Right - _dirty.X, _dirty.Bottom - _dirty.Y};
            // The row length is that of the whole picture, since the rectangle's rows lie within
            // it.
            SDL_UpdateTexture(
                _upload, &rect, _pixels.data() + std::ptrdiff_t(_dirty.Y) * _width + _dirty.X, _width * 4);
            _dirty = {};
        }
        return _upload;
    }
    // An old handle is overwritten without being destroyed, because it went with its renderer. The
    // filter is applied only at this point, so a later change to it doesn't reach an existing
    // upload.
    _upload = SDL_CreateTexture(renderer->GetSdlRenderer(), SDL_PIXELFORMAT_RGBA32,
        _isTarget ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC, _width, _height);
    if (!_upload) {
        Log::Error(std::string("A picture can't be uploaded: ") + SDL_GetError());
        return nullptr;
    }
    _uploadedTo = renderer->Id();
    SDL_SetTextureScaleMode(_upload, Filter == TextureFilter::Point ? SDL_ScaleModeNearest : SDL_ScaleModeLinear);
    if (!_isTarget)
        SDL_UpdateTexture(_upload, nullptr, _pixels.data(), _width * 4);
    _dirty = {};
    return _upload;
}

void Texture::ReleaseUpload()
{
    if (!_upload)
        return;
    // Captures values and not the texture, because the destructor calls this and a posted release
    // runs after the object is gone. Clearing the handle at once makes a second call do nothing.
    auto const release = [upload = std::exchange(_upload, nullptr), rendererId = _uploadedTo] {
        // A renderer that is gone has taken its textures along.
        auto const renderer = Renderer::Current();
        if (renderer && renderer->Id() == rendererId)
            SDL_DestroyTexture(upload);
    };
    // The last one to hold a picture may be a worker that has just copied it.
    if (MainLoop::IsUiThread())
        release();
    else
        MainLoop::Post(release);
}

}
