/*
 * Brings the map tiles that a view wants into memory, a few at a time. Want records the list and
 * LoadMore starts what is missing; a Load that ends stores its result, even a null one, and calls
 * LoadMore again, so the queue drains by itself. The containers and counters have no lock, so the
 * lambdas that run in the background get copies and the shared disk cache instead of the service.
 * SetMapType has to come before the first Want, since the address is empty until then.
 */
#include "Lark/Maps/Services/TileService.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Maps/Services/TileDiskCache.h"
#include "Lark/Media/Services/ImageStore.h"
#include "Lark/Settings/AppSettingsService.h"

namespace Lark::Maps {

using Stage::Texture;
using Stage::TexturePtr;

namespace {

constexpr std::size_t MaxParallelLoads = 4; // Leaves connections and workers for the rest of the application.
constexpr std::size_t MaxTilesInMemory = 256; // A quarter of a megabyte each.
constexpr int RetryMilliseconds = 5000;

std::string AddressOf(std::string_view mapType)
{
    auto const& settings = Services::Need<Settings::AppSettingsService>();
    return mapType == MapTypes::Satellite ? settings.GetString("Map_SatelliteTiles", "tiles/aerial/{z}/{x}/{y}")
                                          : settings.GetString("Map_TerrainTiles", "tiles/terrain/{z}/{x}/{y}");
}

// An address without a host lies on the server for static files.
std::string UrlOf(std::string address, TileId const& tile)
{
    // With zoom 3, x 4 and y 2, "tiles/terrain/{z}/{x}/{y}" becomes "tiles/terrain/3/4/2". Only
    // the first place of each name is filled, and a name that is absent is passed over.
    for (auto const& [name, value] : {std::pair{"{z}", tile.Zoom}, {"{x}", tile.X}, {"{y}", tile.Y}}) {
        if (auto const at = address.find(name); at != std::string::npos)
            address.replace(at, std::string_view(name).size(), std::to_string(value));
    }
    if (address.find("://") != std::string::npos)
        return address;
    return ServerTypeExtensions::ToStaticServer(Api::APIRequest::GetServer()) + address;
}

}

TileService::TileService(std::string cacheFolder, int64_t maxCacheBytes)
    : _disk(std::make_shared<TileDiskCache>(std::move(cacheFolder), maxCacheBytes))
{
}

void TileService::SetMapType(std::string_view mapType)
{
    _address = AddressOf(mapType);
    // Server and address go into the file names, so that tiles of another source on the disk
    // aren't taken for these.
    _filePrefix = Media::MediaStoreUtils::GenerateHash(std::to_string(int(Api::APIRequest::GetServer())) + _address);
    // Loads under way run on, beside up to four new ones, but drop their result when they see that
    // the number has changed.
    ++_source;
    _tiles.clear();
    _wanted.clear();
    _loading.clear();
}

void TileService::Want(std::vector<TileId> const& tiles)
{
    // LastWanted still equals _wishes here for the last view's tiles. A second empty call must not
    // get this far: _wishes has grown by then without them, and they would all go.
    if (tiles.empty() && !_wanted.empty())
        std::erase_if(_tiles, [this](auto const& tile) { return tile.second.LastWanted != _wishes; });
    _wanted = tiles;
    ++_wishes;
    for (auto const& tile : tiles) {
        if (auto const found = _tiles.find(tile); found != _tiles.end())
            found->second.LastWanted = _wishes;
    }
    LoadMore();
}

bool TileService::IsLoading() const
{
    // A failed tile is in the map with a null picture, so it counts as finished until RetryLater
    // erases it.
    return std::ranges::any_of(_wanted, [this](TileId const& tile) { return !_tiles.contains(tile); });
}

TexturePtr TileService::Find(TileId const& tile) const
{
    auto const found = _tiles.find(tile);
    return found == _tiles.end() ? nullptr : found->second.Picture;
}

void TileService::LoadMore()
{
    for (auto const& tile : _wanted) {
        if (_loading.size() >= MaxParallelLoads)
            return;
        // The insertion fails for a tile that is already loading, so neither a repeated wish nor a
        // duplicate in the list loads it twice.
        if (!_tiles.contains(tile) && _loading.insert(tile).second)
            TaskUtils::Forget(Load(tile));
    }
}

Task<> TileService::Load(TileId tile)
{
    auto const source = _source;
    auto const picture = co_await Fetch(tile);
    // The same tile may be loading again from the new source, so an outdated load must leave
    // _loading alone.
    if (source != _source)
        co_return;
    _loading.erase(tile);
    _tiles[tile] = {picture, _wishes};
    if (!picture && !_isRetryDue)
        TaskUtils::Forget(RetryLater());
    FreeMemory();
    LoadMore();
    OnTileChanged();
}

Task<TexturePtr> TileService::Fetch(TileId tile)
{
    // Address and name are taken before the first wait, because SetMapType may change both members
    // during it.
    auto const url = UrlOf(_address, tile);
    auto const name = fmt::format("{}-{}-{}-{}", _filePrefix, tile.Zoom, tile.X, tile.Y);
    auto const read = [disk = _disk, name] {
        auto const file = disk->Read(name);
        return file ? Texture::Decode(*file) : nullptr;
    };
    auto const cached = co_await MainLoop::RunInBackground(read);
    if (cached)
        co_return cached;

    Api::RequestWrapper const request(url, Api::HTTPMethod::GET, APILogging::None);
    auto const response = co_await request.Send();
    if (response.HasError() || !response.Value())
        co_return nullptr;
    // Only what can be decoded is written, so a broken answer isn't found on the disk next time.
    auto const store = [disk = _disk, name, file = response.Value()] {
        auto picture = Texture::Decode(file->Body);
        if (picture)
            disk->Write(name, file->Body);
        return picture;
    };
    co_return co_await MainLoop::RunInBackground(store);
}

// The null entries keep LoadMore from asking for failed tiles again at once. One wait serves all
// failures: a tile that fails 4 seconds into it is tried again after 1.
Task<> TileService::RetryLater()
{
    _isRetryDue = true;
    co_await MainLoop::Delay(RetryMilliseconds);
    _isRetryDue = false;
    std::erase_if(_tiles, [](auto const& tile) { return !tile.second.Picture; });
    LoadMore();
}

void TileService::FreeMemory()
{
    while (_tiles.size() > MaxTilesInMemory) {
        auto const oldest =
            std::ranges::min_element(_tiles, {}, [](auto const& tile) { return tile.second.LastWanted; });
        // Nothing older is left, so the present view stays whole even when it has more tiles than
        // the limit, say 300.
        if (oldest->second.LastWanted == _wishes)
            return;
        _tiles.erase(oldest);
    }
}

}
