/*
 * Runs the overlay that sets up a round, both for new rounds and for ones already in the game. A
 * new round goes through date, course, formats and summary, and is held on the phone until the
 * last Next or until a step needs the server. Checks therefore compare two copies: the game in
 * memory and the one OnServer loads. Server.Disconnect with a pattern makes just the sending of
 * the game fail, while loading it still works.
 */
#include "Lark/Tournaments/RoundConfigTest.h"

#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfig.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

using namespace Lark;
using namespace Lark::Tournaments;
using namespace Lark::Game::GameFormat;
using enum RoundConfigPage;
namespace GameManager = GameSession::GameManager;

namespace {

struct TournamentRoundTest : RoundConfigTest {
    void OpenNewRound(RoundConfigOptions options = {})
    {
        // The round has to exist first, as the overlay works on the current round; IsNewRound then
        // marks it as one that can still be discarded.
        REQUIRE(!Await(UserTournamentUtils::CreateRoundFromTemplate(GameManager::Current())));
        options.IsNewRound = true;
        MultiroundRoundConfig::Open(Date, options);
        Settle();
    }
};

struct GuestTest : RoundConfigTest {
    // Signs in as a user who didn't create the tournament and so can't edit it.
    GuestTest() : RoundConfigTest("henrik.sandell") {}
};

}

TEST_CASE_FIXTURE(TournamentRoundTest, "A tournament's first round goes through its pages and is sent only at the end")
{
    MakeTournament(StablefordIndividual, 4, /*roundCount=*/0);
    int closeCount = 0;
    OpenNewRound({.OnClose = [&] { ++closeCount; }});
    CHECK(Shows("New round"));
    // With no earlier round in the tournament, the first page offers no way back.
    CHECK(!FindNode("PreviousPage"));
    Next();
    CHECK(Shows("Change course"));
    Next();
    PickClosestToPin();
    Next();
    CHECK(Shows("Summary"));
    CHECK(!Shows("No contests"));
    CHECK(!FindNode("CancelRound"));

    // A page opened from the summary returns to it by either button, instead of going on to the
    // page that would come next.
    for (auto const* const wayBack : {"PreviousPage", "NextPage"}) {
        Press("DateSummary");
        CHECK(Shows("Start date"));
        Press(wayBack);
        CHECK(Shows("Summary"));
    }
    CHECK(OnServer()->Rounds.empty());

    // The failed attempt must leave the sheet open with the round intact, so that the next press
    // can send it again.
    Server.Disconnect("PATCH game/*");
    Next();
    DismissError();
    CHECK(IsSheetOpen());
    Server.Restore();
    Next();
    CHECK(!IsSheetOpen());
    // OnClose runs for the closing alone, not for the attempt that failed.
    CHECK(closeCount == 1);
    auto const stored = OnServer();
    REQUIRE(stored->Rounds.size() == 1);
    CHECK(stored->Rounds[0]->Contests.ClosestToPin.size() == 1);
    CHECK(stored->Groups.size() == 1); // Not one for each attempt.
}

TEST_CASE_FIXTURE(TournamentRoundTest, "Cancelling a new round removes only that one")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    SUBCASE("when another one is unsent")
    {
        // The connection is cut before the first of the two rounds is made, so both are unsent and
        // cancelling has to tell them apart.
        Server.Disconnect("PATCH game/*");
        REQUIRE(!Await(UserTournamentUtils::CreateRoundFromTemplate(game)));
        auto const unsent = Round();
        OpenNewRound();
        Press("PreviousPage");
        Tap("Discard");
        CHECK(!IsSheetOpen());
        // The tournament's own round and the earlier unsent one remain.
        CHECK(game->Rounds.size() == 2);
        CHECK(game->GetRoundById(unsent->Id()));
    }
    SUBCASE("when its starting hole has taken it to the server")
    {
        OpenNewRound();
        Next();
        // Index 4 is hole 5, which also marks the new round for the check at the end. Setting it
        // sends the round, so the server has two rounds before the set-up is done.
        PickStartingHole(4);
        CHECK(OnServer()->Rounds.size() == 2);
        Next(2);
        CHECK(Shows("Starting hole: 5"));
        Press("CancelRound");
        Tap("Discard");
        CHECK(!IsSheetOpen());
        auto const stored = OnServer();
        // The server may go on listing a cancelled round, but then as deleted. The other round
        // must not be touched.
        for (auto const& round : stored->Rounds)
            CHECK(round->IsDeleted() == (round->StartHole() == 5));
    }
}

