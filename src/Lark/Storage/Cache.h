#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Core/Text.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Lark/Base/Happenings.h"

namespace Lark::Storage {

struct CacheOptions {
    std::optional<TimeSpan> ExpirationTime; // None: entries never expire.
    bool ReturnsExpired = true;             // Get returns an expired value once more, and fetches for later callers.
    int MaxItemCount = -1;                  // Below 1: no limit.
    float AutoClearFactor = -1;             // The share that one eviction removes. Above 0 also when memory runs low.
    int MinItemLimitForClear = 10;          // Evictions leave a cache of this size alone.
    std::vector<Happening> OutdatedBy = {}; // After one of these, all that was fetched before counts as expired.
};

// Caches fetched values by key. It stores the fetch's task, so concurrent callers share one request. Failures are
// returned but never cached.
template<typename T>
class Cache {
public:
    using Fetch = Task<Result<T>>;

    struct Item {
        Fetch Task;
        double LastHit = 0; // Both in device uptime, which nobody sets back.
        double CreatedAt = 0;
        bool IsOutdated = false;

        bool IsResolving() const { return !Task.IsCompleted(); }
        // Running, or done with a value.
        bool IsValid() const
        {
            return IsResolving() || (!Task.IsFaulted() && !Task.IsCancelled() && !Task.Value().HasError());
        }
        bool IsExpired(double now, TimeSpan expirationTime) const
        {
            return now - CreatedAt > expirationTime.TotalSeconds();
        }
    };

    // `dispose` gets the value of each entry that is evicted.
    explicit Cache(CacheOptions options = {}, std::function<void(T const&)> dispose = {})
        : _options(options), _dispose(std::move(dispose))
    {
        if (_options.AutoClearFactor > 0)
            _lowMemory = Device::Lifecycle::Get().OnLowMemory.Add([this] { AutoClear(); });
        if (!_options.OutdatedBy.empty())
            _happenings = Happenings::Listen(_options.OutdatedBy, [this] {
                for (auto& [key, item] : _items)
                    item.IsOutdated = true;
            });
    }
    Cache(Cache const&) = delete;
    Cache& operator=(Cache const&) = delete;

    // The cached value, or else the result of `fetch`.
    template<typename Fn>
    Fetch Get(std::string const& key, Fn const& fetch, bool forceRefresh = false)
    {
        if (Text::IsBlank(key) || !IsCallable(fetch))
            return Fetch::FromValue(Error::CacheError());
        forceRefresh |= !_options.ReturnsExpired && IsExpired(key);
        std::optional<Fetch> task;
        try {
            auto const found = _items.find(key);
            if (forceRefresh || found == _items.end() || !found->second.IsValid() || found->second.IsOutdated)
                task = Renew(key, fetch);
            else
                task = found->second.Task;
            if (auto const item = _items.find(key); item != _items.end())
                item->second.LastHit = Now();
            if (!forceRefresh && IsExpired(key))
                Renew(key, fetch);
        } catch (...) {
            // A fetch that throws counts as failed.
        }
        return task ? *task : Fetch::FromValue(Error::CacheError());
    }

    // The cached value, or the default of T. Never fetches.
    T GetNoFetch(std::string const& key, bool failIfExpired = false)
    {
        auto const found = _items.find(key);
        if (found == _items.end() || !found->second.IsValid())
            return {};
        found->second.LastHit = Now();
        if (found->second.IsResolving() || (failIfExpired && IsExpired(key)))
            return {};
        return found->second.Task.Value().Value();
    }

    bool Put(std::string const& key, T value)
    {
        if (Text::IsBlank(key))
            return false;
        AddOrUpdate(key, {Fetch::FromValue(Result<T>(std::move(value))), Now(), Now()});
        return true;
    }

    void AddOrUpdate(std::string const& key, Item item)
    {
        _items.insert_or_assign(key, std::move(item));
        if (_options.MaxItemCount >= 1 && int(_items.size()) > _options.MaxItemCount)
            FreeMemory(_options.AutoClearFactor);
    }

    bool Has(std::string const& key) const { return _items.contains(key); }

    // Nothing grows too old in a cache without an expiration time; elsewhere a missing key counts as expired.
    bool IsExpired(std::string const& key) const
    {
        auto const found = _items.find(key);
        if (found != _items.end() && found->second.IsOutdated)
            return true;
        if (!_options.ExpirationTime)
            return false;
        return found == _items.end() || !found->second.IsValid()
            || found->second.IsExpired(Now(), *_options.ExpirationTime);
    }

    // Without an exact match every key that contains this one goes.
    bool Remove(std::string const& key, bool exactMatch = true)
    {
        if (Text::IsBlank(key))
            return true;
        if (exactMatch)
            _items.erase(key);
        else
            std::erase_if(_items, [&key](auto const& entry) { return entry.first.find(key) != std::string::npos; });
        return true;
    }

    // Evicts that fraction of the entries, least recently read first. Running fetches are kept.
    void FreeMemory(float factor)
    {
        auto const count = int(_items.size());
        if (count <= std::max(_options.MinItemLimitForClear, 0) || factor <= 0)
            return;
        std::vector<std::pair<double, std::string>> oldest;
        for (auto const& [key, item] : _items)
            oldest.emplace_back(item.LastHit, key);
        std::sort(oldest.begin(), oldest.end());

        float removedShare = 0;
        for (auto const& [lastHit, key] : oldest) {
            if (removedShare >= factor)
                break;
            auto const found = _items.find(key);
            if (found == _items.end() || found->second.IsResolving())
                continue;
            auto const item = std::move(found->second);
            _items.erase(found);
            removedShare += 1 / float(count);
            if (_dispose && item.IsValid())
                _dispose(item.Task.Value().Value());
        }
    }
    void AutoClear() { FreeMemory(_options.AutoClearFactor); }
    void FullClear() { _items.clear(); }

private:
    static double Now() { return Device::Clock::Get().Uptime(); }

    template<typename Fn>
    static bool IsCallable(Fn const& fetch)
    {
        if constexpr (std::is_constructible_v<bool, Fn const&>)
            return bool(fetch);
        else
            return true;
    }

    template<typename Fn>
    Fetch Renew(std::string const& key, Fn const& fetch)
    {
        Fetch task = fetch();
        AddOrUpdate(key, {task, Now(), Now()});
        return task;
    }

    CacheOptions _options;
    std::function<void(T const&)> _dispose;
    std::map<std::string, Item> _items;
    Subscription _lowMemory;
    Subscription _happenings;
};

}
