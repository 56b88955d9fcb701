#pragma once

#include <cstddef>
#include <optional>
#include <typeinfo>
#include <unordered_map>

namespace Lark {

// A dynamic_cast that remembers its answer for each class, for loops over many objects: one that fails takes some 400
// instructions, this a tenth of that. For the UI thread only, and for objects that are a From only once.
template<typename To, typename From>
To* CachedCast(From& object)
{
    static std::unordered_map<std::type_info const*, std::optional<std::ptrdiff_t>> offsets;
    auto const address = reinterpret_cast<char*>(&object);
    auto const [place, isNew] = offsets.try_emplace(&typeid(object));
    auto& offset = place->second;
    if (auto const found = isNew ? dynamic_cast<To*>(&object) : nullptr)
        offset = reinterpret_cast<char*>(found) - address;
    return offset ? reinterpret_cast<To*>(address + *offset) : nullptr;
}

}
