#include "Lark/Tournaments/PlacingTest.h"

#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"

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
                score->Strokes = 4;
                Current().TryAddHoleScore(score, /*ignoreEvents=*/false);
            }
        }
        REQUIRE(!Await(GameManager::ForceIndependentSync()));
        Settle();
    }
};

}

TEST_CASE_FIXTURE(RemovalTest, "Who and what was removed from a tournament shows on none of its pages")
{
    auto const game = MakeTournament(Game::GameFormat::StrokePlayIndividual, /*playerCount=*/7, /*roundCount=*/3);
    for (auto const& round : game->Rounds)
        Place(round);
    Play(game->Rounds.front());
    auto const round = game->Rounds[1];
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
    auto const walk = [&](std::string const& route, std::string_view text, std::vector<char const*> const& removed) {
        INFO(route);
        Open(route);
        Settle();
        CHECK(Shows(text));
        auto const screen = Screen();
        for (std::string const name : removed)
            CHECK_MESSAGE(screen.find(name) == std::string::npos, name);
    };
    for (std::string const& route :
        {std::string("/multiround/landingpage"), "/multiround/playerpool/" + std::to_string(game->Id())})
        walk(route, "6/72", {"Guest 5", "G. 5", "G5", "ROUND 3", "Round 3"});
    for (auto const& [route, text] :
        {std::pair("/multiround/roundstatus/" + id, "Round 1"), {"/multiround/roundmanagement/" + id, "Spring Open R1"},
            {"/multiround/selectgroup/" + id, "Guest 1"}, {"/multiround/selectround/" + id, "ROUND 2"},
            {"/leaderboards/" + id, "Guest 1"}, {"/gameinfo/" + id, "Players (5)"}, {"/enterscore/" + id, "Guest 1"},
            {"/scorecard/" + me + "/" + id + "/true/false", "Final scorecards"},
            {"/roundsummaryview/" + id + "/" + me, "T1/5"},
            {"/roundsummarystatistics/" + me + "/round/" + id + "/primary", "72"}})
        walk(route, text, {"Guest 4", "G. 4", "G4", "Guest 5", "G. 5", "G5", "ROUND 3", "Round 3"});
}
