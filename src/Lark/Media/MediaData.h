#pragma once

#include <memory>
#include <string>

namespace Lark::Stage {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

}

namespace Lark::Media {

// Values can be joined where several kinds are meant.
enum class MediaType { None = 0, Image = 1, Video = 2, Audio = 4 };
constexpr MediaType operator|(MediaType a, MediaType b) { return MediaType(int(a) | int(b)); }
constexpr bool HasFlag(MediaType types, MediaType type) { return (int(types) & int(type)) != 0; }

// Something taken or picked on this device, which is about to be sent.
struct MediaData {
    MediaType Type = MediaType::None;
    std::string MediaPath; // May be empty when there is a texture.
    Stage::TexturePtr Texture;
};

}
