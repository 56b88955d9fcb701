/*
 * Follows the summary of a round from the last score to its place in the history, and the menus
 * that edit or delete it. The cases start a game with Start, write scores with Enter, and reach
 * the summary either by ending the round or by its route. Several change the game object directly
 * and then open the summary again, since it reads the game as it opens. The test server can fail,
 * hold or cut off single calls, which shows what the device fills in alone and what has to wait.
 * The last case checks the editing rights without any screen.
 */
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Links.h"
#include "Lark/Api/Connection.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Results/Model/PostGameEditRights.h"
#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Lark/Results/Screens/Summary/PostGameEditOverlay.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::GameSession;
using namespace Lark::Game::GameFormat;

namespace {

struct SummaryTest : RoundTest {
    // Starts the end of the game without waiting for it to finish, so the case can go on to use
    // the summary that this brings up.
    void EndRound()
    {
        TaskUtils::Forget(Results::RoundEnd::EndGame(Group()));
        Step();
    }

    void OpenSummary(int64_t subject)
    {
        Open(Format::Text("/roundsummaryview/{0}/{1}", Round()->Id(), subject));
        Settle();
    }

    // Of the open view, also where it is scrolled out of sight.
    std::string TextOf(std::string_view node, std::string_view child)
    {
        auto const view = FindNode("Column");
        REQUIRE(view);
        // FindDeep also reaches nodes that are switched off, so a text found here needn't be
        // visible. The REQUIREs stop the case before a null node is used.
        auto const found = view->FindDeep(node);
        REQUIRE(found);
        return found->Find(child)->GetComponent<Stage::Label>()->Text();
    }
};

}

TEST_CASE_FIXTURE(SummaryTest, "A finished round is summed up, joins the history and opens from there")
{
    Start(StrokePlayIndividual, 2);
    // Eighteen fives make the 90 that is looked for below, which beats the 108 of the guest.
    Enter(0, 1, 18, 5);
    Enter(1, 1, 18, 6);
    EndRound();
    CHECK(Sees("90"));
    CHECK(Group()->Status == "closed");
    Tap("See more");
    Tap("Continue");
    REQUIRE(WaitUntil([] { return OpenRoute() == "/landingpage"; }));

    Open(Format::Text("/profile/{0}/playedrounds/all", Me));
    Settle();
    Drag({540, 400}, {540, 1100}, /*frames=*/120); // Past the upcoming games.
    Tap("Saturday");
    CHECK(Sees("Position"));
    CHECK(TextOf("Gross", "Line/Value") == "90");
    // The place is set in bold by mark-up inside the label, so the tags are part of its text.
    CHECK(TextOf("Position", "Line/Value").find("<b>1</b>") != std::string::npos);

    Tap("Summary");
    CHECK(Sees("Strokes"));
    Tap("Continue");
    Tap("Edit");
    Tap("Delete round");
    Tap("Yes, remove this round");
    CHECK(Sees("Played rounds"));
    Settle();
    CHECK(!Shows("Saturday"));
}

TEST_CASE_FIXTURE(SummaryTest, "A link to the summary shows the round so far, and doesn't end it")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 2, 5);
    Open("corvelapp://legacyroundsummary");
    CHECK(Sees("Holes played"));
    Settle();
    CHECK(Group()->Status != "closed");
    Open("/enterscore/" + std::to_string(Round()->Id()));
    Settle();
    CHECK(FindNode("CurrentHole"));
    // Holes 1 and 2 have scores, so going back to scoring continues on hole 3.
    CHECK(GameManager::CurrentHole() == 3);
}

TEST_CASE_FIXTURE(SummaryTest, "Who sets up the next round before the last one is deleted stays there")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 18, 5);
    EndRound();
    REQUIRE(Sees("90"));
    Open("/landingpage");
    OpenSummary(Me);
    Tap("Edit");
    Tap("Delete round");
    // Keeps the deletion unanswered, so that the golfer can begin another game while it is still
    // under way.
    Server.Hold("DELETE game/*");
    Tap("Yes, remove this round");
    REQUIRE(WaitUntil([&] { return Server.Count("DELETE game/*") == 1; }));
    Open("/coursesetup/wizard");
    // Current is still the deleted game's object, so a different one in the manager means that the
    // new setup has begun.
    REQUIRE(WaitUntil([&] { return GameManager::CurrentRound() && GameManager::Current() != Current; }));
    auto const next = GameManager::Current();
    // The answer arrives late on purpose. It must neither leave the setup nor put another game in
    // place of the new one.
    Server.Release("DELETE game/*");
    Settle();
    CHECK(OpenRoute() == "/coursesetup/wizard");
    CHECK(GameManager::Current() == next);
}

