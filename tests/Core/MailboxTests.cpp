/*
 * Sends texts through a Unix socket in a temporary folder to a Mailbox in the same process, and
 * checks what Send reports and what arrives. Received texts are handed over while MainLoop runs.
 * Raw sockets play a program that has stopped answering, and a deadline catches any call that
 * waits for it too long.
 */
#include "Core/Deadline.h"
#include "Core/Mailbox.h"

#include <doctest/doctest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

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
    // Sending succeeds, but the receiver drops a text of this length: only the next one arrives.
    CHECK(Mailbox::Send(path, std::string(10'000, 'x')));
    CHECK(Mailbox::Send(path, "corvelapp://feed"));
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(received == "corvelapp://feed");

    mailbox.reset();
    CHECK_FALSE(Mailbox::Send(path, "corvelapp://feed"));
}

TEST_CASE("A program that hangs holds nobody up")
{
    Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/links";
    Testing::Deadline const deadline;
    // Takes bind or connect, which share a signature, and so makes either end of the connection.
    auto const open = [&](auto attach) {
        sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
        // The address starts out zeroed and its last byte is never written, so the path stays
        // terminated.
        path.copy(address.sun_path, sizeof(address.sun_path) - 1);
        int const socket = ::socket(AF_UNIX, SOCK_STREAM, 0);
        REQUIRE(attach(socket, reinterpret_cast<sockaddr const*>(&address), socklen_t(sizeof(address))) == 0);
        return socket;
    };
    SUBCASE("while it should receive")
    {
        int const hung = open(bind);
        // Listens but never accepts. The short queue soon fills up, and one of the ten sends has
        // to give up instead of waiting.
        REQUIRE(listen(hung, 0) == 0);
        int sent = 0;
        while (sent < 10 && Mailbox::Send(path, "corvelapp://feed"))
            ++sent;
        CHECK(sent < 10);
        close(hung);
    }
    SUBCASE("while it should send")
    {
        auto mailbox = std::make_unique<Mailbox>(path, [](std::string const&) {});
        int const hung = open(connect);
        // Has to finish although the connected peer neither sends nor closes.
        mailbox.reset();
        close(hung);
    }
    CHECK(!deadline.HasPassed());
}

TEST_CASE("A name from outside leads to no other folder")
{
    CHECK(Mailbox::SharedPath("a-B_9").ends_with("/a-B_9"));
    for (auto const name : {"", "..", "../links", "a/b", "a b"})
        CHECK(Mailbox::SharedPath(name).empty());
}
