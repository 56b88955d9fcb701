/*
 * Tests the developer tools against the running application and against bare game objects. The
 * first four cases share a fixture over AppTest; three of them open the menu with CheatMenu::Show
 * and work its nodes by name, and two restart the program to see what has been stored. The last
 * two need no application: they build a game with GameFixture, let ScoreFiller complete it and
 * read the scores back, directly or through the scoring engine.
 */
#include "Core/TaskUtils.h"
#include "Device/Clipboard.h"
#include "Device/Lifecycle.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Developers/Screens/DeveloperFrameManager.h"
#include "Lark/Developers/Screens/LoginAsButton.h"
#include "Lark/Developers/Services/ScoreFiller.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameTestUtils.h"
#include "Lark/Settings/ABTestManager.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Stage/Controls/Control.h"
#include "Stage/Resources.h"
#include "Stage/Text/InputField.h"
#include "Lark/AppTest.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Scene.h"

using namespace Lark;
using namespace Lark::Developers;
using namespace Lark::Settings;
using namespace Lark::Shell;
using Testing::AppTest;

namespace {

struct DeveloperTest : AppTest {
    // The search starts at the CheatMenu node, so equal names elsewhere in the scene don't disturb
    // it. The menu has to be shown first, since the result of Find is used without a check.
    Stage::Node* Menu(std::string_view name) { return GetScene().Find("CheatMenu")->FindDeep(name); }
};

}

TEST_CASE_FIXTURE(DeveloperTest, "Test servers show the developer's frame, and ten taps switch it")
{
    SignIn();
    auto& frame = Services::Need<DeveloperFrameManager>();
    CHECK_FALSE(frame.IsActive());
    CHECK(frame.GetData().starts_with("UserId: 1001\nEvent: game:-/-\nSuper EventId: \nVersion: 1 1.0.0\n"));
    Api::APIRequest::SetOverrideServer(ServerType::Staging);
    CHECK(frame.IsActive());
    // A zero id shows as a dash: 42 and 0 become "game:42/-", while 7 and 3 become "7 (3)".
    frame.SetGame(42, 0);
    frame.SetSuperGame(7, 3);
    Open("/profile/7");
    Wait(0.5f);
    CHECK(Shows("/profile/7 game:42/- / 7 (3)"));
    CHECK(Shows("s: staging c: staging"));
    CHECK(Shows("60 fps"));
    // Back to production first, so that below only the taps can make the frame active.
    Api::APIRequest::SetOverrideServer(ServerType::Production);
    CHECK_FALSE(frame.IsActive());

    auto const button = Stage::Node::Create("Version", Canvas())->AddComponent<DevFrameButton>();
    // The count runs on over both switches: taps 1 to 9 leave the frame off, the tenth turns it
    // on, 11 to 19 leave it on, and the twentieth turns it off.
    for (int i = 1; i <= 20; ++i) {
        button->OnClick_ShowDevFrame();
        CHECK(frame.IsActive() == (i >= 10 && i < 20));
    }
}

TEST_CASE_FIXTURE(DeveloperTest, "What developers choose in their menu outlives the program")
{
    CheatMenu::Show();
    Step(2);
    auto const variants = Menu("Variants");
    REQUIRE(variants->ChildCount() == 1);
    auto const value = variants->Child(0)->FindDeep("Value")->GetComponent<Stage::InputField>();
    CHECK(value->Text() == "green");
    value->SetText("white");
    // SetText puts the text in without an edit by the user, so the test reports the end of the
    // edit itself.
    value->OnEndEdit("white", {});
    CHECK(Services::Need<ABTestManager>().GetString("first_scorecard") == "white");
    Menu("Privileges")->Child(1)->GetComponentInChildren<Stage::Toggle>()->SetIsOn(true);
    auto const tour = Menu("Tours")->Child(0)->GetComponentInChildren<Stage::Toggle>();
    tour->SetIsOn(true);
    CHECK(TriggersAPI::HasTrigger(TriggerKeys::Landing));
    tour->SetIsOn(false);
    CHECK_FALSE(TriggersAPI::HasTrigger(TriggerKeys::Landing));

    // What was only in memory is lost here, so the value and the privilege below must come from
    // storage.
    Restart();
    CHECK(Services::Need<ABTestManager>().GetString("first_scorecard") == "white");
    SignIn();
    CHECK(SignedInUser()->IsDeveloper());

    CheatMenu::Show();
    // The node is kept over both closings: the menu only becomes inactive when it closes, and is
    // not destroyed.
    auto const menu = GetScene().Find("CheatMenu");
    Tap("icon:close");
    CHECK_FALSE(menu->IsSelfActive());
    CheatMenu::Show();
    PressBack();
    CHECK_FALSE(menu->IsSelfActive());
}

