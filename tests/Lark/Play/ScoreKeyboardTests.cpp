/*
 * Plays score entry on the keyboard overlay and checks it at three places: the strokes the device
 * holds, the score on the server, and the closings that the keyboard reports. The usual path is
 * Start for a round, OpenHole for a hole and a player to begin with, then Press or Tap until
 * everybody has a score. Collect, where statistics are wanted, comes before Start. Enter and
 * Server.Send stand for changes made elsewhere while the keyboard is open. Ids lists the players
 * in row order, and Closings grows by one with each closing, so later checks in a test use higher
 * indexes.
 */
#include <fmt/format.h>

#include "Core/Json.h"
#include "Core/TaskUtils.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Play/KeyboardTest.h"
#include "Lark/Play/Screens/Keyboard/ConfirmScoreOverlay.h"
#include "Lark/Play/Screens/Keyboard/ScoreVerificationOverlay.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Node.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Play;
namespace Formats = Game::GameFormat;

TEST_CASE_FIXTURE(KeyboardTest, "A group's strokes are tapped one after the other and reach the server")
{
    Start(Formats::StrokePlayIndividual, 4);
    OpenHole(1);
    CHECK(Shows("HOLE 1 | PAR 4"));
    CHECK(Shows("Double Bogey"));
    Press(5);
    Tap("Picked up");
    Tap("10+");
    Settle(); // The server's answers leave the page alone.
    // On the page from 10 the keys count on from there, so key 3 enters 12. The page falls back to
    // 1-9 after each entry, which is why 10+ is tapped again for the fourth player.
    Press(3);
    Tap("10+");
    Tap("18+");
    // The picker begins at 18, so one tap on More makes 19. Nothing is entered before Choose, and
    // the keyboard has to stay open until then.
    TapNode("Picker/More");
    CHECK(IsOpen());
    Tap("Choose");

    REQUIRE(Closings.size() == 1);
    CHECK(Closings[0].AdvanceToNextHole);
    CHECK_FALSE(Closings[0].IsUpdatedScore);
    // A picked-up ball is stored as 0 strokes, which differs from -1, the value of a hole without
    // a score.
    for (size_t player = 0; auto const strokes : {5, 0, 12, 19})
        CHECK(OnServer(Ids[player++], 1).Strokes == strokes);

    // Everybody has a score by now, so one press corrects this player and closes the keyboard
    // again, this time as an update.
    OpenHole(1, Ids[2]);
    Press(6);
    REQUIRE(Closings.size() == 2);
    CHECK(Closings[1].IsUpdatedScore);
    CHECK(OnServer(Ids[2], 1).Strokes == 6);
}

TEST_CASE_FIXTURE(KeyboardTest, "No press of the score keyboard is dropped at five a second")
{
    Start(Formats::StrokePlayIndividual, 4);
    OpenHole(1);
    // Gives the centre of a node, taking its position for the upper left corner with y growing
    // upwards: half the width is added, half the height subtracted.
    auto const middleOf = [&](char const* key) {
        auto const node = FindNode(key);
        return node->WorldPosition() + Stage::Vec2(node->Width() / 2, -node->Height() / 2);
    };
    auto const four = middleOf("Key4");
    auto const five = middleOf("Key5");
    // Presses 0.15 seconds apart must all count, while the one a tenth of a second after another,
    // further down, must not. The limit that tells a bounce from a press has to stay between the
    // two.
    for (auto const key : {four, four, middleOf("ScoreKeyboard/Page"), five, five})
        TapAgain(key, 0.15f);
    // The third player's 14 is key 5 on the page from 10. The same spot gives the fourth player 5,
    // because the page has changed back by itself.
    for (int player = 0; auto const strokes : {4, 4, 14, 5})
        CHECK(Strokes(player++, 1) == strokes);

    OpenHole(2);
    Press(4);
    TapAgain(four); // A bounce, a tenth of a second later.
    CHECK(Strokes(0, 2) == 4);
    CHECK(Strokes(1, 2) == -1);
}

