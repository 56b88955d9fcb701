/*
 * Drives the player pool and its picker by taps and typing, against a server that a test can cut
 * off and restore. The fixture's helpers bring a case to the picker, a picked golfer or a finished
 * guest; the checks then read the counter of players against the limit, the route or the current
 * game. Picks stay apart from the game until Done, so the picker's counter can run ahead of the
 * game's own players. The sorting case needs no screen, and the last case makes its own EventTest
 * to sign in as somebody else.
 */
#include "Lark/GameSession/Services/RvBService.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Tournaments/Screens/Pool/PlayerTiles.h"
#include "Lark/Tournaments/PlacingTest.h"

using namespace Lark;
using namespace Lark::Tournaments;

namespace {

struct PoolTest : PlacingTest {
    void OpenPicker(int playerCount, int limit = 72)
    {
        auto const game = MakeTournament(Game::GameFormat::StrokePlayIndividual, playerCount);
        game->SetPlayerLimit(limit);
        Open("/multiround/playerpool/" + std::to_string(game->Id()));
        Tap("Add players");
        REQUIRE(Sees("Add temporary player"));
    }

    void Pick(std::string const& search, std::string const& name)
    {
        // Typing adds to what a field holds, so an earlier search has to go before the next one.
        if (FindNode("Search/Clear"))
            TapNode("Search/Clear");
        Type("Search players", search);
        PressReturn();
        Tap(name);
    }

    void CreateGuest()
    {
        Tap("Add temporary player");
        Type("First name", "Ada");
        // The tag shows whether a name appears as typed or is read as markup.
        Type("Last name", "<b>Byron");
        Tap("Add player");
        // Seeing this button again means that the guest form has closed and the picker is back.
        REQUIRE(Sees("Add temporary player"));
    }
};

}

TEST_CASE("A pool is ordered by names as a reader expects, then by handicap and id")
{
    std::vector<Game::PlayerPtr> players;
    for (auto const& [first, last, hcp, id] : {std::tuple("Zoe", "Ames", 0., 5), {"ann", "Lund", -3., 4},
             {"ann", "Lund", -9., 3}, {"Åsa", "Berg", 0., 6}, {"ann", "Lund", -9., 2}, {"ann", "Holm", 0., 1}}) {
        auto const& player = players.emplace_back(std::make_shared<Game::Player>());
        std::tie(player->FirstName, player->LastName, player->Hcp, player->UserId) = std::tie(first, last, hcp, id);
    }
    std::string ids;
    // Ann Holm (1) comes before the three named ann Lund; of these -9 goes before -3, and the two
    // at -9 go by id, 2 then 3. Åsa (6) belongs between ann and Zoe (5), whereas a comparison of
    // bytes would put Zoe first and Åsa last.
    for (auto const& player : InPoolOrder(players))
        ids += std::to_string(player->UserId);
    CHECK(ids == "123465");
}

TEST_CASE_FIXTURE(PoolTest, "Picked golfers and guests join the pool with Done, up to the limit")
{
    OpenPicker(1, /*limit=*/3);
    CreateGuest();
    CHECK(Sees("2/3"));
    Pick("Sandell", "Henrik Sandell");
    // One player, one guest and one golfer fill the three places.
    CHECK(Sees("Full"));
    TapNode("Search/Clear");
    Tap("Add temporary player");
    // With the pool full, the button must not lead to the guest form, and the game still holds
    // just its first player.
    CHECK(OpenRoute() == "/multiround/addplayers");
    CHECK(Current().Players.size() == 1);

    Tap("Done");
    CHECK(Sees("<b>Byron"));
    CHECK(Shows("3/3"));
    CHECK_FALSE(Current().HasNegativeIds());
    CHECK(Current().GetPlayersWithoutTeam().size() == 3);
}

TEST_CASE_FIXTURE(PoolTest, "After a failed Done the picks count once, and a guest isn't added twice")
{
    OpenPicker(1);
    CreateGuest();
    Server.Disconnect();
    Tap("Done");
    Tap("OK");
    CHECK(Sees("2/72"));
    Server.Restore();
    Reload(); // The guest gets a real id.
    CHECK(Shows("2/72"));
    Tap("Done");
    CHECK(Sees("Player pool"));
    // The first player and the guest. A guest sent again by the second Done would make three.
    CHECK(Current().GetPlayers().size() == 2);
}

TEST_CASE_FIXTURE(PoolTest, "The organiser hears who can't be added")
{
    OpenPicker(1);
    Server.Send("henrik.sandell", "POST 2/user/me/relationship/" + std::to_string(Me) + "/block");
    Tap("Henrik Sandell");
    Tap("Done");
    Settle();
    CHECK(Shows("Henrik Sandell can't be added"));
}

