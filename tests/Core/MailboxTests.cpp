#include "Core/Mailbox.h"

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;

TEST_CASE("A text reaches the program that runs already")
{
    Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/links";
    CHECK_FALSE(Mailbox::Send(path, "corvelapp://feed"));

    std::string received;
    auto const receive = [&](std::string const& text) { received += text; };
    auto mailbox = std::make_unique<Mailbox>(path, receive);
    Mailbox const second(path, receive); // Leaves the first one alone.
    CHECK(Mailbox::Send(path, std::string(10'000, 'x')));
    CHECK(Mailbox::Send(path, "corvelapp://feed"));
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(received == "corvelapp://feed");

    mailbox.reset();
    CHECK_FALSE(Mailbox::Send(path, "corvelapp://feed"));
}

TEST_CASE("A name from outside leads to no other folder")
{
    CHECK(Mailbox::SharedPath("a-B_9").ends_with("/a-B_9"));
    for (auto const name : {"", "..", "../links", "a/b", "a b"})
        CHECK(Mailbox::SharedPath(name).empty());
}
