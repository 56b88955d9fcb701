#include "Backend/Games/OwnEntries.h"

#include <algorithm>
#include <functional>
#include <sstream>

#include <fmt/format.h>

#include "Backend/Games/LocalIds.h"

namespace Lark::Backend {

namespace {

bool Includes(auto const& entries, int64_t start, int64_t number)
{
    return std::ranges::any_of(entries, [&](auto const& last) { return last.first == start && last.second >= number; });
}

bool IncludesAll(auto const& entries, auto const& others)
{
    return std::ranges::all_of(others, [&](auto const& last) { return Includes(entries, last.first, last.second); });
}

}

OwnEntries::OwnEntries(Request const& request)
{
    auto const numbers = request.QueryNumbers("entries");
    for (size_t i = 1; i < numbers.size(); i += 2)
        _entries.emplace_back(numbers[i - 1], numbers[i]);
    _areTold = !_entries.empty();
    if (!_areTold)
        _entries.emplace_back(int64_t(std::hash<std::string>()(LocalIds(request).Device())), 0);
}

bool OwnEntries::Have(Row const& result) const { return Includes(_entries, result.Int("Start"), result.Int("Entry")); }

std::string OwnEntries::ToText() const
{
    std::string text;
    for (auto const& [start, number] : _entries)
        text += fmt::format("{} {} ", start, number);
    return text;
}

OwnEntries::Other OwnEntries::Compare(std::string const& others) const
{
    Entries theirs;
    std::istringstream text(others);
    for (int64_t start = 0, number = 0; text >> start >> number;)
        theirs.emplace_back(start, number);
    if (IncludesAll(_entries, theirs))
        return Other::Earlier;
    if (IncludesAll(theirs, _entries))
        return Other::Later;
    bool const isRelated =
        std::ranges::any_of(theirs, [&](auto const& last) { return Includes(_entries, last.first, 0); });
    return isRelated ? Other::Branched : Other::Unrelated;
}

}
