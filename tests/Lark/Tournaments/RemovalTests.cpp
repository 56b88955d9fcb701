/*
 * Checks that removed players, teams, groups and rounds leave no trace on the pages of a
 * tournament. Each case seats everybody, plays the first round, removes things, reloads, and plays
 * the round that is left. Walk then opens page after page, looking for one text that must be there
 * and for names that must not. The order matters: what is removed has scores in a round that is
 * itself deleted, so old scores could bring a name back.
 */
#include "Lark/Tournaments/PlacingTest.h"

#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

using namespace Lark;
using Tournaments::PlacingTest;
namespace GameManager = GameSession::GameManager;

namespace {

struct RemovalTest : PlacingTest {
    // All in groups of four.
    void Place(Game::EventRoundPtr const& round)
    {
        auto& game = Current();
        for (int count = 0; auto const& player : game.GetPlayers()) {
            // A new group starts at counts 0, 4, 8 and so on, and back() below is the one just
            // added. Seven players give a group of four and one of three.
            if (count++ % 4 == 0)
                Game::GroupUtils::AddGroupToRound(game, round, /*ignoreEvent=*/true);
            REQUIRE(game.AddPlayer(round, player->UserId, game.GetGroups(round->Id()).back(), player->Hcp,
                /*team=*/nullptr, /*order=*/0, round->DefaultTeeboxId().Men));
        }
    }

    void Play(Game::EventRoundPtr const& round)
    {
        for (auto const& player : Current().GetPlayersByRoundId(round->Id())) {
            for (int hole = 1; hole <= 18; ++hole) {
                auto const score = std::make_shared<Game::HoleScore>();
                score->RoundId = round->Id();
                score->UserId = player->UserId;
                score->HoleNumber = hole;
                // The same strokes on every hole leave the players level, which is why the
                // summaries below expect a shared first place.
                score->Strokes = 4;
                Current().TryAddHoleScore(score, /*ignoreEvents=*/false);
            }
        }
        // The scores have to reach the server before a test reloads or deletes anything.
        REQUIRE(!Await(GameManager::ForceIndependentSync()));
        Settle();
    }

    void Walk(std::string const& route, std::string_view text, std::vector<std::string> const& removed)
    {
        // Names the route in the report of a failed check, as all routes share the checks below.
        INFO(route);
        Open(route);
        Settle();
        CHECK(Shows(text));
        // Read once, after the expected text was found, so a page that failed to load can't pass
        // merely by showing no names.
        auto const screen = Screen();
        for (std::string const& name : removed)
            CHECK_MESSAGE(screen.find(name) == std::string::npos, name);
    }
};

}

TEST_CASE_FIXTURE(RemovalTest, "Who and what was removed from a tournament shows on none of its pages")
{
    auto const game = MakeTournament(Game::GameFormat::StrokePlayIndividual, /*playerCount=*/7, /*roundCount=*/3);
    for (auto const& round : game->Rounds)
        Place(round);
    Play(game->Rounds.front());
    // Kept by pointer, since the round before it is deleted below while this one's id is still
    // needed for the routes.
    auto const round = game->Rounds[1];
    // The last group holds guests 4, 5 and 6, as the organiser and guests 1 to 3 fill the first.
    auto const group = game->GetGroups(round->Id()).back();

    // The fourth guest leaves one round, the fifth the tournament.
    game->DeletePlayer(Named("5")->UserId);
    Tournaments::GroupPlacing::MovePlayerBackToPool(*game,
        {.UserId = Named("4")->UserId, .GroupId = group->Id(), .Order = group->GetPlayer(Named("4")->UserId).Order});
    REQUIRE(!Await(GameManager::DeleteRound(game->Rounds.front()->Id())));
    Reload();
    Play(round);

    auto const id = std::to_string(round->Id());
    auto const me = std::to_string(Me);
    // Guest 4 is still in the tournament, so these two pages count six players and may name him.
    // Two rounds are left, so a Round 3 would mean that the deleted one is still counted.
    for (std::string const& route :
        {std::string("/multiround/landingpage"), "/multiround/playerpool/" + std::to_string(game->Id())})
        Walk(route, "6/72", {"Guest 5", "G. 5", "G5", "ROUND 3", "Round 3"});
    // The pages of the round leave out guest 4 as well, hence five players and T1/5. What began as
    // the second round is now called Round 1.
    for (auto const& [route, text] :
        {std::pair("/multiround/roundstatus/" + id, "Round 1"), {"/multiround/roundmanagement/" + id, "Spring Open R1"},
            {"/multiround/selectgroup/" + id, "Guest 1"}, {"/multiround/selectround/" + id, "Round 2"},
            {"/leaderboards/" + id, "Guest 1"}, {"/gameinfo/" + id, "Players (5)"}, {"/enterscore/" + id, "Guest 1"},
            {"/scorecard/" + me + "/" + id + "/true/false", "Scorecards"},
            {"/roundsummaryview/" + id + "/" + me, "T1/5"},
            {"/roundsummarystatistics/" + me + "/round/" + id + "/primary", "To par"}})
        Walk(route, text, {"Guest 4", "G. 4", "G4", "Guest 5", "G. 5", "G5", "ROUND 3", "Round 3"});
}