TEST_CASE_FIXTURE(TournamentRoundTest, "A new round isn't added when Lark ends before its set-up")
{
    // Taken before the restart, after which OnServer can't rely on a current game.
    auto const gameId = MakeTournament(StablefordIndividual, 4)->Id();
    OpenNewRound();
    Next(2);
    PickClosestToPin();
    Restart();
    Settle();
    CHECK(OnServer(gameId)->Rounds.size() == 1);
}

TEST_CASE_FIXTURE(TournamentRoundTest, "A round that moves to a course of nine holes is played on these")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    auto& catalogue = Services::Need<Courses::CourseAPI>();
    auto const moveTo = [&](std::string const& holes) {
        // The catalogue keeps the number of holes as text, hence the string. It must list a course
        // of each kind asked for.
        auto const found = std::ranges::find(catalogue.GetCourseList(), holes, &Courses::Course::Holes);
        REQUIRE(!game->SetCourse(Round(), Await(catalogue.FetchById((*found)->CourseId)).Value()));
        Settle();
    };
    MultiroundRoundConfig::Open(Course);
    Settle();
    moveTo("9");
    CHECK(Shows("Front 9"));
    Next();
    CHECK(OnServer()->Rounds[0]->HolesType() == Game::HolesType::Front9);
    CHECK(!HasLogged("The course has no hole"));

    MultiroundRoundConfig::Open(Course);
    Press("HolesField");
    Press("Full18");
    Tap("Confirm");
    Settle();
    // Full18 was picked and confirmed, but a course of nine holes can't give it, so the round
    // stays on the front nine.
    CHECK(Round()->HolesType() == Game::HolesType::Front9);
    moveTo("18");
    // The longer course brings back the full round without a further choice.
    CHECK(Round()->HolesType() == Game::HolesType::Full18);
}

TEST_CASE_FIXTURE(
    TournamentRoundTest, "A played round moves to another course only after a question that names what goes")
{
    auto const game = Load("Order of Merit");
    auto const played = game->Rounds[0]->CourseId();
    // Keeping comes first because it leaves the round on the course it was played on, so the
    // second pass meets the same question.
    for (bool const stays : {true, false}) {
        Open("/selectcourse");
        Settle();
        Tap("Lilla banan"); // It has nine holes.
        Settle();
        // The new course ends at hole 9, so the scores of the last nine holes are the ones that
        // would go.
        CHECK(Sees("Scores on hole 10–18"));
        Tap(stays ? "Keep it" : "Confirm");
        Settle();
        CHECK((Round()->CourseId() == played) == stays);
        CHECK(Round()->HolesType() == (stays ? Game::HolesType::Full18 : Game::HolesType::Front9));
    }
}

TEST_CASE_FIXTURE(
    TournamentRoundTest, "An answer of the server keeps the side game's settings as they are being edited")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    game->SetFormatWithDefaultOptions(Round(), /*primaryGame=*/false, StrokePlayIndividual);
    MultiroundRoundConfig::Open(GameFormats);
    Press("SideCard/EditButton");
    Press("Handicaps/Switch");
    // A refresh while the page is open could overwrite the switch with the stored value.
    REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    Settle();
    // The page still shows handicaps as off, without a percentage, while the round itself keeps
    // them on until Done.
    CHECK(!FindNode("Percentage"));
    CHECK(Round()->SecondaryConfig.UseHandicaps);

    bool isKept = true;
    SUBCASE("Done") { Next(); }
    SUBCASE("Cancel")
    {
        isKept = false;
        Press("CancelRound");
        Tap("Discard");
        Settle();
    }
    Next();
    CHECK(!IsSheetOpen());
    auto const stored = OnServer()->Rounds.front();
    // Done stores the handicaps as off and Discard leaves them on, so the stored value is the
    // opposite of isKept. The main game keeps its handicaps in both cases.
    CHECK(stored->SecondaryConfig.UseHandicaps != isKept);
    CHECK(stored->PrimaryConfig.UseHandicaps);
}

TEST_CASE_FIXTURE(TournamentRoundTest, "A contest's hole is sent like any edit, and a Done that fails says so")
{
    MakeTournament(StablefordIndividual, 4);
    MultiroundRoundConfig::Open(GameFormats);
    Press("EditContests");
    PickClosestToPin();
    // This round is already in the game, so the contest is sent without waiting for Done, unlike
    // in a new round.
    CHECK(OnServer()->Rounds.front()->Contests.HasContests());
    Server.Disconnect("PATCH game/*");
    Next();
    DismissError();
    CHECK(FindNode("EditContests"));
}