TEST_CASE_FIXTURE(KeyboardTest, "Clearing a score stays with its player")
{
    Start(Formats::StrokePlayIndividual, 2);
    Enter(1, 1, 1, 5);
    OpenHole(1, Ids[1]);
    // Clearing doesn't move on to the next row, so the 6 pressed afterwards belongs to the same
    // player.
    Tap("Clear");
    CHECK_FALSE(OnServer(Ids[1], 1).IsPlayed());
    Press(6);
    CHECK(Strokes(1, 1) == 6);
    // The first player still has no score, so the keyboard is open and Back has something to
    // close. Such a closing must not lead to the next hole.
    PressBack();
    REQUIRE(Closings.size() == 1);
    CHECK_FALSE(Closings[0].AdvanceToNextHole);
}

TEST_CASE_FIXTURE(KeyboardTest, "A new guest who gets an id from the server during the entry still gets the score")
{
    Start(Formats::StrokePlayIndividual, 4);
    // Makes room in the full group for the guest, and the sync lets the server know before the
    // partner's copy is loaded.
    Current->DeletePlayer(Ids[2]);
    REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));
    auto const path = "PATCH 3/game/" + std::to_string(Current->Id());
    auto const seenByPartner =
        Await(Games.GameAPI.LoadById(std::to_string(Current->Id()), GameSession::GameIdType::Event)).Value();
    // Without a connection the guest keeps a negative id made on the device, and the score is
    // begun under that id.
    Server.Disconnect();
    auto const guest = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
    guest->IsTemporary = true;
    REQUIRE(Current->AddPlayer(Round(), guest, Group(), -10.0, nullptr, 0, /*addToNewTeam=*/false,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    OpenHole(1, guest->UserId);
    // Two on a par 4 raises the question about the eagle. It stays open during the sync, so the id
    // changes between the press and the confirmation.
    Press(2);
    REQUIRE(Current->HasNegativeIds());
    seenByPartner->DeletePlayer(Ids[1]); // So the guest moves up.
    // The partner adds somebody with the same last name, also temporary, so that neither the name
    // nor the place in the group is enough to find the guest again. Only the gender tells them
    // apart.
    auto const namesake = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
    namesake->LastName = guest->LastName;
    namesake->Gender = Gender::female;
    namesake->IsTemporary = true;
    REQUIRE(seenByPartner->AddPlayer(seenByPartner->Rounds.front(), namesake, seenByPartner->Groups.front(), -10.0,
        nullptr, 0, /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Women));
    // The partner's change has to be on the server before the connection returns, so that the sync
    // meets both versions.
    Server.Send("nora.lindqvist", path, Json::Write(*seenByPartner, {.ForRequest = true}));
    Server.Restore();
    REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));
    REQUIRE_FALSE(Current->HasNegativeIds());
    Tap("Yes, an eagle!");
    // The comparison works in both directions: the guest must have the 2, and the namesake must
    // not.
    for (auto const& player : Current->GetPlayers()) {
        if (player->LastName == guest->LastName)
            CHECK((OnServer(player->UserId, 1).Strokes == 2) == (player->Gender == Gender::male));
    }
}

// The arguments are strokes and par. A one comes before the difference to par, otherwise 1 on a
// par 3 would be an eagle. A zero has to be excluded as well, since 0 on a par 3 would count as
// three under.
TEST_CASE("A one is always a hole in one, and a picked-up hole is never an eagle")
{
    CHECK(GetExceptionalScore(1, 3) == ScoreType::HoleInOne);
    CHECK(GetExceptionalScore(1, 4) == ScoreType::HoleInOne);
    CHECK(GetExceptionalScore(2, 4) == ScoreType::Eagle);
    CHECK(GetExceptionalScore(2, 5) == ScoreType::Albatross);
    CHECK_FALSE(GetExceptionalScore(2, 3));
    CHECK_FALSE(GetExceptionalScore(0, 3));
}

