/*
 * Checks the rules themselves, on a small game that is broken on purpose. MakeGame builds a valid
 * game with one confirmed score, and each test alters it or compares two of them. A rule that
 * finds nothing would pass unseen, so the damaged games have to yield a fitting sentence, and the
 * valid ones none.
 */
#include "Lark/Whole/GameRules.h"

#include <functional>

#include <doctest/doctest.h>

#include "Device/Preferences.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Setup/Model/GroupLayout.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::Testing;

namespace {

struct GameRulesTest {
    static constexpr int64_t Me = 7;
    Device::StandIn<Device::MemoryPreferences> Preferences;

    static GameEventPtr MakeGame()
    {
        auto const game = MakeTestGame(Me);
        // The round and the group that refers to it get the same id, so the reference resolves.
        // The damages that use round 2 rely on there being none with that id.
        game->Rounds.front()->SetId(1);
        game->Groups.front()->SetRoundId(1);
        EnterScore(*game, Me, /*hole=*/1, /*strokes=*/5);
        // Marks the score as confirmed. While it is dirty it counts as unsent, and
        // FindScoresMissingIn would pass over it.
        game->PlayedHoles.front()->IsDirty = false;
        return game;
    }
};

}

TEST_CASE_FIXTURE(GameRulesTest, "The monkey's rules find each kind of damage")
{
    // Each text is only a part of the sentence that must be found, as one damage may break several
    // rules at once.
    std::pair<std::string, std::function<void(GameEvent&)>> const damages[] = {
        {"Player 7 stands twice", [](auto& game) { game.Players.push_back(GameFixture::MakePlayer(Me)); }},
        {"stands in groups", [](auto& game) { game.Groups[0]->Players.push_back(game.Groups[0]->Players[0]); }},
        {"not in the game", [](auto& game) { game.Players = {}; }},
        {"which is gone", [](auto& game) { game.Teams = {}; }},
        {"has 6 players of 5",
            [](auto& game) {
                auto& places = game.Groups[0]->Players;
                while (places.size() < 6)
                    places.push_back(places[0]);
            }},
        {"has no round", [](auto& game) { game.Groups[0]->SetRoundId(2); }},
        {"has no course", [](auto& game) { game.Courses.clear(); }},
        {"has no hole", [](auto& game) { game.PlayedHoles[0]->HoleNumber = 19; }},
        {"of round 2 has no round", [](auto& game) { game.PlayedHoles[0]->RoundId = 2; }},
        {"of round 1 stands twice", [](auto& game) { game.PlayedHoles.push_back(game.PlayedHoles[0]); }},
    };
    CHECK(GameRules::FindFaults(*MakeGame()).empty());
    for (auto const& [fault, damage] : damages) {
        // A new game for each damage, so that no fault of an earlier one can satisfy the search.
        auto const game = MakeGame();
        damage(*game);
        CHECK_MESSAGE(std::ranges::any_of(GameRules::FindFaults(*game),
                          [&fault = fault](auto const& found) { return found.find(fault) != found.npos; }),
            fault);
    }
}

TEST_CASE_FIXTURE(GameRulesTest, "The monkey's rules allow a group that was there before a smaller size was chosen")
{
    auto const game = MakeGame();
    auto const round = game->Rounds.front();
    for (auto const name : {"Two", "Three"})
        REQUIRE(Setup::GroupLayout::AddPlayer(*game, round, game->Groups.front(), MakeGuest(name)));
    // With the two guests the group has at least three players, more than the new size of two, yet
    // that is no fault.
    round->SetGroupSize(2);
    CHECK(GameRules::FindFaults(*game).empty());
}

TEST_CASE_FIXTURE(GameRulesTest, "The monkey's rules miss a confirmed score that is lost or changed, but no unsent one")
{
    auto const phone = MakeGame();
    auto const server = MakeGame();
    EnterScore(*phone, Me, /*hole=*/2, /*strokes=*/4);
    CHECK(GameRules::FindScoresMissingIn(*server, *phone).empty());
    // The change hits the confirmed score on hole 1. The one on hole 2 is unsent, so one fault is
    // expected here, and still one when the server has lost everything.
    server->PlayedHoles.front()->Putts = 2;
    CHECK(GameRules::FindScoresMissingIn(*server, *phone).size() == 1);
    server->PlayedHoles.clear();
    CHECK(GameRules::FindScoresMissingIn(*server, *phone).size() == 1);
}