TEST_CASE_FIXTURE(SummaryTest, "A round that ended on its first hole counts one hole from the start")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 1, 5);
    EndRound();
    REQUIRE(Sees("Holes played"));
    CHECK(TextOf("Holes", "Value") == "1");
}

TEST_CASE_FIXTURE(SummaryTest, "A summary doesn't say again what the round's name says")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 9, 5);
    auto const course = Current->GetCourseByRoundId(Round()->Id());
    // Renames the game and opens its summary anew, then returns the texts of the head for
    // comparison.
    auto const open = [&](std::string const& name) {
        Current->SetName(name);
        OpenSummary(Me);
        return Results::BoardTest::TextsOf(FindNode("RoundInfo"));
    };
    auto const plain = open("Saturday");
    auto const date = Results::BoardTest::TextsOf(FindNode("RoundInfo/Date"));
    // An empty date would be found in every text, and the check below would then fail for the
    // wrong reason.
    REQUIRE(!date.empty());
    CHECK(plain.starts_with(course->ClubName + "|"));
    // Goes elsewhere first, so that the summary is opened again and not merely kept with the
    // former name.
    Open("/landingpage");
    CHECK(open("Game " + date).find(date) == std::string::npos);
    Open("/landingpage");
    CHECK(open(course->ClubName).find(course->ClubName + "|") == std::string::npos);
}

TEST_CASE_FIXTURE(SummaryTest, "Without a network the summary after a round is filled from the device")
{
    Start(StrokePlayIndividual, 1);
    Server.Disconnect();
    // Seventeen fours and a one make 68 + 1 = 69, and the one on the last hole is the hole in one.
    Enter(0, 1, 17, 4);
    Enter(0, 18, 18, 1);
    EndRound();
    CHECK(Sees("69"));
    CHECK(TextOf("HoleInOne", "Count") == "1");
    CHECK_FALSE(FindNode("Best")); // Only the server knows the rounds before.
    PressBack();
    CHECK(WaitUntil([] { return OpenRoute() == "/landingpage"; }));
}

TEST_CASE_FIXTURE(SummaryTest, "The summary gains the server's figures when the round reaches it, and stays in place")
{
    Start(StrokePlayIndividual, 1);
    Server.Disconnect();
    Enter(0, 1, 18, 5);
    EndRound();
    CHECK(Sees("90"));
    Tap("See more");
    CHECK(Sees("Continue"));
    Settle();
    // Held across the sync, so the checks below also show that the open summary was filled in
    // place and not replaced by another.
    auto const cards = FindNode("Column")->FindDeep("CardPages");
    CHECK(!cards->Find("Eclectic")->IsSelfActive());

    Server.Restore();
    // Sends the scores that were entered offline, after which the server can supply what the
    // device lacked.
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    Settle();
    CHECK(cards->Find("Eclectic")->IsSelfActive());
    CHECK(Shows("Continue"));
    // The position grows towards the top of the page, so a value below a half means that the
    // golfer is still further down, where "See more" led.
    CHECK(FindNode("Scroll")->GetComponent<Stage::ScrollView>()->VerticalPosition() < 0.5f);
}

TEST_CASE_FIXTURE(SummaryTest, "The summary after a round scrolls also when the finger comes down on a pager")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 18, 5);
    EndRound();
    CHECK(Sees("90"));
    Settle();
    auto const column = FindNode("Column");
    auto const scroll = FindNode("Scroll")->GetComponent<Stage::ScrollView>();
    for (auto const* const name : {"Pager", "CardPager"}) {
        auto const pager = column->FindDeep(name);
        // Shifts the column until the middle of the pager lies at height 800, where the finger
        // comes down. A pager at 300, for example, moves by 800 - 300 = 500.
        column->SetAnchoredY(column->AnchoredPosition().Y + 800 - pager->WorldRect().Center().Y);
        Settle();
        float const before = scroll->VerticalPosition();
        // Moves straight down across a control that itself takes sideways drags, and the page has
        // to follow.
        Drag({540, 800}, {540, 500});
        Settle();
        CHECK_MESSAGE(scroll->VerticalPosition() > before + 0.05f, name);
    }
}

