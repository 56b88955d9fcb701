/*
 * Plays rounds on the score entry page and checks where it leads: to which hole, question, hint or
 * other page. Scores come in two ways, by taps through EnterHole and straight into the shared game
 * through AddPar, which stands for a partner's phone. Tests often open another tab or page before
 * they change the game, because an open page follows changes at once while a reopened one has to
 * find its hole again. Animations and popups take time, so Settle or Sees comes before most
 * checks; a bare Step or Wait is there to look at a moment in between.
 */
#include "Lark/Play/ScoreEntryTest.h"

#include "Backend/Database.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Api/Connection.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Scene.h"

using namespace Lark;
using namespace Lark::Game::GameFormat;
using Play::ScoreEntryTest;
using Strings = std::vector<std::string>;
namespace GameManager = GameSession::GameManager;

namespace {

// Passed to Play as it is, or called first by tests that adjust more of the round.
void FrontNine(Game::EventRound& round) { round.SetHolesType(Game::HolesType::Front9); }

// Over nine holes, won 5&4.
struct StoppedMatchTest : ScoreEntryTest {
    // Maja wins five holes in a row and is 5 up with four to play. "Stop here" answers the
    // question about the match and "Back" keeps the page open, so the tests begin with holes 6 to
    // 9 empty and EndButton in view.
    StoppedMatchTest()
    {
        Play(Game::GameFormat::MatchPlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
        for (int hole = 1; hole <= 5; ++hole)
            EnterHole({"4", "6"});
        Tap("Stop here");
        Tap("Back");
        Settle();
        REQUIRE(FindNode("EndButton"));
    }
};

// As another phone would send it.
void AddPar(Game::GameEvent& game, int64_t userId, int hole)
{
    auto const score = std::make_shared<Game::HoleScore>();
    score->RoundId = game.Rounds[0]->Id();
    score->HoleNumber = hole;
    score->UserId = userId;
    // Par comes from the course of the game, so a hole halves a match without handicaps when both
    // sides get it here.
    score->Strokes = game.Courses[0]->GetHole(hole).Par;
    // Events stay on, because the open page learns of the score through them.
    game.TryAddHoleScore(score, /*ignoreEvents=*/false);
}

// Goes player by player, not hole by hole. The holes are complete only while the last player's
// scores come in, and scores that exist already are sent again.
void AddPars(Game::GameEvent& game, int lastHole)
{
    for (auto const& player : game.Groups[0]->Players) {
        for (int hole = 1; hole <= lastHole; ++hole)
            AddPar(game, player.UserId, hole);
    }
}

}

TEST_CASE_FIXTURE(
    ScoreEntryTest, "The tile shows the strokes received until there is a score, on the hole that is chosen")
{
    // Hole 1 has index 9. A handicap of 28 gives one stroke on all eighteen holes and a second on
    // indexes 1 to 10, hence "+2"; a handicap of 4 gives none there, but one on hole 2 with index
    // 3.
    Play(StrokePlayIndividual, {{"Maja", 28}, {"Owen", 4}});
    CHECK(RowText(0, "Names/Handicap") == "HCP 28");
    CHECK(Tile(0) == "+2");
    CHECK(Tile(1) == "0");

    EnterHole({"6", "4"});
    CHECK(Hole() == 2);
    CHECK(Tile(1) == "+1");

    // Dragging the names to the right goes back one hole.
    auto const name = Row(0)->Find("Names")->WorldRect().Center();
    Drag(name, name + Stage::Vec2{170, 0}, 60);
    Settle();
    CHECK(Hole() == 1);
    CHECK(Tile(0) == "6");
    CHECK(!FindNode("HoleInfo")); // A swipe isn't a tap.

    Tap("Par 5");
    // One step and not Settle, since the chosen hole has to change before the movement ends.
    Step();
    CHECK(Hole() == 2); // Before the columns have arrived.
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Once a partner has scored the hole that score entry shows, it goes on to the next")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}});
    SUBCASE("in front") {}
    SUBCASE("while the keyboard waits for the first press") { TapNode("Rows/Row/Tile"); }
    SUBCASE("while the keyboard waits for the next player's score")
    {
        TapNode("Rows/Row/Tile");
        TapNode("Key5");
        // Long enough for the keyboard to be idle at Owen when his scores arrive from elsewhere.
        Wait(4);
    }
    SUBCASE("while another page is open") { TapNode("LeadersTab"); }
    AddPars(*Current, 3);
    Settle();
    // The keyboard would still belong to a hole that has been scored, so it has to close.
    CHECK(!FindNode("HoleInfo"));
    if (OpenRoute().starts_with("/leaderboards/"))
        TapNode("ScoreTab");
    Settle();
    CHECK(Hole() == 4);

    Tap("Par 3"); // To look at a score.
    Settle();
    REQUIRE(Hole() == 3);
    // Leaving through a tab and coming back must keep a hole that was chosen on purpose, although
    // hole 4 is the first open one.
    TapNode("LeadersTab");
    Settle();
    TapNode("ScoreTab");
    Settle();
    CHECK(Hole() == 3);

    // One key is enough: Owen's score is there already, so the hole is complete after Maja's.
    EnterHole({"5"}); // And to correct it.
    CHECK(Hole() == 4);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Whoever leaves the event during a round holds up nobody, and can still be scored")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}, {"Ida"}}, FrontNine);
    EnterHole({"5", "5", "5"});
    // Owen has a score on hole 1 only. From now on two keys complete a hole, since the keyboard
    // passes him over.
    Current->GetPlayer(Current->Groups[0]->Players[1].UserId)->HasLeft = true;
    for (int hole = 2; hole <= 9; ++hole) {
        CHECK(Hole() == hole);
        EnterHole({"5", "5"});
    }
    // His own tile still opens the keyboard for him.
    Tap(Row(1)->Find("Tile")->WorldRect().Center());
    TapNode("Key4");
    Settle();
    CHECK(Tile(1) == "4");
    TapNode("EndButton");
    // Nine holes less hole 1 and the one just entered leave seven.
    CHECK(Sees("Owen (7)")); // Who may be playing on.
    Tap("End round");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/scorecard/"); }));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Who opens score entry only after partners have scored finds the hole in play")
{
    Play(StrokePlayIndividual, {{"Maja"}});
    auto const round = Current->Rounds[0];
    // Owen gets a group of his own, so Maja's missing scores don't matter for the hole in play.
    auto const group = Game::GroupUtils::AddGroupToRound(*Current, round, /*ignoreEvent=*/true);
    auto const owen = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
    REQUIRE(Current->AddPlayer(
        round, owen, group, /*hcp=*/0, nullptr, 0, /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, 10010));
    // Score entry has to be closed while the scores arrive. Otherwise it would follow them, and
    // nothing would be found on opening.
    Open("/leaderboards/" + std::to_string(round->Id()));
    GameManager::SetCurrentGroupId(group->Id());
    GameManager::SetCurrentHole(1);
    // The current hole is still 1 when the page opens, and the three scored holes have to move it
    // to 4.
    for (int hole = 1; hole <= 3; ++hole)
        AddPar(*Current, owen->UserId, hole);
    Open("/enterscore/" + std::to_string(round->Id()));
    Settle();
    CHECK(Hole() == 4);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A page goes on with its group, although somebody came late or has gone home")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}, {"Priya"}});
    auto const par = [&](size_t player, int first, int last) {
        for (int hole = first; hole <= last; ++hole)
            AddPar(*Current, Current->Players[player]->UserId, hole);
    };
    par(0, 1, 1);
    par(1, 1, 1);
    Tap("Par 5");
    Settle();
    REQUIRE(Hole() == 2); // Priya has come: with her, hole 1 is the first without a score.
    SUBCASE("late") { par(2, 3, 4); }
    SUBCASE("home") { par(2, 1, 1); }
    // Priya now lacks holes 1 and 2 if she came late, or 2 to 4 if she went home. Either way hole
    // 5 is the first that nobody has played, and her gaps mustn't hold the page back.
    par(0, 2, 4);
    par(1, 2, 4);
    Settle();
    TapNode("LeadersTab");
    Settle();
    CHECK(Hole() == 5);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "The last hole leads to one that was forgotten, and never to one that has its scores")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    auto const roundId = Current->Rounds[0]->Id();
    // With Owen's row locked, his missing scores aren't expected from this phone and a single key
    // completes a hole.
    Services::Need<GameSession::GameService>().RoundConfigStore.Set(
        roundId, {.IsSpectating = false, .NotEditablePlayers = {Current->Players[1]->UserId}}); // Owen keeps his own.
    // The hole expected after the ninth: the forgotten one, or 9 itself if nothing is open.
    int next = 9;
    SUBCASE("") {}
    SUBCASE("") { next = 3; }
    for (int hole = 1; hole <= 8; ++hole) {
        if (hole != next)
            AddPar(*Current, Me, hole);
    }
    // The hole is changed while another tab is open, so that score entry takes it over when it
    // returns.
    TapNode("LeadersTab");
    Settle();
    GameManager::SetCurrentHole(9);
    TapNode("ScoreTab");
    Settle();
    EnterHole({"5"});
    CHECK(Hole() == next);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "In the end the page leads to the holes that were played before somebody was added")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    for (int hole = 1; hole <= 8; ++hole) {
        AddPar(*Current, Me, hole);
        // Owen joins on the third hole and lacks 1 and 2. The page may only lead back there once
        // the ninth is done.
        if (hole > 2)
            AddPar(*Current, Current->Players[1]->UserId, hole);
    }
    TapNode("LeadersTab");
    Settle();
    GameManager::SetCurrentHole(9);
    TapNode("ScoreTab");
    Settle();
    EnterHole({"5", "5"});
    CHECK(Hole() == 1);
    // Earlier holes without a score for the newcomer don't keep the round from being ended.
    CHECK(FindNode("EndButton"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A back nine goes from its last hole to its first")
{
    Play(StrokePlayIndividual, {{"Maja"}}, [](auto& round) {
        round.SetHolesType(Game::HolesType::Back9);
        // The group starts on the last hole of its nine, so the next one is 10 and not 1 or 19.
        round.SetStartHole(18);
    });
    REQUIRE(Hole() == 18);
    EnterHole({"4"});
    CHECK(Hole() == 10);
    CHECK(TextOf(Cell(0, 18)->Find("Strokes")) == "4");
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A withdrawn player has no row, and a partner shows the team's result")
{
    Play(4, {{"Maja"}, {"Owen"}});
    EnterHole({"4", "3"});
    Current->Groups[0]->Players[0].Status = "WD";
    // Assigning the status raises no event. The new name does, and makes the page read the group
    // again.
    Current->SetName("Sunday");
    Settle();
    REQUIRE(Row(0)->Parent()->ChildCount() == 1);
    // Owen's 3 on a par 4 is the team's result. It used to stand in Maja's row, which is gone, so
    // his has to take it over.
    CHECK(RowText(0, "ToPar") == "-1");
    CHECK(TextOf(Cell(0, 1)->Find("Strokes")) == "3");
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Who is scoring a round that is removed from the tournament is led out of it")
{
    Play(Game::GameFormat::StrokePlayIndividual, {{"Maja"}, {"Owen"}});
    Current->Rounds.front()->SetIsDeleted(true);
    CHECK(Sees("This round has been deleted"));
    CHECK(!OpenRoute().starts_with("/enterscore/"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Who has lost the group waits for the organiser of an event, and else finds players")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}});
    bool isEvent = false;
    SUBCASE("of an event") { isEvent = true; }
    SUBCASE("of friends") {}
    if (isEvent) {
        // With another creator and this type the user is a guest in an event, who has to wait for
        // the organiser.
        Current->CreatorId = Current->Players[1]->UserId;
        Current->TournamentType = "user";
    }
    GameManager::SetGame(Current, Current->Rounds.front(), /*group=*/nullptr, /*invokeEvents=*/true);
    CHECK(Sees(isEvent ? "No group yet" : "Nobody to score"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Who is removed from the tournament's players is told so, and led out of the round")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}});
    // The user mustn't be the creator here, as in an event that somebody else runs.
    Current->CreatorId = Current->Players[1]->UserId;
    Current->TournamentType = "user";
    SUBCASE("without a score") { Current->DeletePlayer(Me); }
    SUBCASE("with a score, which stays")
    {
        // A score makes a difference to the removal, since it stays in the game. The page has to
        // lead out all the same.
        AddPar(*Current, Me, 1);
        Current->DeletePlayer(Me);
    }
    SUBCASE("while looking at the results")
    {
        // Score entry isn't in front at the moment of the removal, so the message has to come on
        // the return to it.
        TapNode("LeadersTab");
        Settle();
        Current->DeletePlayer(Me);
        Settle();
        TapNode("ScoreTab");
    }
    CHECK(Sees("You are no longer playing"));
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Hidden results leave the rows without them")
{
    Play(StrokePlayIndividual, {{"Maja"}});
    // Set before the first score. A 6 on the par 4 would otherwise show a result over par.
    Services::Need<GameSession::GameService>().RoundConfigStore.Set(
        GameManager::CurrentRoundId(), {.HideScoreEntryResults = true, .IsSpectating = false});
    EnterHole({"6"});
    CHECK(RowText(0, "ToPar") == "");
}

TEST_CASE_FIXTURE(ScoreEntryTest, "The end of the round is offered once, and stays in the top bar")
{
    Play(StrokePlayIndividual, {{"Maja"}}, FrontNine);
    CHECK(FindNode("LeaveButton")); // Its day hasn't come.
    // Once there are scores, the button for leaving gives way to the one that minimises the round.
    AddPars(*Current, 8);
    Settle();
    CHECK(FindNode("MinimizeButton"));

    Drag({300, 1500}, {300, 300}, 30); // A refresh goes to the first open hole.
    // The rename sends an event without changing a score, to see that such an update keeps the
    // page on hole 9.
    Current->SetName("Sunday");
    Settle();
    REQUIRE(Hole() == 9);
    EnterHole({"4"});
    CHECK(Sees("All holes played"));

    SUBCASE("Ending")
    {
        Tap("End round");
        Settle();
        CHECK(OpenRoute().starts_with("/scorecard/" + std::to_string(Me) + "/"));
    }
    SUBCASE("Ending after a partner has chosen eighteen holes")
    {
        // The question is still open when the round grows, so its button is out of date. A tap
        // must lead to hole 10 and not end the round.
        Current->Rounds.front()->SetHolesType(Game::HolesType::Full18);
        Settle();
        Tap("End round");
        Settle();
        CHECK(OpenRoute().starts_with("/enterscore/"));
        CHECK(Hole() == 10);
    }
    SUBCASE("Going on")
    {
        Tap("Back");
        // Correcting the last hole completes the round a second time, but the question was
        // answered. The button in the top bar remains.
        EnterHole({"5"});
        CHECK(!Shows("All holes played"));
        CHECK(FindNode("EndButton"));
        CHECK(Hole() == 9);
    }
    SUBCASE("Playing on to eighteen")
    {
        Tap("Back");
        // More holes make the round incomplete again, so the question may come once more, though
        // not before the eighteenth.
        Current->Rounds.front()->SetHolesType(Game::HolesType::Full18); // Perhaps on another phone.
        Settle();
        REQUIRE(Hole() == 10);
        for (int hole = 10; hole <= 18; ++hole) {
            CHECK(!Shows("All holes played"));
            EnterHole({"4"});
        }
        CHECK(Sees("All holes played"));
    }
}

TEST_CASE_FIXTURE(
    ScoreEntryTest, "Who ends a round without the scores of somebody who has gone home reads whose are missing")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}, {"Priya"}}, FrontNine);
    for (int hole = 1; hole <= 8; ++hole) {
        for (auto const& player : Current->Players) {
            // Priya stops after five holes. The others go on to the eighth, so the page stands on
            // 9.
            if (hole <= 5 || player->FirstName != "Priya")
                AddPar(*Current, player->UserId, hole);
        }
    }
    Settle();
    REQUIRE(Hole() == 9);
    CHECK(!FindNode("EndButton"));
    EnterHole({"4", "5"});
    // The keyboard waits for Priya after the two scores, and going back closes it with her score
    // still missing.
    PressBack(); // Nothing for Priya.
    Settle();
    CHECK(!Shows("End round"));
    TapNode("EndButton");
    // Five of nine holes are scored, so four are missing.
    CHECK(Sees("Priya (4)"));
    Tap("End round");
    Settle();
    CHECK(OpenRoute().starts_with("/scorecard/"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "The last hole has its ad too, and the question about the end comes after it")
{
    bool showsAd = true;
    SUBCASE("with ads") {}
    SUBCASE("in a round without ads") { showsAd = false; }
    // Clears the country of the ad that belongs to the ninth hole, so that the request below can
    // get it.
    Server.Db().Execute("UPDATE Ads SET Country = '' WHERE Place = 'posthole9'");
    // The ad has to be loaded before the hole is finished, as it appears right after the last
    // score.
    REQUIRE(Await(Services::Need<Ads::AdManager>().RequestAndLoadAd(Ads::PostHoleUnit(9))));
    Play(StrokePlayIndividual, {{"Maja"}}, [&](auto& round) {
        FrontNine(round);
        round.GenericConfig.DisableAds = !showsAd;
    });
    AddPars(*Current, 8);
    Settle();
    Drag({300, 1500}, {300, 300}, 30);
    Current->SetName("Sunday");
    Settle();
    REQUIRE(Hole() == 9);

    TapNode("Rows/Row/Tile");
    TapNode("Key4");
    // A fixed time and not Settle, to look while the ad is still open: the question must be hidden
    // behind it, or be there already in a round without ads.
    Wait(1.5f);
    CHECK((FindNode("FullscreenAdObject") != nullptr) == showsAd);
    CHECK(Shows("All holes played") == !showsAd);
    SUBCASE("") {}
    SUBCASE("with the back key during the ad")
    {
        // Closing the ad with the back key must not swallow the question that follows it.
        if (showsAd)
            PressBack();
    }
    CHECK(Sees("All holes played"));
    CHECK_FALSE(FindNode("FullscreenAdObject"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A match that is decided early asks at once, without the server")
{
    Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    // After four holes Maja is 4 up with five to play, which is still open. The fifth makes it 5
    // up with four to play, and the question is due.
    for (int hole = 1; hole <= 5; ++hole) {
        CHECK(!Shows("The match is decided"));
        EnterHole({"4", "6"});
    }
    CHECK(Sees("The match is decided"));
    CHECK(Standings() == Strings{"Maja Falk: 5&4"});
}

TEST_CASE_FIXTURE(
    ScoreEntryTest, "Where one match of a group has stopped early, the page still leads on with the other")
{
    Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}, {"Elin"}, {"Gus"}}, FrontNine);
    for (int hole = 1; hole <= 5; ++hole)
        EnterHole({"4", "6", "5", "5"});
    Tap("Stop here");
    Settle();
    REQUIRE(Hole() == 6);
    Open("/leaderboards/" + std::to_string(Current->Rounds[0]->Id()));
    // Hole 6 gets scores from Elin and Gus alone. The pair that has stopped must not count as
    // missing there.
    for (size_t player : {2, 3}) // From another phone.
        AddPar(*Current, Current->Players[player]->UserId, 6);
    Open("/enterscore/" + std::to_string(Current->Rounds[0]->Id()));
    Settle();
    CHECK(Hole() == 7);
}

TEST_CASE_FIXTURE(
    ScoreEntryTest, "The page follows a group that has started on another hole, as a partner's phone says")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    REQUIRE(Hole() == 1);
    // The scores are in before the start hole changes, so that change has to lead the page past
    // hole 5.
    for (auto const& player : Current->Players)
        AddPar(*Current, player->UserId, 5);
    Current->Groups[0]->SetStartHole(5);
    Settle();
    CHECK(Hole() == 6);

    for (auto const& player : Current->Players)
        AddPar(*Current, player->UserId, 6);
    // The same has to hold when the page is opened anew and works out its hole from the start hole
    // and the scores.
    Open("/leaderboards/" + std::to_string(Current->Rounds[0]->Id()));
    Open("/enterscore/" + std::to_string(Current->Rounds[0]->Id()));
    Settle();
    CHECK(Hole() == 7);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Who enters only the own scores is asked, too, once the opponent's decide the match")
{
    Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    auto const opponent = Current->Players[1]->UserId;
    Services::Need<GameSession::GameService>().RoundConfigStore.Set(
        Current->Rounds[0]->Id(), {.NotEditablePlayers = {opponent}});
    for (int hole = 1; hole <= 5; ++hole) {
        CHECK(Hole() == hole);
        CHECK(!Shows("The match is decided"));
        // One under par against the opponent's par wins every hole. The opponent's score comes
        // last, so the question has to follow from a score that wasn't entered here.
        EnterHole({std::to_string(Pars[hole - 1] - 1)});
        AddPar(*Current, opponent, hole);
        Settle();
    }
    CHECK(Sees("The match is decided"));
}

TEST_CASE_FIXTURE(
    StoppedMatchTest, "A correction that opens a decided match again leads on to the holes that were left out")
{
    // Goes back by swipes, so it reaches only the current hole or an earlier one, and then
    // replaces Maja's score alone.
    auto const correct = [&](int hole, std::string const& score) {
        auto const name = Row(0)->Find("Names")->WorldRect().Center();
        while (Hole() > hole) {
            Drag(name, name + Stage::Vec2{170, 0}, 60);
            Settle();
        }
        EnterHole({score});
        Settle();
    };
    // A 5 still beats Owen's 6, so the match stays decided and the button remains.
    correct(4, "5");
    CHECK(Standings() == Strings{"Maja Falk: 5&4"});
    CHECK(FindNode("EndButton"));

    // A 7 loses to 6. Four holes won and one lost make 3 up with four to play, so the match is
    // open and hole 6 is next.
    correct(5, "7");
    CHECK(Standings() == Strings{"Maja Falk: 3 up"});
    CHECK(!FindNode("EndButton"));
    CHECK(Hole() == 6);
    // Another hole won makes 4 up with three to play, and the question comes a second time.
    EnterHole({"4", "6"});
    CHECK(Sees("The match is decided"));
    CHECK(Standings() == Strings{"Maja Falk: 4&3"});

    Tap("Stop here");
    Settle();
    REQUIRE(FindNode("EndButton"));
    // Par on hole 6 is 3 and beats Maja's 4. She is 2 up with three to play, and the match is open
    // once more.
    AddPar(*Current, Current->Players[1]->UserId, 6); // A partner's correction.
    Settle();
    CHECK(!FindNode("EndButton"));
    CHECK(Hole() == 7);
    // The question from before the correction is still on the screen. Its button has to check the
    // match again before it ends anything.
    Tap("End round"); // Offered before.
    CHECK(Sees("The match isn't decided"));
}

TEST_CASE_FIXTURE(StoppedMatchTest, "Holes that a match has left unplayed are to be played in another format")
{
    // In stroke play nothing is decided early, so the empty holes 6 to 9 count as open again.
    Current->SetFormatWithDefaultOptions(Current->Rounds.front(), /*primaryGame=*/true, StrokePlayIndividual);
    Settle();
    CHECK(!FindNode("EndButton"));
    CHECK(Hole() == 6);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Whoever plays on after a match was stopped or shared enters all holes as usual")
{
    Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    SUBCASE("stopped")
    {
        for (int hole = 1; hole <= 5; ++hole)
            EnterHole({"4", "6"});
        Tap("Stop here");
    }
    SUBCASE("shared")
    {
        // Four halved holes and one won leave Maja 1 up with four to play, so the match isn't
        // decided.
        for (int hole = 1; hole <= 5; ++hole)
            EnterHole({"4", hole < 5 ? "4" : "6"});
        // Called directly, because the match is still open and the page hasn't asked by itself.
        GameSession::GamePopups::TryEndGame();
        Tap("Share the holes");
        Settle();
        PressBack();
    }
    Tap("Back");
    Settle();
    REQUIRE(FindNode("EndButton"));
    // Holes 6 and 7 are played after the match was settled. From here the page has to go on as in
    // any round, without the button and without asking about the match again.
    EnterHole({"5", "5"});
    EnterHole({"5", "5"});
    CHECK(Hole() == 8);
    CHECK(!FindNode("EndButton"));
    CHECK(!Shows("The match is decided"));
    EnterHole({"5", "5"});
    EnterHole({"5", "5"});
    // All nine holes now have scores, so the usual question about the round comes instead.
    CHECK(Shows("All holes played"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "The result of a halved match can be chosen again")
{
    Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
    // Both play par without handicaps, so the match is all square with one hole left and there is
    // nothing to choose yet.
    AddPars(*Current, 8);
    Settle();
    CHECK(Standings() == Strings{"AS"});
    CHECK(!Shows("Choose result"));

    AddPars(*Current, 9);
    CHECK(Sees("Who won the match?"));
    // Going back leaves the match without a winner, so the page has to keep a way to ask again.
    PressBack();
    CHECK(Gone("Who won the match?"));
    Tap("Choose result");
    CHECK(Sees("Who won the match?"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A dismissed question about one match doesn't silence the next game")
{
    for (int game = 0; game < 2; ++game) {
        // The second pass starts another event in the same running app. What was dismissed in the
        // first must not carry over to it.
        Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}}, FrontNine);
        AddPars(*Current, 9);
        REQUIRE(Sees("Who won the match?"));
        PressBack();
        REQUIRE(Gone("Who won the match?"));
        Open("/notifications");
    }
}

TEST_CASE_FIXTURE(ScoreEntryTest, "The next hole's contest is announced, but not from the last hole to the first")
{
    Play(StrokePlayIndividual, {{"Maja"}}, [](auto& round) {
        // From hole 18 the group goes on to 1. The contest there is marked on the page, but no
        // window opens for the step from the last hole to the first.
        round.SetStartHole(18);
        round.Contests.LongestDrive = {1};
        round.Contests.ClosestToPin = {3};
    });
    EnterHole({"4"});
    REQUIRE(Hole() == 1);
    CHECK(!FindNode("Window/Sign"));
    CHECK(FindNode("Contest"));

    // Hole 2 is chosen by hand. Finishing it leads to hole 3, whose contest has to be announced.
    Tap("Par 5");
    EnterHole({"5"});
    CHECK(FindNode("Window/Sign"));
}

TEST_CASE_FIXTURE(ScoreEntryTest,
    "Each phone announces the next hole's contest once, when it goes on, unless somebody has played it already")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}}, [](auto& round) { round.Contests.ClosestToPin = {2}; });
    auto const owen = Current->Players[1]->UserId;
    TapNode("Rows/Row/Tile");
    TapNode("Key5");
    // Owen has no score yet, so the hole isn't complete and nothing may be announced.
    PressBack(); // Owen is still putting.
    Settle();
    CHECK(!FindNode("Window/Sign"));

    bool isPlayed = false;
    SUBCASE("with a score that is entered here")
    {
        Tap(Row(1)->Find("Tile")->WorldRect().Center());
        TapNode("Key5");
    }
    SUBCASE("with one from Owen's phone") { AddPar(*Current, owen, 1); }
    SUBCASE("with one from Owen's phone, while the results are open")
    {
        TapNode("LeadersTab");
        Settle();
        AddPar(*Current, owen, 1);
        Settle();
        TapNode("ScoreTab");
    }
    SUBCASE("after Owen")
    {
        isPlayed = true;
        // Hole 2 gets its score before hole 1 is complete. When the page goes on, somebody has
        // played the contest already and the window has to stay away.
        AddPar(*Current, owen, 2);
        AddPar(*Current, owen, 1);
    }
    Settle();
    CHECK(Hole() == 2);
    CHECK(bool(FindNode("Window/Sign")) != isPlayed);
    if (isPlayed)
        return;
    Tap("OK");
    // Correcting hole 1 leads to hole 2 a second time, and the window must not come again.
    Tap("Par 4");
    EnterHole({"6"}); // A correction.
    CHECK(Hole() == 2);
    CHECK(!FindNode("Window/Sign"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Who keeps the score of others reads that, and can play too if there is a free place")
{
    size_t others = 0;
    SUBCASE("free") { others = 1; }
    SUBCASE("full") { others = 4; }
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}, {"Priya"}, {"Jonas"}, {"Elin"}});
    Current->CreatorId = Current->Players[1]->UserId;
    auto const players = Current->GetPlayers();
    for (size_t player = 0; player < players.size(); ++player) {
        // Removes the user and everybody after the wanted number of others. With 1 only Owen
        // stays; with 4 all but the user do, and the group is full.
        if (player == 0 || player > others)
            Current->DeletePlayer(players[player]->UserId);
    }
    CHECK(Sees("You don't play in this group"));
    CHECK(Shows("Play too") == (others < 4));
    if (others == 4)
        return;
    // The button has to add the user to the round itself, not just close the message.
    Tap("Play too");
    CHECK(Gone("You don't play in this group"));
    CHECK(Current->HasPlayerInRound(Me, Current->Rounds[0]->Id()));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "The contest of a hole that isn't played any more isn't announced")
{
    Play(StrokePlayIndividual, {{"Maja"}}, [](auto& round) {
        FrontNine(round);
        round.SetStartHole(9);
        // Hole 10 follows 9 by number, but the round has only the front nine and goes on with hole
        // 1.
        round.Contests.ClosestToPin = {10};
    });
    EnterHole({"4"});
    REQUIRE(Hole() == 1);
    CHECK(!FindNode("Window/Sign"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A contest is announced after the question about a decided match, if play goes on")
{
    Play(MatchPlayIndividual, {{"Maja"}, {"Owen"}}, [](auto& round) {
        FrontNine(round);
        round.Contests.ClosestToPin = {6};
    });
    for (int hole = 1; hole <= 5; ++hole)
        EnterHole({"4", "6"});
    // The fifth hole decides the match and also leads to the contest on 6. The window has to wait
    // for the answer.
    REQUIRE(!FindNode("Window/Sign"));

    bool goesOn = false;
    SUBCASE("Going on") { goesOn = true; }
    SUBCASE("Stopping") {}
    Tap(Texts::ScriptLocalization::Get(goesOn ? "MatchPlayTieScript_3" : "MatchPlayTieScript_4"));
    Settle();
    CHECK(bool(FindNode("Window/Sign")) == goesOn);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A tap on a row right after the last score opens the next hole")
{
    Play(StrokePlayIndividual, {{"Maja"}});
    // The place is noted before the keyboard opens, as the second tap has to hit the same spot
    // while the page is still moving.
    auto const tile = FindNode("Rows/Row/Tile")->WorldRect().Center();
    Tap(tile);
    Settle();
    Tap(FindNode("Key5")->WorldRect().Center());
    // No Settle before this tap. It comes a moment after the last score, and must open the
    // keyboard for hole 2 and not for the finished hole.
    TapAgain(tile, 0.15f);
    CHECK(Sees("HOLE 2 | PAR 5"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Between presses score entry draws nothing")
{
    // Lets animations and their last frames pass, then counts the frames drawn during ten seconds.
    // Anything above 0 means that something keeps the scene busy.
    auto const framesAtRest = [&] {
        Settle();
        Wait(2);
        auto const before = GetScene().DrawnFrames();
        Wait(10);
        return GetScene().DrawnFrames() - before;
    };
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}, {"Priya"}, {"Jonas"}});
    CHECK(framesAtRest() == 0);
    TapNode("Rows/Row/Tile");
    CHECK(framesAtRest() == 0);
    // Four scores complete the hole, so the last pass also covers the rest after the change to
    // hole 2.
    for (int player = 0; player < 4; ++player) {
        TapNode("Key5");
        CHECK(framesAtRest() == 0);
    }
    CHECK(Hole() == 2);
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A link that is followed during the entry takes the keyboard and its question away")
{
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}});
    TapNode("Rows/Row/Tile");
    TapNode("Key5");
    TapNode("Key6");
    Tap("Par 4");
    TapNode("Rows/Row/Tile");
    // A hole in one on a par 4 is doubted, and the question stays unanswered when the link is
    // opened.
    TapNode("Key1");
    REQUIRE(Sees("wrong key"));
    Open("/notifications");
    Settle();
    REQUIRE(!FindNode("HoleInfo"));
    REQUIRE(!Shows("wrong key"));

    PressBack();
    Settle();
    // The 1 was never confirmed, so the first score has to remain.
    CHECK(Tile(0) == "5"); // An unanswered question isn't a declined one.
    TapNode("Rows/Row/Tile");
    CHECK(Sees("HOLE 1"));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A spectator is taken to the leaderboard, with fewer tabs")
{
    Play(StrokePlayIndividual, {{"Maja"}});
    CHECK(FindNode("SettingsTab"));
    CHECK(!FindNode("InfoTab"));

    GameManager::SetIsSpectating(true);
    Open("/enterscore/" + std::to_string(GameManager::CurrentRoundId()));
    CHECK(OpenRoute().starts_with("/leaderboards/"));
    // The leaderboard takes the place of score entry in the history. Otherwise the back key would
    // return to a page that sends spectators away again.
    CHECK(Shell::Router::History().Count() == 1);
    CHECK(!FindNode("ScoreTab"));
    CHECK(FindNode("InfoTab"));

    PressBack();
    CHECK(WaitUntil([] { return OpenRoute() == "/landingpage"; }));
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A round that can't be loaded shows no tabs, which would lead home without a word")
{
    Server.Disconnect();
    Open("/leaderboards/987654");
    CHECK(Sees("No connection"));
    // Without a game the tabs have nowhere to lead, so the message has to stand alone.
    CHECK(!FindNode("LeadersTab"));
    CHECK(Shell::AppCanvas::Instance()->GetStatusBar()->StatusBarColor() == Stage::Color::White());
}

TEST_CASE_FIXTURE(ScoreEntryTest, "Score entry that is closed while its game loads does nothing more")
{
    // Holds the answer back until the page is closed. When it arrives, it must not open anything
    // over the notifications.
    Server.Hold();
    Open("/enterscore/987654");
    Open("/notifications");
    Server.Release();
    Settle();
    CHECK(OpenRoute() == "/notifications");
}

TEST_CASE_FIXTURE(ScoreEntryTest, "A new golfer gets each hint once, on its hole")
{
    using namespace Shell;
    TriggersAPI::SetDeveloperTriggers();
    Play(StrokePlayIndividual, {{"Maja"}});
    CHECK(Sees("Tap a player's row"));
    // Showing the hint isn't enough to mark it as learnt; the golfer has to follow it first.
    CHECK(!TriggersAPI::HasTrigger(TriggerKeys::Scoring));
    TapNode("HintTarget");
    CHECK(Sees("HOLE 1"));
    PressBack();
    Settle();

    // Set after the round has begun, so hole 2 has both a contest window and a hint waiting.
    GameManager::CurrentRound()->Contests.ClosestToPin = {2};
    EnterHole({"4"});
    CHECK(Sees("Now comes a hole with a contest"));
    // Gives the swipe hint time to appear by mistake. It has to wait until the window is closed.
    Wait(3);
    CHECK(!Shows("Swipe sideways"));
    Tap("OK");
    CHECK(Sees("Swipe sideways"));
    GameManager::CurrentRound()->Contests = {};
    // The back key closes the hint and must not start leaving the round.
    PressBack();
    CHECK(Gone("Got it"));
    CHECK(!Shows("Leave the round?"));
    EnterHole({"5"});
    Wait(2);
    CHECK(!Shows("Got it"));

    EnterHole({"3"});
    CHECK(Sees("who is in the lead"));
    // Tapping the target of this hint really opens the leaderboard, so it works as the tab does.
    TapNode("HintTarget");
    CHECK(OpenRoute().starts_with("/leaderboards/"));

    // The statistics wait for the next round.
    Server.ChangeUser("nora.lindqvist", R"({"CollectPuttLengthStats":false})");
    // The phone has to fetch the changed user before the next round starts.
    RefreshUser();
    Play(StrokePlayIndividual, {{"Maja"}});
    PressBack();
    CHECK(Sees("how you have played this hole"));
}

TEST_CASE_FIXTURE(
    ScoreEntryTest, "Scoring goes on when the server takes the game, and after a restart without a network")
{
    Server.ChangeUser("nora.lindqvist",
        R"({"CollectStats":false,"CollectPenaltyStats":false,"CollectGreenMissStats":false,"CollectPuttLengthStats":false})");
    // With the statistics off, the two scores per hole are all that has to be entered.
    RefreshUser();
    Play(StrokePlayIndividual, {{"Maja"}, {"Owen"}});
    EnterHole({"5", "6"});
    // Ends the failure that Play has set up. Calling the connection's handler then makes the phone
    // send the game, and a round id above 0 shows that the server has taken it.
    Server.Restore();
    Api::Connection::OnBack()();
    REQUIRE(WaitUntil([] { return GameManager::CurrentRoundId() > 0; }));
    Settle();
    // Built with the new id, as it is needed again after the restart.
    auto const route = "/enterscore/" + std::to_string(GameManager::CurrentRoundId());
    Open("/notifications");
    PressBack(); // To the route with the round's former id.
    Settle();
    CHECK(Hole() == 2);

    Server.Disconnect();
    EnterHole({"6", "7"});
    // The scores of hole 2 were entered without a connection, so after the restart they can come
    // only from what the phone has stored.
    Restart();
    Settle();
    Open(route);
    Settle();
    REQUIRE(OpenRoute() == route);
    CHECK(Hole() == 3);
    // Row 1 is Owen. His scores from before and after the loss of the network both have to be
    // there.
    CHECK(TextOf(Cell(1, 1)->Find("Strokes")) == "6");
    CHECK(TextOf(Cell(1, 2)->Find("Strokes")) == "7");
}

TEST_CASE_FIXTURE(
    ScoreEntryTest, "The corner of a round's info page is a place for an ad, with Lark's logo while none is booked")
{
    Play(StrokePlayIndividual, {{"Maja"}});
    // The round's id is whatever follows the last slash of the score entry route.
    Open("/gameinfo/" + OpenRoute().substr(OpenRoute().rfind('/') + 1));
    REQUIRE(OpenRoute().starts_with("/gameinfo/"));
    Settle();
    CHECK(FindNode("Corner/Ad/Logo"));
}