TEST_CASE_FIXTURE(PoolTest, "Players can be added without a network")
{
    MakeEvent(1);
    Open("/rvb/playerpool");
    // The pool is already open, but the picker still has to open without an answer, and its
    // loading indicator must not stay.
    Server.Disconnect();
    Tap("Add players");
    Settle();
    CHECK_FALSE(Shell::LoadingIndicator::IsVisible());
    CreateGuest();
    CHECK(Sees("2/72"));
}

TEST_CASE_FIXTURE(PoolTest, "Picks outlast the back key, but not Cancel or another event")
{
    MakeEvent(1);
    Open("/rvb/playerpool");
    Tap("Add players");
    Pick("Sandell", "Henrik Sandell");
    CHECK(Sees("2/72"));
    PressBack();
    Tap("Add players");
    CHECK(Sees("2/72"));
    CHECK(Shows("Add temporary player")); // The search begins anew.

    // Doctest runs the body from the top for each subcase, so each one starts with Henrik picked
    // and the picker reopened.
    SUBCASE("Done sends them")
    {
        Tap("Done");
        CHECK(Sees("Sandell"));
        Settle();
        CHECK(LoadEvent("Spring Cup")->HasPlayer(Server.UserId("henrik.sandell")));
    }
    SUBCASE("Cancel")
    {
        Tap("icon:close");
        Tap("Add players");
        CHECK(Sees("Tap the players"));
    }
    SUBCASE("Another event")
    {
        Open("/landingpage");
        Settle();
        LoadEvent("Friends' Cup");
        Open("/rvb/addplayers");
        // These are the players of Friends' Cup itself; a pick carried over would make nine.
        CHECK(Sees("8/72"));
        CHECK(Shows("Tap the players"));
    }
}

TEST_CASE_FIXTURE(PoolTest, "The player limit follows the typing, between 1 and 72")
{
    auto const game = MakeTournament(Game::GameFormat::StrokePlayIndividual, 1);
    Open("/multiround/playerpool/" + std::to_string(game->Id()));
    Tap("icon:tune");
    // A typed 0 is raised to 1 and 100 is lowered to 72, while 4 lies within the range and stays.
    for (auto const& [typed, limit] : {std::pair("0", 1), {"100", 72}, {"4", 4}}) {
        TapNode("Limit/Clear");
        Type(typed);
        Settle();
        CHECK(game->PlayerLimit() == limit);
    }
    Type("8"); // The server's answer has left the field alone.
    Tap("Done");
    // The 8 lands behind the 4 that is still in the field, which makes 48.
    CHECK(Sees("1/48"));
}

TEST_CASE_FIXTURE(PoolTest, "The organiser removes a player on their card, after a question if they have a group")
{
    auto const game = MakeTournament(Game::GameFormat::StrokePlayIndividual, 3);
    Open("/multiround/groupmanagement/individual");
    Tap("Add player");
    TapPool();
    Reload();
    REQUIRE(Seats() == "1");

    Open("/multiround/playerpool/" + std::to_string(game->Id()));
    // Tile2 goes first, so Tile1 keeps its place. Its player has no group and leaves without a
    // question, while the seated one needs Confirm.
    TapNode("Tile2");
    Tap("Remove");
    CHECK(Sees("2/72"));
    TapNode("Tile1");
    Tap("Remove");
    Tap("Confirm");
    CHECK(Sees("1/72"));
    Reload();
    CHECK(Seats() == "");
    CHECK(Current().GetPlayers().size() == 1);
}

TEST_CASE_FIXTURE(PoolTest, "The organiser removes a player who has played a round")
{
    Open("/multiround/landingpage/" + std::to_string(IdOf("Order of Merit")));
    TapNode("Players");
    Tap("Henrik");
    Tap("Remove player");
    Tap("Confirm");
    Settle(); // The server has answered.
    // Read after the answer, so that a game coming back from the server can't restore the player
    // unnoticed.
    CHECK(Sees("3/72"));
}

TEST_CASE("Who may not edit only sees the players, and opens their cards")
{
    EventTest test("henrik.sandell");
    test.LoadEvent("Friends' Cup");
    test.Open("/rvb/playerpool");
    CHECK(test.Sees("8/72"));
    CHECK(test.Shows("Close"));
    CHECK_FALSE(test.Shows("Add players"));
    test.TapNode("Tile1");
    CHECK(test.Gone("Remove"));
    CHECK(test.FindNode("PlayerCard"));
}
