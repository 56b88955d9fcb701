/*
 * Finds an image in memory, then among the stored files, then on the network, and keeps what it
 * found for the next caller. Get checks the address, asks GetCached and falls back to Download
 * through _cache. All of them name an image by the same hash of its key without the query, so
 * memory and files agree. Each texture that is decoded passes through Count, which watches the
 * pixels in use and trims _cache when there are too many.
 */
#include "Lark/Media/Services/ImageStore.h"

#include <fmt/format.h>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/QueryUtils.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Api/RequestWrapper.h"
#include "Lark/Api/Uri.h"
#include "Lark/Media/Model/ContentTypes.h"
#include "Lark/Media/Model/MediaFile.h"
#include "Lark/Media/Services/TextureExtensions.h"

namespace Lark::Media {

using Stage::TexturePtr;

namespace {

constexpr int LongSide = 2048; // In pixels. Fills every phone, with some to spare for a closer look.
// A photo of 2048 by 1536 has about 3.1 million pixels, so 21 of them stay below this limit of
// some 67 million and the 22nd goes over it.
constexpr std::size_t EnoughPixels = 64 << 20; // With four bytes each. Two hundred photos would take ten times as much.
constexpr float AutoClearFactor = 0.15f;

}

bool TextureItem::IsValid() const { return !Text::IsBlank(Url) && TextureUtils::IsValid(Texture); }

std::string MediaStoreUtils::GenerateHash(std::string_view key)
{
    if (Text::IsBlank(key))
        return {};
    std::string hash;
    // Half of the digest is enough for a name: 16 bytes at two digits each make 32 characters. The
    // cast keeps a byte within 0 to 255, and the padding keeps its leading zero, so 5 becomes 05.
    for (auto const byte : StringExtensions::EncodeSHA256(key).substr(0, 16))
        hash += fmt::format("{:02x}", uint8_t(byte));
    return hash;
}

ImageStore::ImageStore(std::string const& folder, bool logsEnabled)
    : _store(folder),
      _cache({.MaxItemCount = 200, .AutoClearFactor = AutoClearFactor, .MinItemLimitForClear = 20}),
      _logsEnabled(logsEnabled)
{
}

void ImageStore::Log(std::string const& text) const
{
    if (_logsEnabled)
        Log::Info(text);
}

std::string ImageStore::GenerateHashForKey(std::string_view cacheKey)
{
    // The query goes before hashing, so a.jpg?s=1 and a.jpg?s=2 share one entry. Every lookup and
    // every write must take its hash from here, or it would miss what the others have stored.
    return MediaStoreUtils::GenerateHash(QueryUtils::RemoveQuery(cacheKey));
}

Task<Result<TextureItem>> ImageStore::Get(std::string url, std::string cacheKey, bool forceRefresh)
{
    if (!Api::Uri::Parse(url))
        co_return Error::InvalidParameters();
    if (IOUtils::GetExtension(url) == MediaExtensions::Gif) {
        Log("ImageStore::Get: GIF not supported: " + url);
        co_return Error::MediaTypeNotSupported();
    }

    // The reference stays valid across the waits below, because both strings are parameters held
    // by the coroutine itself.
    auto const& key = cacheKey.empty() ? url : cacheKey;
    if (!forceRefresh) {
        if (auto const cached = co_await GetCached(key)) {
            Log("ImageStore::Get: Found from cache: " + url);
            co_return TextureItem{url, cached};
        }
    }

    auto const hash = GenerateHashForKey(key);
    // The lambda may refer to url and hash, since this coroutine waits here and keeps both alive.
    // Download is the fetch that _cache runs when it has to, which lets callers for one hash share
    // it.
    auto const texture = co_await _cache.Get(hash, [&] { return Download(url, hash); }, forceRefresh);
    if (texture.HasError()) {
        Log("ImageStore::Get: Failed to get image: " + url + ", " + texture.Error()->ToString());
        co_return texture.Error();
    }
    if (!TextureUtils::IsValid(texture.Value())) {
        Log("ImageStore::Get: Invalid image: " + url);
        co_return Error::MediaInvalid();
    }
    co_return TextureItem{url, texture.Value()};
}

Task<Result<TexturePtr>> ImageStore::Download(std::string url, std::string hash)
{
    Api::RequestWrapper const request(url, Api::HTTPMethod::GET, _logsEnabled ? APILogging::Error : APILogging::None);
    auto const response = co_await request.Send();
    if (response.HasError())
        co_return response.Error();
    if (!response.Value())
        co_return Error::MediaInvalid();

    // The size limit applies to the decoded texture only. The store below gets the body as it
    // came, so Load has to apply the same limit again when it reads the file.
    auto const texture = co_await MainLoop::RunInBackground(
        [answer = response.Value()] { return TextureExtensions::Decode(answer->Body, LongSide); });
    if (!texture) // Kept by nobody, so that the next one who asks tries again.
        co_return Error::MediaInvalid();
    Count(texture);
    // On a full phone it shows all the same.
    if (co_await _store.SetAsync({{hash, response.Value()->Body}}))
        Log("ImageStore::Get: Failed to store image for key=" + hash);
    co_return Result<TexturePtr>(texture, response.StatusCode());
}

Task<TexturePtr> ImageStore::GetCached(std::string cacheKey, CancellationToken token)
{
    auto const hash = GenerateHashForKey(cacheKey);
    // A blank key has no hash and therefore no entry to look for.
    if (hash.empty())
        co_return nullptr;
    auto const log = [this, keys = cacheKey + ", " + hash](
                         char const* what) { Log("MediaCache::GetCached: " + (what + (": " + keys))); };
    if (auto const texture = _cache.GetNoFetch(hash)) {
        log("Found from cache");
        co_return texture;
    }

    std::string path;
    // Has also fills in path when it finds the file.
    if (!_store.Has(hash, path)) {
        log("No item found for key");
        co_return nullptr;
    }
    // Other code can run during this wait, so what _cache said above may be out of date afterwards
    // and is asked again below.
    auto const texture = co_await Load(path, token);
    if (!TextureUtils::IsValid(texture)) {
        log("Cancelled or not found from store key");
        co_return nullptr;
    }
    log("Found from store");
    // Others may have loaded it meanwhile; then all show the same one.
    if (auto const loaded = _cache.GetNoFetch(hash))
        co_return loaded;
    // Has is also true for an entry that is still loading, which GetNoFetch doesn't hand out. In
    // that case this caller gets its own texture and the entry is left to the download.
    if (!_cache.Has(hash)) // A download that runs knows better.
        _cache.Put(hash, texture);
    co_return texture;
}

Task<TexturePtr> ImageStore::Load(std::string path, CancellationToken token)
{
    auto const texture = co_await TextureExtensions::LoadTextureAsync(path, token, LongSide);
    if (texture)
        Count(texture);
    co_return texture;
}

void ImageStore::Count(TexturePtr const& texture)
{
    // Only a weak reference is added, so counting a texture doesn't keep it alive.
    _loaded.push_back(texture);
    std::size_t pixels = 0;
    // One pass does two things: it drops the entries whose texture is gone and adds up the pixels
    // of the rest. Textures that have left _cache but are still on screen count too.
    std::erase_if(_loaded, [&pixels](auto const& loaded) {
        auto const held = loaded.lock();
        pixels += held ? held->Pixels().size() : 0;
        return !held;
    });
    if (pixels > EnoughPixels)
        FreeMemory(AutoClearFactor);
}

bool ImageStore::IsInMemory(std::string_view key) const
{
    auto const hash = GenerateHashForKey(key);
    // True means that there is nothing to start, which is why a blank key counts as present.
    // PreloadFiles relies on it to skip such images.
    return hash.empty() || _cache.Has(hash);
}

std::string ImageStore::GetPath(MediaFile const* file, std::string_view cacheKey) const
{
    auto const path = file ? GetPathForKey(file->Url) : "";
    // The file's own address comes first; the key is tried only if nothing is stored under that.
    return path.empty() ? GetPathForKey(cacheKey) : path;
}

std::string ImageStore::GetPathForKey(std::string_view cacheKey) const
{
    std::string path;
    auto const hash = GenerateHashForKey(cacheKey);
    return !hash.empty() && _store.Has(hash, path) ? path : "";
}

void ImageStore::FreeMemory(float factor)
{
    Log("ImageStore::FreeMemory: Freeing memory.");
    // Drops entries of _cache only, not files. A texture that somebody still holds lives on, and
    // Count goes on counting it.
    _cache.FreeMemory(factor);
}

void ImageStore::Clear()
{
    Log("ImageStore::Clear: Clearing cache and store.");
    _cache.FullClear();
    _store.Clear();
}

}
