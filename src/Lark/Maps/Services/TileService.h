#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Maps/Model/Mercator.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Maps {

class TileDiskCache;

namespace MapTypes {

inline constexpr std::string_view Satellite = "google.satellite";
inline constexpr std::string_view Terrain = "google.terrain";

}

// The pictures of the map: from memory, else from the disk, else from the address that the settings give for the map
// type. Nothing here waits; reading, writing and decoding happen on workers.
class TileService final : public IAppService, public Trackable {
public:
    TileService(std::string cacheFolder, int64_t maxCacheBytes);

    void SetMapType(std::string_view mapType); // Empties the memory.

    // Loads these, in this order. What was wanted before and hasn't begun to load is dropped. With none, as when the
    // map closes, only the last view's tiles stay in memory.
    void Want(std::vector<TileId> const& tiles);
    bool IsLoading() const; // One of the wanted tiles has neither come nor failed.
    Stage::TexturePtr Find(TileId const& tile) const; // Null unless it is in memory.

    Event<> OnTileChanged; // One has come or failed.

private:
    struct Loaded {
        Stage::TexturePtr Picture; // Null after a failure.
        uint64_t LastWanted = 0;
    };

    void LoadMore();
    Task<> Load(TileId tile);
    Task<Stage::TexturePtr> Fetch(TileId tile);
    Task<> RetryLater();
    void FreeMemory();

    std::shared_ptr<TileDiskCache> _disk; // Shared with the workers.
    std::string _address; // With {z}, {x} and {y}.
    std::string _filePrefix;
    int _source = 0; // Counts the changes of the address.
    std::map<TileId, Loaded> _tiles;
    std::vector<TileId> _wanted;
    std::set<TileId> _loading;
    uint64_t _wishes = 0;
    bool _isRetryDue = false;
};

}
