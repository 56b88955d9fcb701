#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Backend/Api.h"

namespace Lark::Backend {

// What the calling phone has entered itself in a game. Each start of the application counts its entries, and the query
// names the last one of each: "entries=START,NUMBER,START,NUMBER", the latest start at the end. A phone that was set up
// from a backup of another one knows only what that one had entered until then.
class OwnEntries {
public:
    explicit OwnEntries(Request const& request);

    bool AreTold() const { return _areTold; } // An older application doesn't tell: its device stands for all of them.

    // The number of the caller's latest entry, under which results are stored in the columns Start and Entry.
    int64_t Start() const { return _entries.back().first; }
    int64_t Entry() const { return _entries.back().second; }
    bool Have(Row const& result) const; // By these two columns.

    // All of them, to be stored with what was sent then, and compared later.
    std::string ToText() const;
    enum class Other {
        Unrelated,
        Earlier, // The caller has sent it, or the phone whose backup the caller got.
        Later, // The caller goes on from a backup, and has entered nothing since.
        Branched, // The same, but the caller has.
    };
    Other Compare(std::string const& others) const;

private:
    using Entries = std::vector<std::pair<int64_t, int64_t>>; // Start and number, never empty.

    Entries _entries;
    bool _areTold = false;
};

}
