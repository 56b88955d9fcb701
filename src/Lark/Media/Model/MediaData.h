#pragma once

#include <memory>
#include <string>

#include "Core/IOUtils.h"

namespace Lark::Stage {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

}

namespace Lark::Media {

// Flags, which can be combined.
enum class MediaType { None = 0, Image = 1, Video = 2, Audio = 4 };
constexpr MediaType operator|(MediaType a, MediaType b) { return MediaType(int(a) | int(b)); }
constexpr bool HasFlag(MediaType types, MediaType type) { return (int(types) & int(type)) != 0; }

// Deletes the file when the last reference to it is gone.
struct TemporaryFile {
    explicit TemporaryFile(std::string path) : Path(std::move(path)) {}
    ~TemporaryFile() { IOUtils::FileDelete(Path); }
    TemporaryFile(TemporaryFile const&) = delete;
    TemporaryFile& operator=(TemporaryFile const&) = delete;

    std::string const Path;
};

// A photo or video that was taken or picked on this device, and is about to be sent.
struct MediaData {
    MediaType Type = MediaType::None;
    std::string MediaPath; // May be empty when there is a texture.
    Stage::TexturePtr Texture;
    std::shared_ptr<TemporaryFile const> Owned = nullptr; // When nothing else needs the file.
};

}