TEST_CASE_FIXTURE(
    RemovalTest, "A team and a group that were removed show nowhere, though they had played in a removed round")
{
    auto const game = MakeTournament(Game::GameFormat::StrokePlayBetterBall, /*playerCount=*/8, /*roundCount=*/2);
    // Without a given team the players pair up in order: the organiser with 1, then 2 with 3, 4
    // with 5, and 6 with 7.
    for (auto const& player : game->GetPlayers())
        Tournaments::UserTournamentUtils::AddPlayerToTeam(game, player, /*team=*/nullptr, /*order=*/0);
    Reload();
    for (auto const& round : game->Rounds) {
        for (size_t count = 0; auto const& team : game->GetTeams()) {
            // Counts 0, 2 and 3 open a group, while count 1 joins the group of count 0. Four teams
            // thus fill three groups.
            if (count++ != 1) // The first two teams play together.
                Game::GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true);
            Tournaments::GroupPlacing::PlaceTeam(
                *game, *round, {.TeamId = team->Id}, {.GroupId = game->GetGroups(round->Id()).back()->Id()});
        }
    }
    Reload();
    Play(game->Rounds.front());
    REQUIRE(!Await(GameManager::DeleteRound(game->Rounds.front()->Id())));
    Reload();
    // Read again after the reload, when the first place belongs to the round that is left.
    auto const round = game->Rounds.front();
    auto const id = std::to_string(round->Id());
    auto const me = std::to_string(Me);
    Open("/multiround/roundstatus/" + id);
    Settle();
    REQUIRE(Seats() == "me 1 2 3|4 5|6 7");

    // The team of 2 and 3 goes, and the groups are then aligned so that its seats go too. Deleting
    // the last group keeps 6 and 7 as a team, so three teams remain but only two have a group.
    game->DeleteTeam(game->GetTeamByUserId(Named("2")->UserId), /*ignoreEvent=*/false);
    Tournaments::GroupPlacing::AlignGroupsWithTeams(*game);
    game->DeleteGroup(Groups().back(), /*keepPlayersInTeam=*/true);
    Reload();
    CHECK(Seats() == "me 1|4 5");
    CHECK(game->GetTeams().size() == 3);
    Play(round);

    // Four players in two teams are left in the round, hence Players (4) and T1/2. Guests 6 and 7
    // must be missing here although their team still exists.
    for (auto const& [route, text] :
        {std::pair("/multiround/roundstatus/" + id, "Round 1"), {"/multiround/selectgroup/" + id, "Guest 1"},
            {"/leaderboards/" + id, "4 (12), 5 (12)"}, {"/gameinfo/" + id, "Players (4)"},
            {"/enterscore/" + id, "Guest 1"}, {"/scorecard/" + me + "/" + id + "/true/false", "Scorecards"},
            {"/roundsummaryview/" + id + "/" + me, "T1/2"},
            {"/roundsummarystatistics/" + me + "/round/" + id + "/primary", "To par"}})
        Walk(route, text,
            {"Guest 2", "G. 2", "G2", "2 (12)", "Guest 3", "G. 3", "G3", "3 (12)", "Guest 6", "G. 6", "G6", "6 (12)",
                "Guest 7", "G. 7", "G7", "7 (12)"});
}
