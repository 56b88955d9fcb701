/*
 * Opens the round history in the running application while its server is cut off, held back or
 * without rounds, and checks what the golfer sees.
 */
#include "Lark/Example/ExampleTest.h"

using namespace Lark;

TEST_CASE_FIXTURE(Example::ExampleTest, "The round history says why it has failed, and then loads page by page")
{
    auto const userId = SignIn();
    int const before = Server.Count("GET rounds"); // The home page asks too.
    Server.Disconnect("GET rounds");
    Open("/example/rounds/" + std::to_string(userId));
    CHECK(Sees("No connection"));

    // Held back, so that the answer can't replace the skeleton before the check.
    Server.Hold("GET rounds");
    Tap("Try again");
    CHECK(FindNode("Skeleton"));
    Server.Release("GET rounds");
    Settle();
    CHECK(FindNode("Score"));
    // One request has failed and the second try made another.
    CHECK(Server.Count("GET rounds") == before + 2);

    Drag({540, 200}, {540, 1600});
    CHECK(WaitUntil([&] { return Server.Count("GET rounds") == before + 3; }));
}

TEST_CASE_FIXTURE(Example::ExampleTest, "The round history of a golfer without rounds says so")
{
    auto const userId = SignIn();
    Server.Replace("GET rounds", "[]");
    Open("/example/rounds/" + std::to_string(userId));
    CHECK(Sees("No rounds yet"));
}
