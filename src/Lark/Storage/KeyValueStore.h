#pragma once

#include <any>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Result.h"
#include "Core/ValueType.h"
#include "Lark/Storage/IBLOBStore.h"

namespace Lark::Storage {

namespace Detail {

// Type-erased operations on values of one type.
struct StoredKind {
    std::type_info const& Type;
    ValueType const& Json;
    std::any (*Make)();
    void* (*Address)(std::any& value);

    template<typename T>
    static StoredKind const& Of()
    {
        static StoredKind const kind{typeid(T), *TypeOf<T>, [] { return std::any(T()); },
            [](std::any& value) -> void* { return std::any_cast<T>(&value); }};
        return kind;
    }
};

}

// Stores values as JSON in a blob store, and caches those used in this run in memory. Expired values are only returned
// by GetEvenIfExpired. Reading back a shared object in the same run returns the same instance.
class KeyValueStore {
public:
    template<typename T>
    struct Item {
        DateTime ModTime;
        T Data{};
        bool HasData = false; // False for a key without a value of this type; Data is the default then.
    };

    // A key with a value of any type that JSON knows.
    class Pair {
    public:
        template<typename T>
        Pair(std::string key, T value)
            : _key(std::move(key)), _value(std::move(value)), _kind(&Detail::StoredKind::Of<T>())
        {
        }
        Pair(std::string key, char const* text) : Pair(std::move(key), std::string(text)) {}

    private:
        friend class KeyValueStore;

        std::string _key;
        std::any _value;
        Detail::StoredKind const* _kind;
    };

    // Without an expiry values last for ever.
    explicit KeyValueStore(std::unique_ptr<IBLOBStore> store, std::optional<TimeSpan> expireDuration = {});

    // A value that is too old, and a missing one in a store with expiry, is Error::IOErrorDataExpired().
    template<typename T>
    Result<Item<T>> Get(std::string const& key)
    {
        auto const& entry = Load(key, Detail::StoredKind::Of<T>());
        if (!IsFresh(entry))
            return Error::IOErrorDataExpired();
        return MakeItem<T>(entry);
    }
    template<typename T>
    Result<Item<T>> GetEvenIfExpired(std::string const& key)
    {
        return MakeItem<T>(Load(key, Detail::StoredKind::Of<T>()));
    }

    // The fresh values of type T among those used in this run; the whole store only when none has been used yet.
    template<typename T>
    std::map<std::string, Item<T>> GetAll()
    {
        LoadAll(Detail::StoredKind::Of<T>());
        std::map<std::string, Item<T>> items;
        for (auto const& [key, entry] : _internalCache) {
            if (std::any_cast<T>(&entry.Value) && IsFresh(entry))
                items.emplace(key, MakeItem<T>(entry));
        }
        return items;
    }

    // A value that can't be written as JSON stops before anything is stored.
    ErrorPtr Set(std::vector<Pair> pairs);
    template<typename T>
    ErrorPtr Set(std::string key, T value)
    {
        return Set({Pair(std::move(key), std::move(value))});
    }
    ErrorPtr Remove(std::vector<std::string> const& keys);
    ErrorPtr Clear();
    ErrorPtr RemoveByTimestamp(DateTime timestamp); // What was last written before.
    ErrorPtr RemoveByModTime(TimeSpan expireTime);  // What is older than that.

    std::vector<std::string> GetKeys(std::string const& prefix = {});
    static bool IsSetAside(std::string const& key); // A value that couldn't be read is kept under such a key.

private:
    struct Entry {
        DateTime ModTime;
        std::any Value; // Empty when there is no value, or none that could be read as the type asked for.
        bool IsMissing = false;
    };

    template<typename T>
    static Item<T> MakeItem(Entry const& entry)
    {
        auto const value = std::any_cast<T>(&entry.Value);
        return value ? Item<T>{entry.ModTime, *value, true} : Item<T>{.ModTime = entry.ModTime};
    }

    Entry const& Load(std::string const& key, Detail::StoredKind const& kind);
    void SetAside(std::string const& key, std::string const& text);
    void LoadAll(Detail::StoredKind const& kind);
    bool IsFresh(Entry const& entry) const;

    std::unique_ptr<IBLOBStore> _store;
    std::optional<TimeSpan> _expireDuration;
    std::map<std::string, Entry> _internalCache;
};

}