TEST_CASE_FIXTURE(GuestTest, "Who can't edit reads the template's formats, also after a change of the game")
{
    auto const game = Load("Order of Merit");
    REQUIRE(!game->IsCreator(Me));
    // The round gets a format of its own, so that a page reading the round instead of the template
    // would show it.
    game->Rounds.front()->PrimaryConfig = Game::GameFormatSettings::GetDefaultConfig(StrokePlayRudev);
    MultiroundRoundConfig::Open(GameFormats, {.UseTemplate = true});
    // Raised by hand to make the open page refresh, which must not turn it from the template to
    // the round.
    GameManager::OnGameChanged()(game, Round(), nullptr);
    Settle();
    CHECK(!Shows("Erase"));
    CHECK(!FindNode("NextPage"));
    Press("PrimaryCard/EditButton");
    CHECK(FindNode("About"));
    // The first press leaves the format's card, the second closes the sheet.
    Press("PreviousPage");
    Press("PreviousPage");
    CHECK(!IsSheetOpen());
    CHECK(Server.Count("PATCH game/*") == 0);
}

TEST_CASE_FIXTURE(TournamentRoundTest, "The course page shows the game's own names when the catalogue fails")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    auto const course = game->GetCourseByRoundId(Round()->Id());
    course->Id = 987654;
    course->Name = "<b>Old Links";
    // Course and round need the same new id, or the game could no longer find the course of its
    // round.
    Round()->SetCourseId(course->Id);
    MultiroundRoundConfig::Open(Course);
    Settle();
    CHECK(Shows("<b>Old Links"));
    CHECK(!FindNode("CoursePage/Distance"));
}

TEST_CASE_FIXTURE(TournamentRoundTest, "The back nine start at the tenth, and the back key closes a picker alone")
{
    MakeTournament(StablefordIndividual, 4);
    MultiroundRoundConfig::Open(Course);
    Press("HolesField");
    // The key has to be used up by the picker; if it also reached the sheet, the set-up would end
    // here.
    PressBack();
    CHECK(Gone("Confirm"));
    REQUIRE(IsSheetOpen());

    Press("HolesField");
    Press("Back9");
    Tap("Confirm");
    Settle();
    PickStartingHole(2);
    // Index 0 is hole 10 on the back nine, so index 2 is hole 12.
    CHECK(OnServer()->Rounds.front()->StartHole() == 12);
}

TEST_CASE_FIXTURE(TournamentRoundTest, "Half a round stays on the phone, also while another game is open")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    Open("/multiround/landingpage");
    Settle();
    OpenNewRound();
    Next();
    // Losing and regaining focus gives the app an occasion to sync. The server must still have the
    // one round the tournament began with.
    auto const isHeldBack = [&] {
        SetFocus(false);
        SetFocus(true);
        Settle();
        return OnServer(game->Id())->Rounds.size() == 1;
    };
    CHECK(isHeldBack());
    Open("corvelapp://multiround/landingpage/" + std::to_string(IdOf("Order of Merit")));
    Settle();
    // Held back has to apply to a game that is no longer the current one, so the id is passed to
    // OnServer.
    REQUIRE(GameManager::Current()->Id() != game->Id());
    CHECK(isHeldBack());

    SUBCASE("Back again")
    {
        PressBack();
        CHECK(IsSheetOpen());
        CHECK(isHeldBack());
        // The overlay comes back on the course page, so three presses lead through formats and
        // summary to the end.
        Next(3);
        CHECK(!IsSheetOpen());
        CHECK(OnServer(game->Id())->Rounds.size() == 2);
    }
    SUBCASE("Never again")
    {
        // With the history gone no way leads back to the overlay, so the unfinished round is
        // dropped from the game too.
        Shell::Router::History().Clear(/*keepLatest=*/false);
        Open("/landingpage");
        Settle();
        CHECK(game->Rounds.size() == 1);
        CHECK(isHeldBack());
    }
}

TEST_CASE_FIXTURE(TournamentRoundTest, "The overlay hides while a course is picked, and ends with the view below it")
{
    auto const game = MakeTournament(StablefordIndividual, 4);
    OpenNewRound();
    Next();
    // Any view opened on top will do; the sheet hides but keeps its page for the return.
    Open("/notifications");
    CHECK(!IsSheetOpen());

    SUBCASE("Back again")
    {
        Shell::Router::Previous();
        CHECK(IsSheetOpen());
        CHECK(Shows("Change course"));
    }
    SUBCASE("Somewhere else")
    {
        Shell::Router::History().Clear(/*keepLatest=*/false);
        Open("/notifications");
        CHECK(game->Rounds.size() == 1);
        // A later edit has to get through, which shows that dropping the round also ended the hold
        // on the game.
        game->SetName("Autumn Open"); // Nothing is held back any more.
        Settle();
        CHECK(OnServer(game->Id())->Name() == "Autumn Open");
    }
}