TEST_CASE_FIXTURE(SummaryTest, "An organiser's site opens only if it is a web address")
{
    Start(StrokePlayIndividual, 1);
    Server.Disconnect();
    Current->TournamentType = "org";
    for (auto const* const link : {"file:///etc/passwd", "lark://logout", "javascript:alert('https://')"}) {
        Current->Links.Site = link;
        OpenSummary(Me);
        // Shows that the rest of the summary is there, so that the missing button says something
        // about the link.
        CHECK(FindNode("Leaders"));
        CHECK_MESSAGE(!FindNode("Site"), link);
        // Leaves the summary, so that the next link is read when it opens again.
        Open("/notifications");
    }

    Current->Links.Site = "https://open.example.org";
    OpenSummary(Me);
    TapNode("Site");
    // Compares the whole list, so one tap must have opened exactly this one address.
    CHECK(Phone<Device::SimulatedLinks>().Opened == std::vector<std::string>{"https://open.example.org"});
}

TEST_CASE_FIXTURE(SummaryTest, "A round that was broken off shows its holes in place of strokes")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 7, 6);
    EndRound();
    CHECK(Sees("Holes played"));
    Settle();
    CHECK(TextOf("Holes", "Value") == "7");
    // Seven sixes are over par for those holes alone, so the figure counts only the part that was
    // played.
    CHECK(TextOf("PartOfRound", "ToPar/Value").starts_with("+"));
}

TEST_CASE_FIXTURE(SummaryTest, "The summary shows each subject's card, also without a network")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 18, 5);
    Enter(1, 1, 18, 6);
    // Cut off after the scores are entered and before the first summary, so both cards come from
    // the device.
    Server.Disconnect();
    OpenSummary(Me);
    CHECK(TextOf("CardScore", "Value") == "90");
    CHECK(Shows("Summary"));

    OpenSummary(Ids[1]);
    CHECK(TextOf("CardScore", "Value") == "108");
    CHECK(TextOf("CardSlope", "Value") != "-");
    // The word appears on the golfer's own summary but not on the guest's.
    CHECK(!Shows("Summary"));

    // The same subject shows at once, another fades in.
    auto const content = FindNode("Column")->GetComponent<Stage::CanvasGroup>();
    // The order matters: the guest was shown last, so the guest comes first and at once, and then
    // the golfer as a change. Open is used without Settle, because the fade would otherwise be
    // over before the opacity is read.
    for (auto const subject : {Ids[1], Me}) {
        Open("/notifications");
        Open(Format::Text("/roundsummaryview/{0}/{1}", Round()->Id(), subject));
        CHECK((content->Alpha() == 1) == (subject != Me));
    }
}

TEST_CASE_FIXTURE(SummaryTest, "The summary of a golfer without a score claims no place and no result against par")
{
    Start(StrokePlayIndividual, 2);
    // With handicaps in use a result against par could be worked out even for a golfer without
    // scores, and it must not be shown.
    Round()->PrimaryConfig.UseHandicaps = true;
    Enter(0, 1, 18, 5);
    OpenSummary(Ids[1]);
    CHECK(TextOf("Position", "Line/Value") == "-");
    CHECK(!FindNode("Scores/ToPar"));
    OpenSummary(Me);
    CHECK(FindNode("Scores/ToPar"));
}

TEST_CASE_FIXTURE(SummaryTest, "The rows that a summary leaves over don't turn up in the list of friends")
{
    Start(StrokePlayIndividual, 2);
    OpenSummary(Me);
    auto const rows = FindNode("Column")->FindDeep("PlayerRows");
    REQUIRE(rows->ChildCount() == 2);
    // The handle keeps hold of the row after it goes back to the pool, so that its parent can
    // still be asked for at the end.
    Handle<Stage::Node> const row(rows->Child(1));
    Stage::PoolingSystem::ReleaseChildren(rows); // As for the next summary.

    Open(Format::Text("/profile/{0}/community/full/friends", Me));
    REQUIRE(Sees("Henrik Sandell"));
    // A row without a parent is still unused, so the list of friends was built without it.
    CHECK(row->Parent() == nullptr);
}

TEST_CASE_FIXTURE(SummaryTest, "The summary says when the server fails its statistics, and keeps the card")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 18, 5);
    // Only the statistics fail. The golfer gets a message, and the card, which doesn't depend on
    // them, stays.
    Server.Fail("GET round/*/stats");
    OpenSummary(Me);
    Tap("OK");
    CHECK(TextOf("CardScore", "Value") == "90");
    CHECK(!FindNode("Column")->FindDeep("Statistics")->IsSelfActive());
}

