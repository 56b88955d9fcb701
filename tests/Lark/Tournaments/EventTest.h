#pragma once

#include "Lark/AppTest.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"

namespace Lark::GameSession {
class RvBService;
}

namespace Lark::Tournaments {

// The application with a signed-in golfer who organises tournaments and Red-vs-Blue events. The world has one of each,
// with a round played and one to come: "Order of Merit" (4 players), and "Friends' Cup" (8 players) with its games
// "Friends' Cup Round 1" (singles) and "Friends' Cup Round 2" (four-balls).
struct EventTest : Testing::AppTest {
    explicit EventTest(std::string_view golfer = "nora.lindqvist");

    int64_t const Me;
    GameSession::RvBService& Events;

    int64_t IdOf(std::string const& name); // On the server; 0 for none.
    Game::GameEventPtr Load(std::string const& name); // Makes it the current game.
    Game::SuperGameEventPtr LoadEvent(std::string const& name); // Makes it the current event.

    // These are made without screens. They are current, and the server has them. The players are the golfer and guests
    // ("Guest 1", ...), none in a team, on a side or in a group.
    Game::GameEventPtr MakeTournament(int64_t format, int playerCount, int roundCount = 1); // "Spring Open"
    Game::SuperGameEventPtr MakeEvent(int playerCount); // "Spring Cup"
    void TakeSides(); // Red and blue by turns.
    Game::GameEventPtr AddEventRound(); // Singles.

    // By tapping, from the home page to the description of a new "Autumn Cup". The button is on that page of the menu.
    void BeginFromPlayMenu(int page, std::string_view button);
};

}
