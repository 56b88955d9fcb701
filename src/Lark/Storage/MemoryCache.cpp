/*
 * Holds the map behind the header's templates, which wrap values into entries and unwrap them
 * again.
 */
#include "Lark/Storage/MemoryCache.h"

#include <map>

#include "Core/Log.h"
#include "Lark/Base/PerUser.h"

namespace Lark::Storage::MemoryCache {

namespace {

// The transparent comparison lets a string_view be looked up without making a string.
PerUser<std::map<std::string, Detail::Entry, std::less<>>> s_cachedData;

}

namespace Detail {

void Set(std::string_view key, Entry entry)
{
    if (key.find_first_not_of(" \t\r\n") != std::string_view::npos)
        s_cachedData->insert_or_assign(std::string(key), std::move(entry));
}

Entry const* Find(std::string_view key)
{
    auto const found = s_cachedData->find(key);
    return found == s_cachedData->end() ? nullptr : &found->second;
}

void Remove(std::string_view key)
{
    if (auto const found = s_cachedData->find(key); found != s_cachedData->end())
        s_cachedData->erase(found);
}

bool Convert(Entry const& entry, ValueType const& type, void* value)
{
    // Set gives a type only to plain values, so other objects are never converted.
    if (!entry.Type)
        return false;
    // Declared here so that it lives until StoreScalar has finished with what LoadScalar returned.
    std::string buffer;
    return StoreScalar(type, value, LoadScalar(*entry.Type, entry.Address(entry.Value), buffer));
}

}

bool Has(std::string_view key) { return Detail::Find(key) != nullptr; }

void Clear() { s_cachedData.Reset(); }

void ResetAll()
{
    Log::Info("MemoryCache::ResetAll");
    Clear();
}

}
