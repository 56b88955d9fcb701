#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Cancellation.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Storage/Cache.h"
#include "Lark/Storage/FSBLOBStore.h"

namespace Lark::Stage {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

}

namespace Lark::Media {

struct MediaFile;

// A picture and the address that was asked for.
struct TextureItem {
    std::string Url;
    Stage::TexturePtr Texture;

    bool IsValid() const;
};

namespace MediaStoreUtils {

// A name for the file of a key: 32 hexadecimal digits. Empty for a blank key.
std::string GenerateHash(std::string_view key);

}

// Loads images by URL from memory, the disk cache or the network. Textures are reference-counted, so those on screen
// survive when the memory cache is freed. A URL's query isn't part of the cache key, because it changes with every
// signature.
class ImageStore : public Trackable {
public:
    ImageStore(std::string const& folder, bool logsEnabled = false);

    // A cache key, if given, is used instead of the URL. Concurrent calls for the same image share one request.
    Task<Result<TextureItem>> Get(std::string url, std::string cacheKey = {}, bool forceRefresh = false);
    // From memory or a file, else null.
    Task<Stage::TexturePtr> GetCached(std::string cacheKey, CancellationToken token = {});

    // Also true while it is being loaded, and for a blank key: in both cases there is nothing to start.
    bool IsInMemory(std::string_view key) const;
    // Where the file is. Empty when there is none.
    std::string GetPath(MediaFile const* file, std::string_view cacheKey = {}) const;
    std::string GetPathForKey(std::string_view cacheKey) const;
    static std::string GenerateHashForKey(std::string_view cacheKey);

    void FreeMemory(float factor); // Frees this fraction of the images, least recently used first.
    void Clear();

private:
    Task<Result<Stage::TexturePtr>> Download(std::string url, std::string hash);
    Task<Stage::TexturePtr> Load(std::string path, CancellationToken token);
    void Count(Stage::TexturePtr const& texture); // Frees older ones when there are too many.
    void Log(std::string const& text) const;

    Storage::FSBLOBStore _store;
    Storage::Cache<Stage::TexturePtr> _cache;
    std::vector<std::weak_ptr<Stage::Texture>> _loaded; // Textures that are still referenced elsewhere.
    bool _logsEnabled;
};

}