TEST_CASE_FIXTURE(KeyboardTest, "Rare scores count only once they are confirmed")
{
    Collect(/*basic=*/true, /*advanced=*/true);
    Start(Formats::StrokePlayIndividual, 2);
    // An earlier score of 5 shows whether a press that isn't confirmed has written anything.
    Enter(0, 1, 1, 5);
    OpenHole(1);
    Press(2);
    CHECK(Sees("Eagle?"));
    CHECK(Strokes(0, 1) == 5);
    PressBack();
    Settle();
    CHECK(Strokes(0, 1) == 5);

    Press(1);
    Tap("No, wrong key"); // It was to be a score from 10.
    Settle();
    CHECK(Strokes(0, 1) == 5);
    // Denying the hole in one has left the keys on the page from 10, where key 1 would mean 10.
    Tap("1-9");
    Press(1);
    Tap("Yes, a hole in one!");
    // With a hole in one the statistics follow from the score and are filled in without showing
    // the pages, even though both kinds are collected.
    auto const ace = OnServer(Me, 1);
    CHECK_FALSE(Shows("Tee shot"));
    CHECK(ace.Strokes == 1);
    CHECK(ace.Putts == 0);
    CHECK(ace.Penalties == 0);
    CHECK(ace.GreenHit == Game::GreenHitType::Hit);
    CHECK(ace.InitialStroke == Game::FairwayHitType::Fairway);
    CHECK_FALSE(ace.UpAndDown.has_value()); // There was nothing to save.

    // The second player is a guest, for whom no statistics are asked, so the confirmed eagle ends
    // the entry at once.
    Press(2);
    Tap("Yes, an eagle!");
    CHECK(OnServer(Ids[1], 1).Strokes == 2);
    CHECK_FALSE(IsOpen());
}

TEST_CASE_FIXTURE(KeyboardTest, "Whoever the entry begins with, it goes on with the next row")
{
    Start(Formats::StrokePlayIndividual, 3);
    OpenHole(1, Ids[1]);
    // The entry begins in the second row and wraps around: 5 goes to the second player, 6 to the
    // third and 4 to the first.
    for (int const key : {5, 6, 4})
        Press(key);
    CHECK_FALSE(IsOpen());
    for (int player = 0; auto const strokes : {4, 5, 6})
        CHECK(Strokes(player++, 1) == strokes);
}

TEST_CASE_FIXTURE(KeyboardTest, "A player whose score somebody else keeps is skipped, but can still be tapped")
{
    Start(Formats::StrokePlayIndividual, 3);
    OpenHole(1);
    Tap("icon:tune");
    Tap("Lindqvist"); // The user can't be switched off.
    Tap("Guest 1");
    Tap("Done");
    // The store lists who is switched off, not who is kept, and it does so for the round, so the
    // choice still holds on the next holes.
    CHECK(Games.RoundConfigStore.Get(Round()->Id()).NotEditablePlayers == std::vector{Ids[1]});
    Press(4);
    Press(6);
    CHECK_FALSE(IsOpen());
    CHECK(Strokes(1, 1) == -1);
    CHECK(Strokes(2, 1) == 6);

    OpenHole(2);
    // Being switched off only takes the player out of the automatic order. A tap on the row still
    // selects it.
    Tap("Guest 1");
    Press(7);
    CHECK(Strokes(1, 2) == 7);

    OpenHole(3, Ids[2]);
    Tap("icon:tune");
    Tap("Guest 2");
    Tap("Done");
    Press(5); // The next score isn't that player's.
    CHECK(Strokes(0, 3) == 5);
    CHECK(Strokes(2, 3) == -1);
}

TEST_CASE_FIXTURE(KeyboardTest, "The keys close once the last player without a score is entered on another phone")
{
    Start(Formats::StrokePlayIndividual, 2);
    OpenHole(1);
    // Only the guest is left without a score now. Switching that player off leaves nobody to wait
    // for, so the keyboard closes without another press.
    Press(4);
    Tap("icon:tune");
    Tap("Guest 1");
    Tap("Done");
    CHECK(Gone("HOLE 1"));
}

TEST_CASE_FIXTURE(KeyboardTest, "A first score away from the start hole asks where the group has started")
{
    Start(Formats::StrokePlayIndividual, 1);
    OpenHole(3);
    Press(4);
    int startHole = 1;
    // Doctest runs the test from the top for each subcase, so both answers meet a fresh round
    // whose start hole is 1.
    SUBCASE("keep") { Tap("Keep the starting hole"); }
    SUBCASE("change")
    {
        Tap("Make it the starting hole");
        startHole = 3;
    }
    Settle();
    CHECK(Group()->StartHole() == startHole);
    REQUIRE(Closings.size() == 1);
    CHECK(Closings[0].AdvanceToNextHole);
}

