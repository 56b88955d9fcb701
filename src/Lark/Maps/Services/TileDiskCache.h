#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

namespace Lark::Maps {

// Files of map tiles, up to a limit; those that were used longest ago go first. Every call waits for the disk, and may
// come from any thread.
class TileDiskCache {
public:
    TileDiskCache(std::string folder, int64_t maxBytes) : _folder(std::move(folder)), _maxBytes(maxBytes) {}

    std::optional<std::string> Read(std::string const& name) const;
    void Write(std::string const& name, std::string_view content); // After a failure the tile just isn't cached.

private:
    void Trim();

    std::string const _folder;
    int64_t const _maxBytes;
    std::mutex _writing;
    std::optional<int64_t> _bytes; // Counted at the first write.
};

}
