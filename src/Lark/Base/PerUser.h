#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <variant>

#include "Core/Event.h"

namespace Lark {

// What every PerUser has in common. For the UI thread only.
class PerUserBase {
public:
    // Replaces every state, and only then calls the callbacks, in the order in which their owners were made. The session
    // does this when the user goes.
    static void ReplaceAll();
    // Replaces every state without the callbacks: at the start of the application, and of a test.
    static void ResetAll();

    // Replaces this state alone, without the callback.
    void Reset() { Discard(); }

    PerUserBase(PerUserBase const&) = delete;
    PerUserBase& operator=(PerUserBase const&) = delete;

protected:
    struct Slot {
        bool IsCurrent = true;
    };

    explicit PerUserBase(std::function<void()> onReplaced);
    ~PerUserBase() { Discard(); }

    mutable std::shared_ptr<Slot> _slot; // Made at the first use.

private:
    std::shared_ptr<Slot> Discard();

    Subscriptions _subscriptions;
};

// Owns what belongs to the signed-in user. At sign-out, and at a change of user or server, a new State takes the place
// of the old one. A member of a service, or a variable in the source file of a static one.
//
//     auto const state = _state.Hold();        // Before the wait.
//     auto const answer = co_await Fetch();
//     state->Rounds = answer.Value();          // A late answer lands in the discarded state.
//     if (state.IsCurrent())
//         OnRoundsChanged();
//
// PerUser<> has no state: it is for the callback and for IsCurrent.
template<typename State = std::monostate>
class PerUser : public PerUserBase {
    struct StateSlot : Slot {
        State Value{};
    };

public:
    // One user's state, alive as long as it is held. So are the subscriptions and timers in it.
    class Held {
    public:
        State* operator->() const { return &_slot->Value; }
        State& operator*() const { return _slot->Value; }
        // False for good once the state was replaced, also when the same user signs in again.
        bool IsCurrent() const { return _slot->IsCurrent; }

    private:
        friend PerUser;
        explicit Held(std::shared_ptr<StateSlot> slot) : _slot(std::move(slot)) {}

        std::shared_ptr<StateSlot> _slot;
    };

    PerUser() : PerUserBase(nullptr) {}
    // The callback is for what lies outside the state: a store on disk, listeners that show the former user's data.
    explicit PerUser(std::function<void()> onReplaced) : PerUserBase(std::move(onReplaced)) {}

    Held Hold() const
    {
        if (!_slot)
            _slot = std::make_shared<StateSlot>();
        return Held(std::static_pointer_cast<StateSlot>(_slot));
    }

    // The state of whoever is signed in now. After a wait that may be somebody else.
    Held operator->() const { return Hold(); }
    State& operator*() const { return *Hold(); }
};

}