TEST_CASE_FIXTURE(
    SummaryTest, "Behind a login page the statistics of a summary wait for the network, and nobody is asked")
{
    Start(StrokePlayIndividual, 1);
    Enter(0, 1, 18, 5);
    // The call is answered with status 200, but not with statistics, so the status alone can't
    // tell that the network is blocked.
    Server.Intercept("GET round/*/stats", 200);
    OpenSummary(Me);
    CHECK_FALSE(Shows("OK"));
    Server.Restore();
    // Raises the event that the connection is back, on which the waiting statistics are fetched
    // without a tap.
    Api::Connection::OnBack()();
    CHECK(WaitUntil([&] { return FindNode("Column")->FindDeep("Statistics")->IsSelfActive(); }));
}

TEST_CASE_FIXTURE(SummaryTest, "The summary of a match has its result and both sides")
{
    Start(MatchPlayIndividual, 2);
    Enter(0, 1, 9, 4);
    OpenSummary(Me);
    // Only one side has scores so far, so no hole is decided and there is no result.
    CHECK(TextOf("MatchPlay", "Line/Value") == "-");
    Enter(1, 1, 9, 5);
    // Nine up with nine to play can still be caught, so there is no winner while the game runs.
    // Once the game is completed, the same scores name one.
    for (bool const isOver : {false, true}) {
        Current->IsCompleted = isOver;
        OpenSummary(Me);
        CHECK(TextOf("MatchPlay", "Title") == (isOver ? "Nora won" : "Result"));
    }
    // Opens the game again, so that the win below follows from the holes alone: ten up after hole
    // 10 with eight left gives 10&8.
    Current->IsCompleted = false;
    Enter(0, 10, 10, 4);
    Enter(1, 10, 10, 5);
    OpenSummary(Me);
    CHECK(TextOf("MatchPlay", "Title") == "Nora won");
    CHECK(TextOf("MatchPlay", "Line/Value") == "10&8");
    CHECK(FindNode("MatchCard"));
    CHECK(!FindNode("StrokeCard"));

    Open("/template/UI/Developers/SpecimenResults"); // With the card to share.
    CHECK(Sees("10&8"));
    CHECK(FindNode("SharedMatch/MatchCard/Back"));
    // The shared card has to name the tee that the round was set up with, so the expected name is
    // taken from the course.
    auto const tee = Current->GetCourseByRoundId(Round()->Id())->GetTeeboxById(Round()->DefaultTeeboxId().Men);
    CHECK(FindNode("TeeName")->GetComponent<Stage::Label>()->Text() == tee.Name);
}

TEST_CASE_FIXTURE(SummaryTest, "A team's summary has the team's card and its members")
{
    Start(StrokePlayScramble2Man, 2);
    auto const team = Current->GetTeamByUserId(Me);
    // Makes the team the one that Enter writes for at index 0, since in a scramble the score
    // belongs to the team and not to its players.
    Ids = {team->Id};
    Enter(0, 1, 18, 4);
    OpenSummary(team->Id);
    CHECK(TextOf("CardScore", "Value") == "72");
    // The comma separates the names of the members.
    CHECK(TextOf("Subject", "Node/SubjectDetails").find(',') != std::string::npos);
    CHECK(!FindNode("CourseInfo"));
}

TEST_CASE_FIXTURE(SummaryTest, "The summary of a round that can't be loaded says so")
{
    Open(Format::Text("/roundsummaryview/999999/{0}", Me));
    CHECK(Sees("It may have been deleted"));
    CHECK(FindNode("RetryButton"));
}

TEST_CASE_FIXTURE(SummaryTest, "Editing begins with a choice in the menu, not with opening it")
{
    Start(StrokePlayIndividual, 1);
    OpenSummary(Me);
    Tap("Edit");
    Settle();
    PressBack();
    Settle();
    // Opening the menu and going back must leave no editing state behind.
    CHECK(!GameManager::IsEditing());

    Tap("Edit");
    Tap("Scores and stat");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/editscores/"); }));
    CHECK(GameManager::IsEditing());
}

TEST_CASE_FIXTURE(SummaryTest, "The menu tells who may not delete a round why")
{
    Start(StrokePlayIndividual, 2);
    OpenSummary(Me);
    // Changed after the summary has opened, so the menu has to check who the creator is when it is
    // used.
    Current->CreatorId = Ids[1];
    Tap("Edit");
    Tap("Delete round");
    CHECK(Sees("Only game creator Guest 1"));
}