TEST_CASE_FIXTURE(KeyboardTest, "Foursomes are asked where they have started, whatever other groups have scored")
{
    Start(Formats::MatchPlayFoursome, 4);
    // The other group scores on hole 1. Were its score taken for this group's, the question about
    // the start hole would not come.
    auto const other = Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/true);
    REQUIRE(Current->AddPlayer(Round(), Game::GameFixture::MakePlayer(Server.UserId("henrik.sandell")), other, 0,
        nullptr, 0, /*addToNewTeam=*/true, Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    Testing::EnterScore(*Current, Current->GetTeamByUserId(Server.UserId("henrik.sandell"))->Id, 1, 4);
    Settle();
    OpenHole(3);
    // Each pair has one ball, so two presses complete the four players.
    Press(4);
    Press(5);
    Tap("Make it the starting hole");
    CHECK(Group()->StartHole() == 3);
}

TEST_CASE_FIXTURE(KeyboardTest, "A score over net par waits for the choice to spend a life, except on the last hole")
{
    Start(Formats::StrokePlayRudev, 3);
    // This is a copy, so the changes take effect only when SetFormat hands it back.
    auto config = Round()->PrimaryConfig;
    config.UseHandicaps = true; // Everybody receives a stroke on the hardest hole, a par 4.
    config.RudevLivesFor18 = 1;
    Current->SetFormat(Round()->Id(), /*isPrimary=*/true, config, /*init=*/false);
    // A score on hole 1 keeps the question about the start hole from coming up on hole 3.
    Enter(0, 1, 1, 4);
    OpenHole(3);
    // Five is net par on a par 4 with one stroke received and is written at once. Seven is over it
    // and isn't written until the choice is made.
    Press(5);
    CHECK(Strokes(0, 3) == 5);
    Press(7);
    Settle();
    CHECK(Strokes(1, 3) == -1);
    Tap("Erase");
    // A picked-up ball waits for the choice too. Had it been written, everybody would have a score
    // and the keyboard would have closed before Clear.
    Tap("Picked up");
    Tap("Clear");
    Press(6);
    Tap("Keep");
    // Erasing doesn't change the strokes. It only marks the score as one that a life was spent on.
    CHECK(OnServer(Ids[1], 3).Strokes == 7);
    CHECK(OnServer(Ids[1], 3).Rudev);
    CHECK(OnServer(Ids[2], 3).Strokes == 6);
    CHECK_FALSE(OnServer(Ids[2], 3).Rudev);

    OpenHole(3, Ids[1]); // The last life stays with its hole.
    Press(8);
    Tap("Erase");
    CHECK(OnServer(Ids[1], 3).Strokes == 8);
    CHECK(OnServer(Ids[1], 3).Rudev);

    OpenHole(18);
    CHECK_FALSE(Shows("Erase"));
    // This player still has a life, yet the 7 counts without a choice.
    Press(7);
    CHECK(Strokes(0, 18) == 7);
}

TEST_CASE_FIXTURE(KeyboardTest, "Where a team shares its ball, the score is the team's and no statistics are asked for")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    Start(Formats::StrokePlayScramble, 2);
    auto const team = Current->GetTeamByUserId(Me)->Id;
    // In a scramble the keyboard opens with the team's id in place of a player's, and the score is
    // stored under it.
    OpenHole(1, team);
    Press(3);
    CHECK(OnServer(team, 1).Strokes == 3);
    CHECK_FALSE(OnServer(Me, 1).IsPlayed());
    CHECK_FALSE(Shows("Tee shot"));
}

