#include "Lark/Base/PerUser.h"

#include <vector>

#include "Core/UnhandledExceptions.h"

namespace Lark {

namespace {

using Discarded = std::vector<std::shared_ptr<void>>;

Event<Discarded&>& OnDiscard()
{
    static Event<Discarded&> event;
    return event;
}

Event<>& OnReplaced()
{
    static Event<> event;
    return event;
}

}

PerUserBase::PerUserBase(std::function<void()> onReplaced)
{
    _subscriptions += OnDiscard().Add([this](Discarded& discarded) { discarded.push_back(Discard()); });
    if (!onReplaced)
        return;
    _subscriptions += OnReplaced().Add([callback = std::move(onReplaced)] {
        try {
            callback();
        } catch (...) {
            ReportUnhandled("Forgetting the user"); // The others still forget.
        }
    });
}

std::shared_ptr<PerUserBase::Slot> PerUserBase::Discard()
{
    if (_slot)
        _slot->IsCurrent = false;
    return std::exchange(_slot, nullptr);
}

void PerUserBase::ResetAll()
{
    Discarded discarded; // Destroyed last, so that no destructor finds a state of the former user in use.
    OnDiscard()(discarded);
}

void PerUserBase::ReplaceAll()
{
    ResetAll();
    OnReplaced()();
}

}
