#pragma once

#include <functional>
#include <map>

#include "Backend/Api.h"

namespace Lark::Backend {

// The real ids of what the calling device has made under negative ones. An answer may get lost, so the same record can
// come again at any time.
class LocalIds {
public:
    explicit LocalIds(Request const& request);

    std::string const& Device() const { return _device; } // One golfer on one phone.

    // The real id of a negative one that the device has sent before. Any other id stays, and so does one that has come by
    // chance again, for another game.
    int64_t ToReal(int64_t id) const;
    // The same, but a negative id that is new gets a real one from `make`.
    int64_t Add(int64_t id, std::function<int64_t()> const& make);
    // Puts the real ids wherever the record mentions one that was added.
    void Replace(Json& record) const;

private:
    Database& _db;
    std::string _device;
    int64_t _start = 0; // 0 if the caller doesn't tell.
    std::map<int64_t, int64_t> _added;
};

}