TEST_CASE_FIXTURE(KeyboardTest, "A closed group ends the entry and refuses a new one, and the status bar is as before")
{
    Start(Formats::StrokePlayIndividual, 2);
    auto const& statusBar = *Shell::AppCanvas::Instance()->GetStatusBar();
    auto const color = statusBar.StatusBarColor();
    OpenHole(1);
    Group()->Status = Game::RoundGroupStatus::Closed;
    // The status alone is set on the device. The score that comes in next makes the open keyboard
    // notice it and close.
    Enter(1, 1, 1, 4);
    CHECK_FALSE(IsOpen());
    OpenHole(1);
    CHECK_FALSE(IsOpen());
    // The refused opening reports a closing too, so whoever waits for one isn't left waiting.
    CHECK(Closings.size() == 2);
    CHECK(statusBar.StatusBarColor() == color);
}

TEST_CASE_FIXTURE(KeyboardTest, "Who enters scores while the round is ended on another phone is told so")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    Start(Formats::StrokePlayIndividual, 2);
    Open(fmt::format("/enterscore/{}", Round()->Id()));
    Settle();
    TapNode("Rows/Row/Tile");
    Press(4);
    Server.Send("nora.lindqvist",
        fmt::format("POST 3/game/{}/round/{}/group/{}/close", Current->Id(), Round()->Id(), Group()->Id()));
    TaskUtils::Forget(Shell::PopupManager::Show("CloseMatchplay")); // Any question about the round.
    // The round was closed on the server only. Losing and regaining the focus brings the change to
    // the device.
    SetFocus(false);
    SetFocus(true);
    CHECK(Sees("The round is over"));
    Tap("OK");
    CHECK(OpenRoute().starts_with("/leaderboards/"));
    CHECK(OnServer(Me, 1).Strokes == 4);
}

TEST_CASE_FIXTURE(
    KeyboardTest, "Who is on a hole that another phone takes out of the round goes on with the first open one")
{
    Start(Formats::StrokePlayIndividual, 2);
    // The middle arguments are the first and the last hole, so both players have holes 1 to 3 and
    // hole 4 is the first open one.
    Enter(0, 1, 3, 4);
    Enter(1, 1, 3, 4);
    Open(fmt::format("/enterscore/{}", Round()->Id()));
    OpenHole(14);
    REQUIRE(IsOpen());
    // Doubled braces are how fmt writes a literal one. The patch leaves a round that hole 14 no
    // longer belongs to.
    Server.Send("nora.lindqvist", fmt::format("PATCH 3/game/{}", Current->Id()),
        fmt::format(R"({{"ConfigVersion":{},"Rounds":[{{"Id":{},"GenericConfig":{{"HolesToPlay":"f9"}}}}]}})",
            Current->ConfigVersion, Round()->Id()));
    SetFocus(false);
    SetFocus(true);
    Settle();
    CHECK_FALSE(IsOpen());
    CHECK(GameSession::GameManager::CurrentHole() == 4);
    CHECK(FindNode("CurrentHole")->GetComponent<Stage::Label>()->Text() == "4");
}

TEST_CASE_FIXTURE(KeyboardTest, "The statistics of a hole are tapped on three pages and reach the server")
{
    Collect(/*basic=*/true, /*advanced=*/true);
    Start(Formats::StrokePlayIndividual, 2);
    OpenHole(1);
    Press(6);
    CHECK(OnServer(Me, 1).Strokes == 6);
    // The putts start at 2, so one tap on Less gives 1. Chips and penalties start at 0 on the last
    // page.
    TapNode("TeeRight");
    TapNode("Putts/Less");
    TapNode("Range2");
    Tap("Next");
    Tap("Short");
    Tap("Next");
    TapNode("Chips/More");
    TapNode("Penalties/More");
    // Going back a page must keep what was tapped on the one left, as the checks of chips and
    // penalties show.
    TapNode("Previous");
    CHECK(Sees("Where did you miss the green?"));
    Tap("Next");
    Tap("Done");

    auto const score = OnServer(Me, 1);
    CHECK(score.InitialStroke == Game::FairwayHitType::Right);
    CHECK(score.Putts == 1);
    CHECK(score.FirstPuttLength == 2);
    CHECK(score.GreenHit == Game::GreenHitType::Short);
    CHECK(score.Chips == 1);
    CHECK(score.Penalties == 1);
    // Nobody taps this one: it follows from a missed green, one chip and one putt.
    CHECK(score.UpAndDown == true);
    CHECK_FALSE(score.BunkerSave.has_value());

    SUBCASE("The next player follows")
    {
        Press(4);
        CHECK(Strokes(1, 1) == 4);
    }
    SUBCASE("Going back and closing leave those that were entered before")
    {
        Tap("Lindqvist");
        // The strokes are written with the press, the statistics only later. Leaving by either
        // button therefore keeps the new 5 but drops the additional putt.
        for (auto const* const button : {"Previous", "CloseEntry"}) {
            Press(5);
            TapNode("Putts/More");
            TapNode(button);
            CHECK(OnServer(Me, 1).Putts == 1);
            CHECK(Strokes(0, 1) == 5);
            CHECK(IsOpen());
        }
    }
}

