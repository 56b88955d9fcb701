#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Lark {

// The part of an event that a Subscription needs in order to unsubscribe.
class ListenerList {
public:
    virtual ~ListenerList() = default;
    virtual void Remove(uint64_t id) = 0;
};

// Removes its listener from the event when it is destroyed.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<ListenerList> list, uint64_t id) : _list(std::move(list)), _id(id) {}
    Subscription(Subscription&& other) noexcept
        : _list(std::exchange(other._list, {})), _id(std::exchange(other._id, 0))
    {
    }
    Subscription& operator=(Subscription&& other) noexcept
    {
        if (this != &other) {
            End();
            _list = std::exchange(other._list, {});
            _id = std::exchange(other._id, 0);
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End()
    {
        if (auto const list = std::exchange(_list, {}).lock())
            list->Remove(_id);
    }
    bool IsActive() const { return !_list.expired(); }

private:
    std::weak_ptr<ListenerList> _list;
    uint64_t _id = 0;
};

// Several subscriptions with the same lifetime.
class Subscriptions {
public:
    void operator+=(Subscription subscription) { _subscriptions.push_back(std::move(subscription)); }
    void Clear() { _subscriptions.clear(); }

private:
    std::vector<Subscription> _subscriptions;
};

// A list of listeners, called in the order in which they were added. A listener added while the event is being raised
// isn't called that time, nor is one that is removed meanwhile. If a listener throws, the rest are skipped and the
// exception reaches the caller.
template<typename... Args>
class Event {
public:
    using Callback = std::function<void(Args...)>;

    Event() = default;
    Event(Event const&) {} // Copying an event doesn't copy its listeners.
    Event& operator=(Event const&) { return *this; }
    Event(Event&&) noexcept = default;
    Event& operator=(Event&&) noexcept = default;

    Subscription Add(Callback callback)
    {
        if (!_list)
            _list = std::make_shared<List>();
        auto const id = ++_list->LastId;
        _list->Listeners.push_back({id, std::make_shared<Callback>(std::move(callback))});
        return Subscription(_list, id);
    }

    bool HasListeners() const { return _list && _list->Count() > 0; }

    void operator()(Args... args) const
    {
        if (!_list)
            return;
        // A listener may destroy the event, itself or others.
        auto const list = _list;
        typename List::Call const call(*list);
        for (std::size_t i = 0, count = list->Listeners.size(); i < count; ++i) {
            if (auto const callback = list->Listeners[i].Function)
                (*callback)(args...);
        }
    }

private:
    struct Listener {
        uint64_t Id;
        std::shared_ptr<Callback> Function; // Null once removed during a call.
    };

    struct List final : ListenerList {
        std::vector<Listener> Listeners;
        uint64_t LastId = 0;
        int Calls = 0; // While this is above 0, entries keep their indices.

        struct Call {
            explicit Call(List& list) : _list(list) { ++_list.Calls; }
            ~Call()
            {
                if (--_list.Calls == 0)
                    std::erase_if(_list.Listeners, [](Listener const& listener) { return !listener.Function; });
            }

        private:
            List& _list;
        };

        void Remove(uint64_t id) override
        {
            auto const found = std::find_if(
                Listeners.begin(), Listeners.end(), [id](Listener const& listener) { return listener.Id == id; });
            if (found == Listeners.end())
                return;
            auto const removed =
                std::move(found->Function); // Its captures may end other subscriptions: destroyed last.
            if (Calls == 0)
                Listeners.erase(found);
        }

        std::size_t Count() const
        {
            return std::size_t(std::count_if(
                Listeners.begin(), Listeners.end(), [](Listener const& listener) { return bool(listener.Function); }));
        }
    };

    std::shared_ptr<List> _list; // Null until somebody listens.
};

}
