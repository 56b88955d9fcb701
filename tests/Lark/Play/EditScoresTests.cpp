/*
 * Drives the page on which the scores of a round are corrected, from picking a golfer or team and
 * tapping a hole to the figure that the server ends up with. The fixture adds the page's route and
 * its total to the helpers of KeyboardTest. Total() reads the page, while OnServer() loads the
 * game from the server, so what is shown and what is sent are checked apart.
 */
#include "Lark/Play/KeyboardTest.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::GameSession;

namespace {

struct EditScoresTest : Play::KeyboardTest {
    void OpenEditing()
    {
        Open("/editscores/" + std::to_string(Round()->Id()));
        Settle();
    }
    std::string Total() { return FindNode("Total")->GetComponent<Stage::Label>()->Text(); }
};

}

TEST_CASE_FIXTURE(EditScoresTest, "Scores of a finished round are corrected player by player, and reach the server")
{
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Enter(0, 1, 17, 5);
    Enter(0, 18, 18, 0);
    Enter(1, 1, 18, 4);
    // Taken now, because the id comes from the running round, and the game is cleared before the
    // page is opened.
    auto const route = "/editscores/" + std::to_string(Round()->Id());
    REQUIRE_FALSE(Await(GameManager::Exit({.EndGame = true})));
    GameManager::Clear();
    Settle();
    Open(route);
    Settle();
    // The page has loaded the game afresh, so the fixture has to be pointed at the new object
    // before its helpers are used.
    Current = GameManager::Current();
    REQUIRE(Group()->Status == Game::RoundGroupStatus::Closed);
    // 17 holes of 5 strokes make 85, and hole 18 adds nothing. Changing hole 1 from 5 to 7 gives
    // 87. The guest's 18 holes of 4 make 72, and 71 once hole 1 is a 3.
    CHECK(Total() == "85");

    Tap("Par 4");
    CHECK(Sees("HOLE 1 | PAR 4"));
    CHECK_FALSE(Shows("Guest 1"));
    Press(7);
    CHECK(OnServer(Me, 1).Strokes == 7);
    CHECK(Total() == "87");

    auto const arrow = FindNode("Player")->FindDeep("Arrow");
    Tap("Lindqvist");
    CHECK(WaitUntil([&] { return arrow->EulerAngles().Z == 180; }));
    Tap("Guest 1");
    CHECK(WaitUntil([&] { return arrow->EulerAngles().Z == 0; }));
    Tap("Par 4");
    Press(3);
    CHECK(OnServer(Ids[1], 1).Strokes == 3);
    CHECK(Total() == "71");

    Tap("Done");
    Settle();
    CHECK_FALSE(GameManager::IsEditing());
}

TEST_CASE_FIXTURE(EditScoresTest, "Who has made the game corrects the cards of every group")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    auto const group = Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/true);
    auto const guest = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
    guest->IsTemporary = true;
    guest->FirstName = "Far";
    guest->LastName = "Away";
    REQUIRE(Current->AddPlayer(Round(), guest, group, -10.0, nullptr, 0, /*addToNewTeam=*/false,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    OpenEditing();
    Tap("Lindqvist");
    Tap("Far Away");
    Tap("Par 4");
    Press(6);
    CHECK(OnServer(Current->Groups.back()->Players.front().UserId, 1).Strokes == 6);

    // With another creator the golfer is left with their own group, and the list no longer offers
    // the player from the second one.
    Current->CreatorId = 1;
    OpenEditing();
    Tap("Lindqvist");
    Settle();
    CHECK_FALSE(Shows("Far Away"));
}

TEST_CASE_FIXTURE(EditScoresTest, "Where partners share a ball, the page names the team and offers the others")
{
    Start(Game::GameFormat::StrokePlayFoursome, 4);
    OpenEditing();
    auto const teams = Current->GetTeamsByGroupId(Group()->Id());
    REQUIRE(teams.size() == 2);
    CHECK(Sees(teams.front()->Name()));
    Tap(teams.front()->Name());
    Tap(teams.back()->Name());
    Tap("Par 4");
    Press(6);
    // Partners have one score between them, kept under the team's id where a golfer's id would
    // otherwise stand.
    CHECK(OnServer(teams.back()->Id, 1).Strokes == 6);
}

TEST_CASE_FIXTURE(EditScoresTest, "Who has withdrawn can still have a score corrected")
{
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Enter(0, 1, 3, 5);
    Group()->Players.front().Status = "WD";
    OpenEditing();
    Tap("Par 4");
    Press(4);
    CHECK(Strokes(0, 1) == 4);
}

TEST_CASE_FIXTURE(EditScoresTest, "A correction on a hole that others haven't scored ends with its player")
{
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Round()->SetHolesType(Game::HolesType::Back9);
    OpenEditing();
    Tap("Par 4");
    CHECK(Sees("HOLE 10 | PAR 4"));
    Press(6);
    CHECK(OnServer(Me, 10).Strokes == 6);
    // The guest has no score on hole 10, yet the keyboard closes instead of going on to the guest.
    CHECK_FALSE(IsOpen());
    CHECK(Current->PlayedHoles.size() == 1);
}

TEST_CASE_FIXTURE(EditScoresTest, "The scores of a handicap round are only shown after a question")
{
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Enter(1, 1, 2, 4);
    OpenEditing();
    Group()->Players.back().HcpStatus = Handicaps::WHSRoundStatus::CALCULATED;
    Tap("Lindqvist");
    Tap("Guest 1");
    CHECK(Sees("This is a handicap round"));
    Tap("Cancel");
    Settle();
    // Still the golfer's own total, with nothing entered. The guest's two holes of 4 would have
    // made 8.
    CHECK(Total() == "0");
}

TEST_CASE_FIXTURE(EditScoresTest, "An answer that lacks the round leaves the page for correcting its scores empty")
{
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    OpenEditing();
    auto const call = "GET 3/game/" + std::to_string(Current->Id());
    auto answer = Server.Send("nora.lindqvist", call);
    // The nine characters up to the colon are replaced, so the bracket after them now opens the
    // list of "Others". The answer stays valid JSON, but Rounds is a number and no list.
    answer.replace(answer.find("\"Rounds\":["), 9, "\"Rounds\":0,\"Others\":");
    Server.Replace(call, answer);
    CHECK_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    Settle();
    CHECK_FALSE(Shows("Par 4"));
}
