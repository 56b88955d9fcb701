#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace Lark {

// Base class of objects that a Handle can point to. For the UI thread only.
class Trackable {
public:
    // The control block: outlives the object while handles to it exist.
    struct Tracker {
        bool IsAlive = true;
        int Watchers = 1; // The object itself counts as one.
    };

    Trackable() = default;
    Trackable(Trackable const&) {} // Handles to the original don't follow a copy.
    Trackable& operator=(Trackable const&) { return *this; }

    Tracker& GetTracker() const
    {
        if (!_tracker)
            _tracker = new Tracker{.IsAlive = !_hasEnded};
        return *_tracker;
    }

protected:
    ~Trackable() { EndTracking(); }

    // Makes all handles null from now on, even if the memory is freed later.
    void EndTracking();

private:
    mutable Tracker* _tracker = nullptr; // Created with the first handle.
    bool _hasEnded = false;
};

// An untyped weak reference: tells whether a Trackable still exists.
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

// A weak pointer. Converts to false if it was never set or the object has been destroyed.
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

    // True if an object was ever assigned, even if it has been destroyed since.
    bool WasSet() const { return _watch.IsSet(); }

    friend bool operator==(Handle const& left, Handle const& right) { return left.Get() == right.Get(); }
    friend bool operator==(Handle const& left, T const* right) { return left.Get() == right; }

private:
    T* _object = nullptr;
    Watch _watch;
};

}
