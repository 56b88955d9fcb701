#pragma once

#include "Stage/Geometry.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct SDL_Texture;

namespace Lark::Stage {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

enum class TextureFilter { Point, Bilinear, Trilinear };

// A picture for drawing. It is uploaded when it is first drawn, and again after the GPU lost it. In memory a pixel is
// R, G, B, A, premultiplied; the first row is the TOP one.
class Texture {
public:
    // The pixels stay in memory, so that the texture survives a lost GPU context. Only readable textures may be read.
    Texture(int width, int height, std::vector<uint32_t> pixels, bool isReadable = false);
    ~Texture();
    Texture(Texture const&) = delete;
    Texture& operator=(Texture const&) = delete;

    // Decodes PNG and JPEG, applying the EXIF orientation. Null for other formats and for corrupt or implausibly large
    // data.
    static TexturePtr Decode(std::string_view fileContent, bool isReadable = false);
    static TexturePtr Load(std::string const& path, bool isReadable = false);
    // Empty (transparent) picture that can be drawn into.
    static TexturePtr CreateTarget(int width, int height);

    int Width() const { return _width; }
    int Height() const { return _height; }
    Vec2 Size() const { return {float(_width), float(_height)}; }
    bool IsReadable() const { return _isReadable; }
    bool IsTarget() const { return _isTarget; }
    std::vector<uint32_t> const& Pixels() const { return _pixels; }

    // Replaces a part of the picture, given from its top left corner.
    void Update(int x, int y, int width, int height, uint32_t const* pixels);

    // The texture, or a mipmap at a half, a quarter... of its size when it is drawn small enough to alias.
    static TexturePtr ForSize(TexturePtr const& texture, Vec2 drawnPixels);

    TextureFilter Filter = TextureFilter::Bilinear;
    std::string Url; // Where the picture came from, when it was loaded from the network.

    // For the renderer only.
    SDL_Texture* Upload();
    void ReleaseUpload();

private:
    struct Dirty {
        int X = 0, Y = 0, Right = 0, Bottom = 0;
    };

    int _width;
    int _height;
    std::vector<uint32_t> _pixels;
    bool _isReadable;
    bool _isTarget = false;
    TexturePtr _half; // Made when it is first needed.
    SDL_Texture* _upload = nullptr;
    uint64_t _uploadedTo = 0; // Which renderer holds it.
    Dirty _dirty;
};

}
