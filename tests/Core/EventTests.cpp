/*
 * Checks how events and handles behave when something ends while it is in use. Listeners append to
 * a log, so one string shows who was called and in which order. Adding a listener gives a
 * subscription that must be kept for as long as calls are wanted.
 */
#include "Core/Event.h"
#include "Core/Handle.h"

#include <doctest/doctest.h>

#include <string>

using namespace Lark;

TEST_CASE("Listeners are called in the order in which they came, until their subscription ends")
{
    Event<int> event;
    std::string log;
    auto first = event.Add([&log](int value) { log += "first " + std::to_string(value) + " "; });
    auto const second = event.Add([&log](int value) { log += "second " + std::to_string(value) + " "; });

    event(1);
    first.End();
    event(2);

    CHECK(log == "first 1 second 1 second 2 ");
}

TEST_CASE("Listeners may come and go during a call, the event itself too")
{
    auto event = std::make_unique<Event<>>();
    std::string log;
    Subscription own;
    Subscription removed;
    Subscription added;
    // In a single call this listener ends itself, ends one whose turn is still to come and adds
    // another.
    own = event->Add([&] {
        log += "own ";
        own.End();
        removed.End();
        added = event->Add([&log] { log += "added "; });
    });
    removed = event->Add([&log] { log += "removed "; });

    (*event)();
    // The removed listener is skipped at once, while the added one has to wait for the next call.
    CHECK(log == "own ");
    (*event)();
    CHECK(log == "own added ");

    // The event is destroyed in the middle of its own call, and the subscriptions outlive it.
    auto const destroying = event->Add([&event] { event.reset(); });
    (*event)();
    CHECK_FALSE(event);
}

TEST_CASE("A handle tests false once its object is destroyed, and copies of the object are watched on their own")
{
    struct Node : Trackable {
        int Value = 1;
    };
    auto node = std::make_unique<Node>();
    Handle<Node> const handle = node.get();
    // The copy isn't tied to the handles of the original, so the reset below leaves its own handle
    // valid.
    Node const copy = *node;
    Handle<Node const> const ofCopy = copy;
    CHECK(handle->Value == 1);

    node.reset();

    CHECK_FALSE(handle);
    CHECK(handle.Get() == nullptr);
    // Tells a handle whose object is gone from one that was never set.
    CHECK(handle.WasSet());
    CHECK(ofCopy);
}
