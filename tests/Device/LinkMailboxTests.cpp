/*
 * Sends links to a mailbox at a path and follows them to the listeners of the simulated links.
 * Sending fails before the mailbox exists and after it has gone.
 */
#include <doctest/doctest.h>

#include <memory>

#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"
#include "Device/LinkMailbox.h"
#include "Device/Links.h"

using namespace Lark;
using namespace Lark::Device;

TEST_CASE("A link reaches the program that runs already")
{
    StandIn<SimulatedLinks> links;
    Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/links";
    CHECK_FALSE(LinkMailbox::Send(path, "corvelapp://feed"));

    std::string received;
    auto const receiving = links->OnLinkOpened.Add([&](std::string const& link) { received += link; });
    auto mailbox = std::make_unique<LinkMailbox>(path);
    LinkMailbox const second(path); // Leaves the first one alone.
    // Send accepts it, but a text this long isn't told as a link, and the next one must still
    // arrive alone.
    CHECK(LinkMailbox::Send(path, std::string(10'000, 'x')));
    CHECK(LinkMailbox::Send(path, "corvelapp://feed"));
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(received == "corvelapp://feed");

    mailbox.reset();
    CHECK_FALSE(LinkMailbox::Send(path, "corvelapp://feed"));
}
