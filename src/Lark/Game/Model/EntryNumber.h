#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Game {

// Numbers what is entered on this device. With it, the server tells a phone's own entries, whose answers may have got
// lost, from what others have entered since, also on a phone that was set up from a backup of this one.
struct EntryNumber {
    int64_t Start = 0; // Of Lark: random, so that no two have the same.
    int64_t Number = 0; // Counted from 1.

    static MemberTable const& Members();
};

// For each start of Lark in which something was entered, the last entry. The latest start comes last.
using EntryNumbers = std::vector<EntryNumber>;

class EntryCounter {
public:
    EntryCounter();

    void CountNext(EntryNumbers& entries);

private:
    int64_t _start;
    int64_t _last = 0;
};

std::string ToQuery(EntryNumbers const& entries); // "START,NUMBER,START,NUMBER"

}
