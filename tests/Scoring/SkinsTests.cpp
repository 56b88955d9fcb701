/*
 * Plays skins as the side format of a group of three and checks who wins a hole, what the next one
 * is worth and who pays what. The tests take a round from MakeSkins, change it and load it. The
 * engine is then asked through free functions that take no round, so answers belong to the round
 * loaded last, and a change counts only after another Load.
 */
#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

static TestRound MakeSkins(bool carryOver)
{
    TestRound round;
    round.Format = 2;
    round.SideFormat = 13;
    // SKINS-1 is the wager for a skin. SKINS-2 turns the carry-over on with 1 and off with 2.
    round.SideParams = {{"SKINS-1", "5"}, {"SKINS-2", carryOver ? "1" : "2"}};
    round.Players = {
        {.Id = 1, .Scores = "4 5 3 3 4"},
        {.Id = 2, .Scores = "4 5 4 4 4"},
        {.Id = 3, .Scores = "5 5 4 5"},
    };
    return round;
}

TEST_CASE("A skin goes to the player whose score is lower than everybody else's")
{
    MakeSkins(false).Load();
    CHECK(ge_plugin_get_skins_won_for_player(1) == 2);
    CHECK(ge_plugin_get_skins_won_for_player(2) == 0);
    CHECK(ge_plugin_get_skins_carry_over(1) == 1); // Nothing is carried, the next hole is worth itself.
    CHECK(ge_plugin_get_skins_carry_over(9) == 0); // No such group.

    // Here false asks for the side format, so the card is one of skins.
    CardAnswer const card = GetBoard(false).Cards[0];
    CHECK(card.playerId == 1);
    CHECK(card.isSkins);
    CHECK(card.skinsWon == 2);
    CHECK(card.Position == "1.");
    CHECK_FALSE(card.Holes[0].isSkinWon);
    CHECK(card.Holes[2].isSkinWon);
    CHECK(GetBoard(false).Cards[1].Position == "t2.");
}

TEST_CASE("Skins that nobody wins are carried over")
{
    TestRound round = MakeSkins(true);
    round.Load();
    CHECK(ge_plugin_get_skins_won_for_player(1) == 4); // Three on the third hole, one on the fourth.
    CHECK(ge_plugin_get_skins_carry_over(1) == 1); // The fifth hole isn't finished.

    round.Players[2].Scores += " 4";
    round.Load();
    CHECK(ge_plugin_get_skins_carry_over(1) == 2);

    SUBCASE("A hole behind an open one waits")
    {
        // Player 3 has no fourth score yet, so player 1's 3 there wins nothing for now.
        round.Players[1].Scores = "4 5 4 4";
        round.Players[2].Scores = "5 5 4";
        round.Load();
        CHECK(ge_plugin_get_skins_won_for_player(1) == 3);
        CHECK(ge_plugin_get_skins_carry_over(1) == 1); // The fourth hole.
    }
    SUBCASE("A hole that nobody has a score on is worth nothing")
    {
        // Index 2 is the second score: "4 5 3" becomes "4 . 3". The third hole is then worth two,
        // and the fourth adds one.
        for (auto& player : round.Players)
            player.Scores.replace(2, 1, ".");
        round.Load();
        CHECK(ge_plugin_get_skins_won_for_player(1) == 3);
    }
    SUBCASE("Nobody waits for a player who has left")
    {
        round.Players[2].Scores = "5 5";
        round.Players[2].Status = "withdrawn";
        round.Load();
        CHECK(ge_plugin_get_skins_won_for_player(1) == 4);
    }
}

TEST_CASE("Everybody pays the wager for each skin to its winner")
{
    TestRound round = MakeSkins(true);
    round.Players[1].Scores = "4 5 4 4 3";
    round.Players[2].Scores = "5 5 4 5 4";
    round.Load();
    auto const payments = GetPayments(false);
    REQUIRE(payments.size() == 3);
    CHECK(payments[0].Player == 1);
    CHECK(payments[0].Position == "1");
    CHECK(payments[0].Total == 35); // Four skins from each of two, less one to pay.
    // Player 2 wins the fifth hole: 2 x 5 received, less 4 x 5 paid.
    CHECK(payments[1].Total == -10);
    CHECK(payments[2].Total == -25);
    CHECK(GetPayments(true).empty());
}

TEST_CASE("Who has left pays for no hole that the others play without them")
{
    TestRound round = MakeSkins(true);
    round.Players[2].Scores = "5 5 4"; // Three skins were won until here.
    round.Players[2].Status = "withdrawn";
    round.Load();
    auto payments = GetPayments(false);
    REQUIRE(payments.size() == 3);
    CHECK(payments[0].Total == 35);
    // This is player 3, who pays for three skins only. Player 2 pays for four and comes last, as
    // the list goes down by total.
    CHECK(payments[1].Total == -15);
    CHECK(payments[2].Total == -20);

    // The last one of a group whose others never started has nobody to win from.
    round.Players[1].Scores = round.Players[2].Scores = "";
    round.Players[1].Status = "withdrawn";
    round.Load();
    CHECK(ge_plugin_get_skins_won_for_player(1) == 0);
    for (auto const& payment : GetPayments(false))
        CHECK(payment.Total == 0);
}
