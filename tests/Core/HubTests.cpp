/*
 * Has callbacks record their calls in one string, so that a single comparison shows who was called
 * and in which order. Messages are told apart by type: a derived struct with its base, and plain
 * int and bool. Hub is used through static calls alone, so its subscriptions outlive a test case
 * unless the fixture resets them before and after each one.
 */
#include <doctest/doctest.h>

#include <memory>
#include <stdexcept>
#include <string>

#include "Core/Hub.h"

using namespace Lark;

namespace {

struct OverlayMessage {
    std::string Name;
};
struct PopupMessage : OverlayMessage {
    using BaseMessage = OverlayMessage;
};
struct Screen : Trackable {};

// The destructor's body runs before the members go, so the callbacks, which refer to Calls, are
// dropped while Calls still exists.
struct HubFixture {
    HubFixture() { Hub::Reset(); }
    ~HubFixture() { Hub::Reset(); }

    Screen First;
    Screen Second;
    std::string Calls;
};

}

TEST_CASE_FIXTURE(HubFixture, "A message reaches the subscribers of its type and of its base, in order")
{
    Hub::Subscribe<OverlayMessage>(First, [&](auto const& message) { Calls += "base " + message.Name + ";"; });
    Hub::Subscribe<PopupMessage>(Second, [&](auto const& message) { Calls += "popup " + message.Name + ";"; });
    Hub::Subscribe<bool>(Second, [&](bool) { Calls += "bool;"; });

    Hub::Publish(PopupMessage{{"ok"}});
    CHECK(Calls == "base ok;popup ok;");

    Calls.clear();
    // The type named in the call counts, not that of the object: published as an OverlayMessage,
    // the popup no longer reaches Second.
    Hub::Publish<OverlayMessage>(PopupMessage{{"ok"}});
    Hub::Publish(true);
    CHECK(Calls == "base ok;bool;");
}

TEST_CASE_FIXTURE(HubFixture, "Unsubscribing ends all subscriptions of the source to that type")
{
    for (int i = 0; i < 2; ++i)
        Hub::Subscribe<int>(First, [&](int) { Calls += "a"; });
    Hub::Subscribe<bool>(First, [&](bool) { Calls += "b"; });
    Hub::Subscribe<int>(Second, [&](int) { Calls += "c"; });

    // The first publish adds "aac", the second only "c", and the bool that First still listens to
    // adds "b".
    Hub::Publish(1);
    Hub::Unsubscribe<int>(First);
    Hub::Publish(1);
    Hub::Publish(true);

    CHECK(Calls == "aaccb");
}

TEST_CASE_FIXTURE(HubFixture, "A publish calls whoever was subscribed when it began")
{
    Hub::Subscribe<int>(First, [&](int) {
        Calls += "a";
        Hub::Unsubscribe<int>(First);
        Hub::Unsubscribe<int>(Second);
        Hub::Subscribe<int>(First, [&](int) { Calls += "c"; });
    });
    Hub::Subscribe<int>(Second, [&](int) { Calls += "b"; });

    Hub::Publish(1);
    CHECK(Calls == "ab");
    Hub::Publish(1);
    CHECK(Calls == "abc");
}

TEST_CASE_FIXTURE(HubFixture, "A destroyed source gets no more messages, not even in the same publish")
{
    auto screen = std::make_unique<Screen>();
    // First subscribed earlier and is called earlier, so the screen is gone when its own turn
    // comes.
    Hub::Subscribe<int>(First, [&](int) { screen.reset(); });
    Hub::Subscribe<int>(*screen, [&](int) { Calls += "destroyed"; });

    Hub::Publish(1);
    CHECK(Calls == "");
}

TEST_CASE_FIXTURE(HubFixture, "A callback that throws stops the publish, and the publisher learns of it")
{
    Hub::Subscribe<int>(First, [&](int) { Calls += "a"; });
    Hub::Subscribe<int>(First, [](int) { throw std::runtime_error("no"); });
    Hub::Subscribe<int>(First, [&](int) { Calls += "c"; });

    CHECK_THROWS_AS(Hub::Publish(1), std::runtime_error);
    CHECK(Calls == "a");
}
