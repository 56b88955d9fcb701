/*
 * Follows the choice of a tournament's format through its pages: from the selection or the
 * settings, by way of a question where groups or scores are at stake, to the template, the rounds
 * and the server. Most tests press through the pages and then compare the phone's game with
 * OnServer(), which shows whether a change was really sent. A format goes to the primary slot or
 * to the side slot, and a choice in one can empty the other. The filter and the tile are tested
 * alone, without a page.
 */
#include "Lark/Tournaments/RoundConfigTest.h"

#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/Formats/MultiroundGameFormatElement.h"
#include "Lark/Tournaments/Screens/Formats/MultiroundGameFormatFilter.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Tournaments;
using namespace Lark::Game::GameFormat;
namespace GameManager = GameSession::GameManager;

namespace {

// The slot is "primary" or "side", and the format goes into the route as its number.
std::string SettingsRoute(std::string const& slot, int64_t formatId)
{
    return "/multiround/gameformat/settings/" + slot + "/" + std::to_string(formatId);
}

}

TEST_CASE_FIXTURE(RoundConfigTest, "A new tournament gets its format and no side game, and is sent with Done")
{
    auto const game = UserTournamentUtils::CreateTournament(*Shell::SignedInUser(), "Spring Open");
    GameManager::SetGame(game, nullptr, nullptr, /*invokeEvents=*/false);
    Open("/multiround/gameformat/selection/primary");
    CHECK(Sees("Stableford"));
    // These formats exist but can't be the primary game of a tournament.
    CHECK(!Shows("Match play"));
    CHECK(!Shows("Skins"));
    Tap("Stableford");
    Press("SelectButton");
    CHECK(OpenRoute() == "/multiround/gameformat/overview");
    // An id of 0 means that the server has no such tournament: choosing the format alone sends
    // nothing, only "Done" does.
    CHECK(IdOf("Spring Open") == 0);

    Press("DoneButton");
    auto const stored = OnServer(IdOf("Spring Open"));
    CHECK(stored->RoundTemplate->PrimaryGame() == game->RoundTemplate->PrimaryGame());
    CHECK(stored->RoundTemplate->SecondaryGame() == NoSide);
    CHECK(stored->GetPlayer(Me));

    Tap("Set up the first round");
    Next(4);
    CHECK(Sees("Round 1"));
    // The first round takes its format from the template, without being asked for one.
    CHECK(OnServer()->Rounds.front()->PrimaryGame() == game->RoundTemplate->PrimaryGame());
}

TEST_CASE_FIXTURE(RoundConfigTest, "A side game is added and ended, and doesn't outlast a format that it can't go with")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    Open("/multiround/gameformat/overview");
    Press("SideCard/NoSideGame");
    Tap("Stroke play");
    Press("SelectButton");
    // Otherwise the check at the end would hold without any side game having been ended.
    REQUIRE(Game::GameFormatSettings::IsSet(game->RoundTemplate->SecondaryGame()));

    SUBCASE("Ended")
    {
        Press("SideCard/ChangeButton");
        Press("NoSide");
    }
    SUBCASE("Another primary game")
    {
        Open(SettingsRoute("primary", StrokePlayScramble));
        Press("SelectButton");
        CHECK(Shows("Reset the groups?"));
        // Going back from the question counts as a no: the old format stays, and the button can be
        // pressed again.
        PressBack();
        Settle();
        CHECK(game->RoundTemplate->PrimaryGame() == StablefordIndividual);
        Press("SelectButton");
        Tap("Confirm");
        Settle();
        CHECK(game->RoundTemplate->PrimaryGame() == StrokePlayScramble);
    }
    CHECK(OnServer()->RoundTemplate->SecondaryGame() == NoSide);
}