TEST_CASE_FIXTURE(KeyboardTest, "While the statistics are entered, the strokes that a partner corrects stay corrected")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    Start(Formats::StrokePlayIndividual, 2);
    OpenHole(1);
    Press(5);
    SUBCASE("corrected")
    {
        // Done must add the statistics to the score as it is then, not to the 5 with which the
        // pages were opened.
        Enter(0, 1, 1, 6);
        TapNode("TeeRight");
        Tap("Done");
        CHECK(OnServer(Me, 1).Strokes == 6);
        CHECK(OnServer(Me, 1).InitialStroke == Game::FairwayHitType::Right);
    }
    SUBCASE("taken back")
    {
        // Entering -1 removes the score, and the pages have to go with it, or Done would bring the
        // hole back.
        Enter(0, 1, 1, -1);
        CHECK_FALSE(Shows("Tee shot"));
        CHECK_FALSE(OnServer(Me, 1).IsPlayed());
    }
}

TEST_CASE_FIXTURE(KeyboardTest, "Statistics count as far as they were tapped when a message leads away")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    Start(Formats::StrokePlayIndividual, 1);
    OpenHole(1);
    Press(5);
    SUBCASE("tapped")
    {
        TapNode("TeeRight");
        Open("/notifications");
        CHECK(OnServer(Me, 1).InitialStroke == Game::FairwayHitType::Right);
    }
    SUBCASE("only offered")
    {
        // The page offers a number of putts from the start. Until something is tapped this is no
        // answer, so -1 for unknown has to remain.
        Open("/notifications");
        CHECK(OnServer(Me, 1).Putts == -1);
    }
}

TEST_CASE_FIXTURE(
    KeyboardTest, "One press too many on the statistics' buttons neither picks up a ball nor clears a score")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    Start(Formats::StrokePlayIndividual, 2);
    OpenHole(1);
    Press(5);
    Tap("Done");
    // After Done the keys ignore a tap for a moment. At 0.4 seconds it must still be swallowed,
    // and a second later it must count.
    Wait(0.4f);
    Tap("Picked up");
    CHECK(Strokes(1, 1) == -1);
    Wait(1);
    Tap("Picked up");
    CHECK(Strokes(1, 1) == 0);
}

TEST_CASE_FIXTURE(KeyboardTest, "The question whether the scores are checked gives its answer, the reminder none")
{
    std::vector<bool> answers;
    for (auto const button : {"Yes, they are correct", "Back"}) {
        ScoreVerificationOverlay::OpenAsVerification([&](bool isVerified) { answers.push_back(isVerified); });
        Tap(button);
    }
    // The reminder takes no callback, so the list must still hold just the two answers given
    // before.
    ScoreVerificationOverlay::OpenAsNotification();
    Tap("Continue");
    CHECK(Gone("Please Verify All Scores"));
    CHECK(answers == std::vector{true, false});
}

TEST_CASE_FIXTURE(KeyboardTest, "The lowest keys work on the next hole, however soon it is opened")
{
    Collect(/*basic=*/true, /*advanced=*/false);
    Start(Formats::StrokePlayIndividual, 1);
    OpenHole(1);
    Press(4);
    Tap("Done");
    REQUIRE(Closings.size() == 1);
    // The keyboard is opened again right after Done has closed it. The pause that protects the
    // keys must not outlast a second here, and the 0 replaces the 4.
    EnterScoreOverlayView::Open(Current, Round(), Group(), Me);
    Wait(1);
    Tap("Picked up");
    CHECK(Strokes(0, 1) == 0);
}
