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

// The pictures of all addresses, from memory, from a file or from the net. A picture belongs to whoever holds it, so what
// is shown stays when the memory is freed. Of an address the query doesn't count: it changes with every signature.
class ImageStore : public Trackable {
public:
    ImageStore(std::string const& folder, bool logsEnabled = false);

    // With a cache key the picture is kept under that instead of its address. Those who ask for the same picture while it
    // is on its way share one request.
    Task<Result<TextureItem>> Get(std::string url, std::string cacheKey = {}, bool forceRefresh = false);
    // From memory or a file, else none.
    Task<Stage::TexturePtr> GetCached(std::string cacheKey, CancellationToken token = {});

    // Also while it is on its way, and for a blank key: then there is nothing to load.
    bool IsInMemory(std::string_view key) const;
    // Where the file is. Empty when there is none.
    std::string GetPath(MediaFile const* file, std::string_view cacheKey = {}) const;
    std::string GetPathForKey(std::string_view cacheKey) const;
    static std::string GenerateHashForKey(std::string_view cacheKey);

    void FreeMemory(float factor); // This share of the pictures that nobody has asked for lately.
    void Clear();

private:
    Task<Result<Stage::TexturePtr>> Download(std::string url, std::string hash);
    Task<Stage::TexturePtr> Load(std::string path, CancellationToken token = {});
    void Log(std::string const& text) const;

    Storage::FSBLOBStore _store;
    Storage::Cache<Stage::TexturePtr> _cache;
    std::vector<std::weak_ptr<Stage::Texture>> _loaded; // As far as somebody still holds them.
    bool _logsEnabled;
};

}
