#include "Stage/Drawing/Sprite.h"

#include "Stage/Resources.h"

#include <map>

namespace Lark::Stage::Sprites {

static std::map<std::string, SpritePtr, std::less<>>& Loaded()
{
    static std::map<std::string, SpritePtr, std::less<>> loaded;
    return loaded;
}

void FreeUnused()
{
    std::erase_if(Loaded(), [](auto const& item) { return item.second.use_count() == 1; });
}

SpritePtr FromTexture(TexturePtr texture, Edges const& border)
{
    if (!texture)
        return nullptr;
    Sprite sprite;
    sprite.Size = texture->Size();
    sprite.Border = border;
    sprite.Texture = std::move(texture);
    return std::make_shared<Sprite const>(std::move(sprite));
}

SpritePtr Load(std::string_view name)
{
    auto& loaded = Loaded();
    if (name.empty())
        return nullptr;
    auto const known = loaded.find(name);
    if (known != loaded.end())
        return known->second;
    SpritePtr result;
    for (auto const extension : {".png", ".jpg"}) {
        auto const path = Resources::Find("pictures/" + std::string(name) + extension);
        if (path.empty())
            continue;
        if (auto const texture = Texture::Load(path)) {
            Sprite sprite;
            sprite.Name = name;
            sprite.Size = texture->Size();
            sprite.Texture = texture;
            result = std::make_shared<Sprite const>(std::move(sprite));
        }
        break;
    }
    return loaded.emplace(name, result).first->second;
}

}
