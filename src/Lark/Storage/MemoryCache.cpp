#include "Lark/Storage/MemoryCache.h"

#include <map>

#include "Core/Log.h"

namespace Lark::Storage::MemoryCache {

namespace {

std::map<std::string, Detail::Entry, std::less<>>& CachedData()
{
    static std::map<std::string, Detail::Entry, std::less<>> data;
    return data;
}

}

namespace Detail {

void Set(std::string_view key, Entry entry)
{
    if (key.find_first_not_of(" \t\r\n") != std::string_view::npos)
        CachedData().insert_or_assign(std::string(key), std::move(entry));
}

Entry const* Find(std::string_view key)
{
    auto const found = CachedData().find(key);
    return found == CachedData().end() ? nullptr : &found->second;
}

void Remove(std::string_view key)
{
    if (auto const found = CachedData().find(key); found != CachedData().end())
        CachedData().erase(found);
}

bool Convert(Entry const& entry, ValueType const& type, void* value)
{
    if (!entry.Type)
        return false;
    std::string buffer;
    return StoreScalar(type, value, LoadScalar(*entry.Type, entry.Address(entry.Value), buffer));
}

}

bool Has(std::string_view key) { return Detail::Find(key) != nullptr; }

void Clear() { CachedData().clear(); }

void ResetAll()
{
    Log::Info("MemoryCache::ResetAll");
    Clear();
}

}