TEST_CASE_FIXTURE(
    SummaryTest, "Who deletes a round from its summary decides whether friends keep it, but not for guests")
{
    char const* question = "It will be gone forever";
    Start(StrokePlayIndividual, 2);
    SUBCASE("with a guest") {}
    SUBCASE("with a friend")
    {
        // Turns the guest into a player with an account, for whom the round could be kept, and so
        // the question becomes a different one.
        Current->GetPlayer(Ids[1])->IsTemporary = false;
        question = "Delete the entire round";
    }
    OpenSummary(Me);
    Tap("Edit");
    Tap("Delete round");
    CHECK(Sees(question));
}

TEST_CASE_FIXTURE(SummaryTest, "The edit sheet opens the settings for the creator, and tells anybody else why not")
{
    Start(StrokePlayIndividual, 2);
    OpenSummary(Me);
    Current->CreatorId = Ids[1];
    Results::PostGameEditOverlay::Open(Current, Round());
    Settle();
    CHECK(Shows("Only game creator Guest 1"));
    // Taps the entry by its position although it is barred, and neither editing nor another page
    // may follow.
    Tap(FindNode("EditGame")->WorldRect().Center());
    PressBack();
    CHECK(Gone("Only game creator"));
    CHECK(!GameManager::IsEditing());

    Current->CreatorId = Me;
    Results::PostGameEditOverlay::Open(Current, Round());
    // The reason is shown only to those who are turned away, so it must be gone for the creator.
    CHECK(!FindNode("WhyNot"));
    TapNode("EditGame");
    CHECK(WaitUntil([] { return OpenRoute() == "/coursesetup/closedgame"; }));
    CHECK(GameManager::IsEditing());
}

TEST_CASE("Who may edit a closed round")
{
    using enum Results::PostGameEditRights::Reason;
    struct Case {
        std::string Type;
        int Year;
        bool IsCreator;
        // In this order: may edit the scores, may edit the game, may delete it.
        std::array<bool, 3> ScoresGameDelete;
        Results::PostGameEditRights::Reason WhyNot;
    };
    // Age takes the editing of a plain game from its creator but not the deletion, and in a "user"
    // tournament only the scores are closed. For others CreatorOnly comes before TooOld, as the
    // row for 2020 shows.
    for (auto const& expected : std::vector<Case>{{"", 2021, true, {true, true, true}, None},
             {"", 2021, false, {true, false, false}, CreatorOnly}, {"", 2020, true, {false, false, true}, TooOld},
             {"", 2020, false, {false, false, false}, CreatorOnly}, {"user", 2020, true, {false, true, true}, TooOld},
             {"org", 2024, true, {false, true, true}, Organizer}}) {
        CAPTURE(expected.Type);
        CAPTURE(expected.Year);
        DateTime const start(expected.Year, 6, 1);
        Game::GameEvent game(1, "Game", /*creatorId=*/7, "WHS", start);
        game.TournamentType = expected.Type;
        if (expected.Type == "user")
            game.RoundTemplate = std::make_shared<Game::RoundTemplate>();
        auto const round = game.AddRound(2, start, *Game::GameFixture::MakeCourse(1001), /*ignoreEvent=*/true);
        // The creator is user 7, and 8 stands for anybody else.
        auto const rights = Results::PostGameEditRights::For(game, round, expected.IsCreator ? 7 : 8);
        CHECK(std::array{rights.CanEditScores, rights.CanEditGame, rights.CanDelete} == expected.ScoresGameDelete);
        CHECK(rights.WhyNot == expected.WhyNot);
    }

    // Once its organiser has ended it for all.
    Game::GameEvent game(1, "Game", /*creatorId=*/7, "WHS", DateTime(2024, 6, 1));
    auto const round = game.AddRound(2, game.StartTime(), *Game::GameFixture::MakeCourse(1001), /*ignoreEvent=*/true);
    game.TournamentType = "user";
    game.RoundTemplate = std::make_shared<Game::RoundTemplate>();
    // The same tournament as a recent one, now completed: its creator may still correct scores,
    // while user 8 is refused with Ended and not with CreatorOnly.
    round->IsCompleted = true;
    CHECK(Results::PostGameEditRights::For(game, round, 7).CanEditScores);
    CHECK_FALSE(Results::PostGameEditRights::For(game, round, 8).CanEditScores);
    CHECK(Results::PostGameEditRights::For(game, round, 8).WhyNot == Ended);
}