TEST_CASE_FIXTURE(DeveloperTest, "The menu fills the open game with scores, and has the rows that features bring")
{
    SignIn();
    auto const game = GameSession::GameTestUtils::GetGame();
    auto const round = game->Rounds.front();
    // The menu fills the game that GameManager holds, so the game is set before the menu opens.
    GameSession::GameManager::SetGame(game, round, nullptr, /*invokeEvents=*/true);
    std::string typed;
    CheatMenu::AddElement({"Handicap", "From and to", "Show", [&](std::string const& text) { typed = text; }, true});
    CheatMenu::Show();
    Step(2);
    Menu("FillButton")->GetComponent<Stage::Button>()->OnClick();
    CHECK(game->GetHoleScoresByUserId(round->Id(), SignedInUserId()).size() == 18);

    auto const elements = Menu("Elements");
    // A row without input still has its Field node, but an inactive one.
    CHECK_FALSE(elements->Child(0)->FindDeep("Field")->IsSelfActive());
    // The row that was added above stands last in the list.
    auto const row = elements->Child(elements->ChildCount() - 1);
    row->GetComponentInChildren<Stage::InputField>()->SetText("-54 -36");
    row->GetComponentInChildren<Stage::Button>()->OnClick();
    CHECK(typed == "-54 -36");
}

TEST_CASE_FIXTURE(DeveloperTest, "One tap signs in as a golfer of the local server's world, and ends the program")
{
    int quits = 0;
    auto const quit = Device::Lifecycle::Get().OnQuitRequested.Add([&] { ++quits; });
    auto const golfers = Stage::Resources::Read(Stage::Resources::Find("World/golfers.json"));
    // A tap can sign in only an account that the local server has. The quotes make the search
    // match a whole JSON string, not a part of a longer one.
    for (auto const& tester : LoginAsButton::LoadTesters())
        CHECK_MESSAGE(golfers.find('"' + tester.Account + '"') != std::string::npos, tester.Account);

    CheatMenu::Show();
    Step(2);
    Menu("Testers")->Child(0)->GetComponentInChildren<Stage::Button>()->OnClick();
    // The restart makes sense only after exactly one request to quit, so the test stops here
    // without it.
    REQUIRE(WaitUntil([&] { return quits == 1; }));
    Restart();
    CHECK(Sees("Nora"));
}

TEST_CASE("A tester's round gets a score on every hole that nobody has played")
{
    Game::GameFixture fixture;
    auto& game = *fixture.Game;
    fixture.AddGroupOf({7, 8});
    // Player 8 collects statistics and player 7 doesn't. So 7 gets strokes alone, with Putts left
    // at -1, while 8 gets chips too.
    game.GetPlayer(8)->CollectStats = true;
    auto const played = std::make_shared<Game::HoleScore>();
    played->RoundId = fixture.Round->Id();
    played->UserId = 7;
    played->HoleNumber = 3;
    played->Strokes = 9;
    game.TryAddHoleScore(played, true);
    int changes = 0;
    // Subscribed after the 9 on hole 3 was entered, so that score isn't counted.
    auto const changed = game.PropertyChanged.Add([&](Game::GameChange) { ++changes; });

    ScoreFiller::Fill(game, *fixture.Round);
    auto const scores = game.GetHoleScoresByUserId(fixture.Round->Id(), 7);
    REQUIRE(scores.size() == 18);
    // The index is the hole's number less one. Hole 1 has par 3 + 1 % 3 = 4 and gets 4 strokes;
    // hole 18 has par 3 and gets 5.
    CHECK(scores[0]->Strokes == 4);
    CHECK(scores[0]->Putts == -1);
    CHECK(scores[2]->Strokes == 9);
    CHECK(scores[17]->Strokes == 5);
    CHECK(game.GetHoleScoresByUserId(fixture.Round->Id(), 8)[11]->Chips == 2);
    // The 17 new scores of player 7 and the 18 of player 8 are told as one change.
    CHECK(changes == 1);
    // No hole is left to fill, so the second run tells of no change.
    ScoreFiller::Fill(game, *fixture.Round);
    CHECK(changes == 1);
}

TEST_CASE("A tester's match between teams that share a ball gets a winner")
{
    Game::GameFixture fixture(Game::GameFormat::MatchPlayFoursome);
    // Without handicaps the strokes alone decide the match.
    fixture.Round->PrimaryConfig.UseHandicaps = false;
    auto const group = fixture.AddGroup();
    // Odd ids ask for a new team and even ones join it, which pairs 1 with 2 and 3 with 4.
    for (int64_t const userId : {1, 2, 3, 4})
        fixture.Add(userId, group, 0, userId % 2 == 1);
    ScoreFiller::Fill(*fixture.Game, *fixture.Round);
    REQUIRE_FALSE(Game::GameEngineBridge::LoadGame(*fixture.Game, fixture.Round->Id(), 0));
    // The sides of this match are teams, so it is looked up by a team's id and not by a player's.
    auto const match = Game::GameEngineBridge::GetLeaderboard(true)->GetMatchUp(fixture.TeamOf(1));
    REQUIRE(match);
    // The filled scores have to differ between the teams, or the match would end without a winner.
    CHECK(match->WinScore == "1 up");
    CHECK(match->Winner == Game::MatchPlayWinner::Left);
}
