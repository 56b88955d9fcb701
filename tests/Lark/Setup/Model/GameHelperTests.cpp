/*
 * Checks the texts that name formats, teams and golfers, with or without their handicaps. The
 * format tests need no more than an id or a plain fixture. The team tests build a Teams fixture,
 * which loads its game into the engine first, and then ask GameHelper for the same team in several
 * ways: by the team's id, by a player's id, as one title or as separate names and values.
 */
#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Setup/Model/GameHelper.h"

using namespace Lark;
using namespace Lark::Setup;

namespace {

// Two teams of two, known to the engine: players 1 and 2, 3 and 4.
struct Teams : Game::GameFixture {
    Game::GameEvent const* Event = Game.get();
    int64_t Team;

    // The tests address the team both by its id and by its players, so players 1 and 2 must share
    // it. The game is loaded last, when the group and its teams exist.
    explicit Teams(int64_t format) : GameFixture(format)
    {
        auto const group = AddGroupOf({1, 2, 3, 4});
        Team = TeamOf(1);
        REQUIRE(Team == TeamOf(2));
        REQUIRE_FALSE(Game::GameEngineBridge::LoadGame(*Game, Round->Id(), group->Id()));
    }
};

}

TEST_CASE("The title of a format says whether handicaps count")
{
    // The first flag chooses between NET and SCR. The second gives the short name without either,
    // as in "Singles". A title that already speaks of both, the missing side game and the
    // undefined format get no ending.
    CHECK(
        GameHelper::GetFittedGameFormatTitle(Game::GameFormat::StablefordIndividual, true, false) == "Stableford NET");
    CHECK(GameHelper::GetFittedGameFormatTitle(Game::GameFormat::StrokePlayBetterBall, false, false)
        == "Stroke play Better ball SCR");
    CHECK(
        GameHelper::GetFittedGameFormatTitle(Game::GameFormat::MatchPlayIndividual, false, false) == "Match play SCR");
    CHECK(GameHelper::GetFittedGameFormatTitle(Game::GameFormat::MatchPlayIndividual, false, true) == "Singles");
    CHECK(GameHelper::GetFittedGameFormatTitle(Game::GameFormat::StrokePlayLowScratchNet, true, false)
        == "Low scratch & net");
    CHECK(GameHelper::GetFittedGameFormatTitle(Game::GameFormat::NoSide, true, false) == "No side game");
    CHECK(GameHelper::GetFittedGameFormatTitle(Game::GameFormat::Undefined, true, false).empty());

    Game::GameFixture const fixture;
    // The first flag picks the primary or the secondary game of the round; the fixture has no
    // secondary one.
    CHECK(GameHelper::GetGameFormatTitle(fixture.Round.get(), true, false) == "Stroke play Individual NET");
    CHECK(GameHelper::GetGameFormatTitle(fixture.Round.get(), false, false) == "No side game");
    CHECK(GameHelper::GetGameFormatTitle(nullptr, true, false).empty());
}

TEST_CASE("A team with one ball is named with its handicap")
{
    // The two playing handicaps are 1.61 and 1.88. Half of their sum is 1.74, which is shown as 2.
    Teams const teams(Game::GameFormat::StrokePlayFoursome);
    auto const* const round = teams.Round.get();
    auto const team = teams.Game->GetTeamById(teams.Team);
    // Half of 1.4 x 130 / 113 and 2.4 x 126 / 113 - 0.8.
    CHECK(GameHelper::GetPlayingHcpForTeam(teams.Team, true) == "2");
    std::string const title = "<font-weight=600>" + team->Name();
    CHECK(GameHelper::BuildFormatTitle(teams.Event, round, true, teams.Team, false)
        == title + " <font-weight=500><size=85%>(HCP 2)");
    // Player 2 leads to the same title as the id of the team. A handicap that is passed in
    // replaces the computed one, and -7 is shown as 7.
    CHECK(GameHelper::BuildFormatTitle(teams.Event, round, true, 2, false, -7.0f)
        == title + " <font-weight=500><size=85%>(HCP 7)");
    CHECK(GameHelper::BuildFormatTitle(teams.Event, round, true, teams.Team, true) == title);
    CHECK(GameHelper::BuildSubtitleForCombinedTeamGame(teams.Event, teams.Round->Id(), team.get(), true, true)
        == "1, 2 | HCP 2");

    // Blank last names leave nothing to list, so the separator before the handicap must go as
    // well.
    teams.Game->GetPlayer(1, true)->LastName = teams.Game->GetPlayer(2, true)->LastName = " ";
    CHECK(GameHelper::BuildSubtitleForCombinedTeamGame(teams.Event, teams.Round->Id(), team.get(), true, true)
        == "HCP 2");

    auto const name = GameHelper::GetTeamNameAndHCPValue(teams.Event, teams.Round->Id(), true, 1, true);
    CHECK(name.Name == team->Name());
    CHECK(name.Hcp == " (2)");
}

TEST_CASE("Partners with a ball each are named with their handicaps")
{
    Teams const teams(Game::GameFormat::StrokePlayBetterBall);
    auto const describe = [&](bool isScratch, bool addFirstName) {
        return GameHelper::BuildFormatSubtitleForTeamGame(
            teams.Event, teams.Round->Id(), 1, "nobody", true, isScratch, addFirstName, ", ");
    };
    // 1.61 x 0.85 = 1.37 is shown as 1, and 1.88 x 0.85 = 1.59 as 2.
    CHECK(describe(false, true) == "P. 1 (1), P. 2 (2)"); // 85 %
    CHECK(describe(true, false) == "1, 2");
    // Player 77 has no team, so the text passed in for that case comes back.
    CHECK(GameHelper::BuildFormatSubtitleForTeamGame(teams.Event, 9, 77, "nobody", true, true, true, ", ") == "nobody");
    CHECK(GameHelper::BuildPlayerHCP(teams.Event, teams.Round.get(), true, 2, false) == "HCP 2");
    CHECK(GameHelper::BuildPlayerHCP(teams.Event, teams.Round.get(), true, 2, true).empty());
    CHECK(GameHelper::BuildPlayerHCP(teams.Event, teams.Round.get(), true, 77, false).empty());

    auto players = GameHelper::GetTeamPlayersAndHcpValues(teams.Event, teams.Round->Id(), teams.Team, false, true);
    CHECK(players.Player1Name == "P. 1");
    CHECK(players.Player2Hcp == " (2)");
    // Without handicaps the first name is written out and the value stays empty, where the call
    // above shortens the name to "P.".
    players = GameHelper::GetTeamPlayersAndHcpValues(teams.Event, teams.Round->Id(), teams.Team, true, true);
    CHECK(players.Player2Name == "Player 2");
    CHECK(players.Player2Hcp.empty());

    SUBCASE("No separator stays behind for a partner who has no place in the round")
    {
        // This empties the list of the whole group, while the team and its players stay in the
        // game.
        teams.Game->GetGroupByUserId(teams.Round->Id(), 2)->Players = {};
        CHECK(describe(true, false).find(',') == std::string::npos);
    }
}