TEST_CASE_FIXTURE(RoundConfigTest,
    "The rounds follow a new format that fits what was played, and lose what the organiser has agreed to")
{
    struct Case {
        // The first two flags prepare the round; the last two say what should be left of it on the
        // server.
        int64_t Format = 0;
        bool HasScores = false, HasFinished = false, KeepsGroups = false, KeepsScores = false;
    };
    for (auto const& [format, hasScores, hasFinished, keepsGroups, keepsScores] : {
             // From better ball, the individual game costs the groups but keeps the scores, as
             // each player has their own. The scramble of two keeps the groups of pairs and loses
             // the scores. A finished group stops the change, so both remain. In the first case no
             // score was entered, so none can be kept.
             Case{StablefordIndividual, false, false, false, false},
             Case{StablefordIndividual, true, false, false, true}, // Its pairs aren't those who play alone.
             Case{StablefordIndividual, true, true, true, true},
             Case{StrokePlayScramble2Man, true, false, true, false},
         }) {
        // One finished group is enough to refuse the new format for the round.
        bool const isTaken = !hasFinished;
        CAPTURE(format);
        CAPTURE(hasScores);
        auto const game = MakeTournament(StrokePlayBetterBall, 4);
        auto const group = Game::GroupUtils::AddGroupToRound(*game, Round(), /*ignoreEvent=*/false);
        // The second group stays empty; only the first gets a player, the score and the closing.
        Game::GroupUtils::AddGroupToRound(*game, Round(), /*ignoreEvent=*/false);
        UserTournamentUtils::AddPlayerToTeam(game, game->GetPlayer(Me), /*team=*/nullptr, /*order=*/0);
        group->AddPlayer(game->GetPlayer(Me), 0, /*order=*/1, Handicaps::WHSRoundStatus::NONE, /*teeboxId=*/0);
        if (hasScores)
            Testing::EnterScore(*game, Me, 1, 5);
        if (hasFinished)
            group->Status = Game::RoundGroupStatus::Closed;
        Settle();

        Open(SettingsRoute("primary", format));
        Press("SelectButton");
        CHECK(Shows("A group has finished") != isTaken);
        Tap(isTaken ? "Confirm" : "OK");
        Settle();
        auto const stored = OnServer();
        CHECK(stored->Rounds[0]->PrimaryGame() == (isTaken ? format : StrokePlayBetterBall));
        CHECK(GameManager::CurrentRound()->PrimaryGame() == stored->Rounds[0]->PrimaryGame());
        // Two flags that must differ: if the groups are kept, the list isn't empty, and the other
        // way round. The line for the scores works alike.
        CHECK(stored->GetGroups().empty() != keepsGroups);
        CHECK(Game::HoleScoreExtensions::IsPlayed(stored->PlayedHoles).empty() != keepsScores);
    }
}

TEST_CASE_FIXTURE(RoundConfigTest, "An answer of the server doesn't replace the settings that are being edited")
{
    MakeTournament(StrokePlayRudev, 4);
    Open(SettingsRoute("primary", StrokePlayRudev));
    Settle();
    CHECK(FindNode("LivesForNine"));
    CHECK(FindNode("LivesForEighteen"));
    Press("Handicaps/Switch");
    // Comes between the edit and "Done". If the answer replaced the settings on the page, the
    // switch would be back on and the old value would be sent.
    REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    Press("DoneButton");
    CHECK(!OnServer()->RoundTemplate->PrimaryConfig.UseHandicaps);
}

TEST_CASE_FIXTURE(RoundConfigTest, "The filter gives the formats of one section, and a tile its own")
{
    using Stage::Templates::Instantiate;
    std::vector<int64_t> formats;
    auto const filter = Instantiate<MultiroundGameFormatFilter>("UI/Tournaments/Formats/Filter", Canvas());
    // The callback writes into the list outside, so it must outlive the filter's use of it. The
    // tap below fills it with the pairs' formats.
    filter->Setup(Game::EventRound(), /*isPrimary=*/true, [&](auto const& ids) { formats = ids; });
    Tap("Pair");
    // Exactly one, so the format is neither missing nor listed twice.
    CHECK(std::ranges::count(formats, StrokePlayBetterBall) == 1);
    CHECK(std::ranges::count(formats, MatchPlayIndividual) == 0);
    CHECK(std::ranges::count(formats, StrokePlayScramble) == 0);

    int64_t chosen = 0;
    auto const tile = Instantiate<MultiroundGameFormatElement>("UI/Tournaments/Formats/Tile", Canvas());
    tile->Setup(StrokePlayBetterBall, [&](int64_t id) { chosen = id; });
    Tap("Better ball");
    CHECK(chosen == StrokePlayBetterBall);
}

TEST_CASE_FIXTURE(RoundConfigTest, "A side game of pairs ends with its groups")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    Open(SettingsRoute("side", StrokePlayBetterBall));
    Press("SelectButton");
    Tap("Confirm"); // The groups of those who have played alone go.
    Settle();
    REQUIRE(game->RoundTemplate->SecondaryGame() == StrokePlayBetterBall);
    // Gives the side game a group to lose; without one the last check would prove nothing.
    Game::GroupUtils::AddGroupToRound(*game, Round(), /*ignoreEvent=*/false);
    Settle();

    Press("SideCard/ChangeButton");
    Press("NoSide");
    // Ending this side game has its price, so it asks first, unlike the one of single players
    // above.
    Tap("Confirm");
    Settle();
    auto const stored = OnServer();
    CHECK(stored->RoundTemplate->SecondaryGame() == NoSide);
    CHECK(stored->GetGroups().empty());
}
