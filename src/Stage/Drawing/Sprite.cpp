/*
 * Keeps pictures by name, so that each is read once and shared until FreeUnused drops it. Small
 * ones are decoded within Load; a large PNG first gets a clear texture of one pixel, while a
 * worker decodes the real one. Graphics that drew the clear texture register through
 * RedrawWhenDecoded and are marked dirty when the pixels come. Nothing locks the map, so its users
 * must share one thread.
 */
#include "Stage/Drawing/Sprite.h"

#include "Core/ImageDimensionUtils.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/SpriteDecoding.h"
#include "Stage/Resources.h"
#include "Stage/Scene.h"

#include <map>
#include <utility>
#include <vector>

namespace Lark::Stage::Sprites {

namespace {

struct Entry {
    std::shared_ptr<Stage::Sprite> Sprite; // None if there is no such picture.
    bool IsClear = false; // Its pixels haven't come yet.
    std::weak_ptr<void> Decoding; // Expires early when the main loop is shut down.
    std::vector<Handle<Graphic>> Waiting; // Have drawn it clear.
};

std::map<std::string, Entry, std::less<>>& Loaded()
{
    static std::map<std::string, Entry, std::less<>> loaded;
    return loaded;
}

// The splash screen has no later frame to show its picture in.
int64_t MostPixelsDecodedAtOnce()
{
    bool const isFirstFrame = !Scene::HasCurrent() || Scene::Current().DrawnFrames() == 0;
    // A PNG of 300 by 300 has 90000 pixels: below 262144, so decoded at once for the first frame,
    // but above 65536, so left to a worker later.
    return isFirstFrame ? 512 * 512 : 256 * 256;
}

TexturePtr DecodeWithMipmaps(std::string_view content)
{
    auto const texture = Texture::Decode(content);
    // The result is ignored: asking for one pixel makes the texture build and keep its whole chain
    // of halves here, on the worker.
    Texture::ForSize(texture, {1, 1});
    return texture;
}

Task<> DecodeInBackground(Entry& entry, std::string content)
{
    auto const sprite = entry.Sprite; // Which keeps the entry from being freed.
    // Lives as long as this coroutine. If that is destroyed before it finishes, IsClear stays set
    // and the weak pointer expires, by which Load knows to start again.
    auto const decoding = std::make_shared<bool>();
    entry.IsClear = true;
    entry.Decoding = decoding;
    auto const texture =
        co_await MainLoop::RunInBackground([content = std::move(content)] { return DecodeWithMipmaps(content); });
    entry.IsClear = false;
    if (!texture)
        co_return;
    // Holders of the sprite share this object, so they get the picture without loading it again.
    sprite->Texture = texture;
    for (auto const& graphic : std::exchange(entry.Waiting, {})) {
        if (graphic)
            graphic->MarkMeshDirty();
    }
}

std::string FindPicture(std::string_view name, char const* extension)
{
    return Resources::Find("pictures/" + std::string(name) + extension);
}

void Read(Entry& entry, std::string_view name)
{
    auto path = FindPicture(name, ".png");
    bool const isPng = !path.empty();
    if (!isPng)
        path = FindPicture(name, ".jpg");
    if (path.empty())
        return;
    auto content = Resources::Read(path);
    auto const size = ImageDimensionUtils::ReadImageDimensions(content);
    // A JPEG may turn out to lie on its side, so its size isn't known before it is decoded.
    bool const isLarge = isPng && !size.HasError() && size.Value().PixelCount() > MostPixelsDecodedAtOnce();
    auto const texture = isLarge ? std::make_shared<Texture>(1, 1, std::vector<uint32_t>()) : Texture::Decode(content);
    if (!texture)
        return;
    entry.Sprite = std::make_shared<Sprite>();
    entry.Sprite->Name = name;
    entry.Sprite->Texture = texture;
    // The size comes from the file's header, so layout is right before the pixels are there.
    entry.Sprite->Size = isLarge ? Vec2{float(size.Value().Width), float(size.Value().Height)} : texture->Size();
    if (isLarge)
        TaskUtils::Forget(DecodeInBackground(entry, std::move(content)));
}

}

void RedrawWhenDecoded(Sprite const& sprite, Graphic& graphic)
{
    if (auto const found = Loaded().find(sprite.Name); found != Loaded().end() && found->second.IsClear)
        found->second.Waiting.emplace_back(&graphic);
}

void FreeUnused()
{
    // A count of one means that only the map holds the sprite. Names without a picture count zero
    // and stay, so their files aren't searched for again.
    std::erase_if(Loaded(), [](auto const& item) { return item.second.Sprite.use_count() == 1; });
}

SpritePtr Load(std::string_view name)
{
    auto& loaded = Loaded();
    if (name.empty())
        return nullptr;
    auto const [place, isNew] = loaded.try_emplace(std::string(name));
    auto& entry = place->second;
    if (isNew)
        Read(entry, name);
    else if (entry.IsClear && entry.Decoding.expired())
        TaskUtils::Forget(DecodeInBackground(entry, Resources::Read(FindPicture(name, ".png"))));
    return entry.Sprite;
}

}
