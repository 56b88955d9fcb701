#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace Lark {

// Base of objects that others watch without owning them. For the UI thread only.
class Trackable {
public:
    // Outlives the object as long as somebody watches it.
    struct Tracker {
        bool IsAlive = true;
        int Watchers = 1; // The object itself counts as one.
    };

    Trackable() = default;
    Trackable(Trackable const&) {} // A copy is another object: it is watched on its own.
    Trackable& operator=(Trackable const&) { return *this; }

    Tracker& GetTracker() const
    {
        if (!_tracker)
            _tracker = new Tracker{.IsAlive = !_hasEnded};
        return *_tracker;
    }

protected:
    ~Trackable() { EndTracking(); }

    // From here on every handle tests false, though the memory may live on for a while.
    void EndTracking();

private:
    mutable Tracker* _tracker = nullptr; // Made for the first watcher.
    bool _hasEnded = false;
};

// Tells whether one trackable object is still there.
class Watch {
public:
    Watch() = default;
    explicit Watch(Trackable const& object) : _tracker(&object.GetTracker()) { ++_tracker->Watchers; }
    Watch(Watch const& other) : _tracker(other._tracker)
    {
        if (_tracker)
            ++_tracker->Watchers;
    }
    Watch(Watch&& other) noexcept : _tracker(std::exchange(other._tracker, nullptr)) {}
    Watch& operator=(Watch other) noexcept
    {
        std::swap(_tracker, other._tracker);
        return *this;
    }
    ~Watch() { Release(_tracker); }

    bool IsSet() const { return _tracker != nullptr; }
    bool IsAlive() const { return _tracker && _tracker->IsAlive; }

    static void Release(Trackable::Tracker* tracker)
    {
        if (tracker && --tracker->Watchers == 0)
            delete tracker;
    }

private:
    Trackable::Tracker* _tracker = nullptr;
};

inline void Trackable::EndTracking()
{
    _hasEnded = true;
    if (!_tracker)
        return;
    _tracker->IsAlive = false;
    Watch::Release(std::exchange(_tracker, nullptr));
}

// Points to an object that somebody else owns. Tests false when it was never set and once the object is destroyed.
template<typename T>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* object) : _object(object), _watch(object ? Watch(*object) : Watch()) {}
    Handle(T& object) : Handle(&object) {}
    template<typename U>
        requires std::is_convertible_v<U*, T*>
    Handle(Handle<U> const& other) : Handle(static_cast<T*>(other.Get()))
    {
    }

    T* Get() const { return _watch.IsAlive() ? _object : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return _watch.IsAlive(); }

    // True when an object was set once, whatever has become of it.
    bool WasSet() const { return _watch.IsSet(); }

    friend bool operator==(Handle const& left, Handle const& right) { return left.Get() == right.Get(); }
    friend bool operator==(Handle const& left, T const* right) { return left.Get() == right; }

private:
    T* _object = nullptr;
    Watch _watch;
};

}
