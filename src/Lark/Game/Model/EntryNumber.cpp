/*
 * Counts entries under a random start value and writes the resulting list as query text.
 */
#include "Lark/Game/Model/EntryNumber.h"

#include <random>

#include <fmt/format.h>

#include "Core/MemberTable.h"

namespace Lark::Game {

MemberTable const& EntryNumber::Members()
{
    static auto const table = MemberTable::Of<EntryNumber>({
        Field<&EntryNumber::Start>(),
        Field<&EntryNumber::Number>(),
    });
    return table;
}

EntryCounter::EntryCounter()
{
    std::random_device random;
    _start = int64_t((uint64_t(random()) << 31) + random());
}

// The count runs on across all lists: if two lists take turns, one gets 1 and the other 2. A list
// that ends with another start gets a new record; otherwise its last record is overwritten.
void EntryCounter::CountNext(EntryNumbers& entries)
{
    if (entries.empty() || entries.back().Start != _start)
        entries.push_back({.Start = _start});
    entries.back().Number = ++_last;
}

std::string ToQuery(EntryNumbers const& entries)
{
    std::string query;
    for (auto const& entry : entries)
        query += fmt::format("{}{},{}", query.empty() ? "" : ",", entry.Start, entry.Number);
    return query;
}

}
