/*
 * Finds positions by id with a binary search, which needs the pairs sorted by Prepare beforehand.
 */
#include "Scoring/Game.h"

#include <algorithm>

namespace Lark::Scoring {

void Ids::Prepare() { std::ranges::stable_sort(_positions, {}, &std::pair<int, int>::first); }

int Ids::Find(int id) const
{
    auto const found = std::ranges::lower_bound(_positions, id, {}, &std::pair<int, int>::first);
    return found != _positions.end() && found->first == id ? found->second : -1;
}

}
