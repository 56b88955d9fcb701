/*
 * Has the creator of an event make its group chat, then signs in as another player and compares
 * routes to see that the button leads to the same chat.
 */
#include "Lark/Tournaments/EventTest.h"

using namespace Lark;

TEST_CASE_FIXTURE(
    Tournaments::EventTest, "The creator of an event makes its chat once, and a player then finds it there")
{
    std::string route;
    SUBCASE("tournament") { route = "/multiround/landingpage/" + std::to_string(IdOf("Order of Merit")); }
    SUBCASE("Red vs Blue") { route = "/rvb/landingpage/" + std::to_string(IdOf("Friends' Cup")); }
    auto const tapButton = [&](char const* text) {
        Open(route);
        Settle();
        // Y grows upwards, so this drag brings up the lower part of the page.
        Drag({540, 400}, {540, 1600});
        Tap(text);
    };

    tapButton("Create group chat");
    TapNode("ConfirmButton");
    REQUIRE(Sees("Only the members of this group"));
    auto const chat = OpenRoute();

    SignOut();
    SignIn("henrik.sandell");
    tapButton("Open group chat");
    CHECK(WaitUntil([&] { return OpenRoute() == chat; }));
}
