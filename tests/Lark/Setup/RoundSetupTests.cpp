/*
 * Drives the real setup pages of a golf round through a simulated phone and server, and checks the
 * round that comes out of it. The fixture supplies the steps that the tests share: a test states
 * where the phone is or refuses its location, opens the wizard, moves through the course, format
 * and group pages, and then reads the current game, round and group from GameManager. Those are
 * shared state, so a value to be compared later is captured before the tap that changes it. A
 * location has to be set or refused before the wizard opens, and the course list must have arrived
 * before a course is looked up in it. Later tests start from a running round, where a change of
 * course is a preview until it is confirmed.
 */
#include "Device/Location.h"
#include "Device/Permissions.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Controls/Input/Pickers/TimePicker.h"
#include "Lark/Setup/Screens/Round/EventHandicapToggle.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/NewRound.h"
#include "Lark/Setup/Screens/Round/CourseSetupBlocks.h"
#include "Lark/Setup/Screens/Round/GroupSettingsComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

using namespace Lark;
using Game::HolesType;
namespace GameManager = GameSession::GameManager;
namespace GameFormat = Game::GameFormat;

namespace {

// The empty answer for competitions keeps the tests in this fixture free of competition rounds,
// whatever course they land on.
struct SetupTest : GameSession::RoundTest {
    SetupTest() { Server.Replace("GET competitions", "[]"); }

    Courses::CourseAPI& Catalogue() { return Services::Need<Courses::CourseAPI>(); }
    // Looks the course up anew on each call, so comparing two calls shows whether the round has
    // moved. There must be a current round, since its id is read without a check.
    Courses::CoursePtr ShownCourse() { return Catalogue().GetById(GameManager::CurrentRound()->CourseId()); }
    // Takes the last course in the list with that number of holes. The search result is
    // dereferenced at once, so the list must be loaded and contain such a course.
    Courses::CoursePtr FarCourse(std::string const& holes = "18")
    {
        auto const& courses = Catalogue().GetCourseList();
        return *std::ranges::find(courses.rbegin(), courses.rend(), holes, &Courses::Course::Holes);
    }

    // Puts the phone exactly on the course, which makes that course the nearest. It has to happen
    // before the wizard proposes one.
    void StandOn(Courses::CoursePtr const& course)
    {
        Phone<Device::SimulatedLocation>().SetPosition({.Latitude = course->Geolocation.Latidute,
            .Longitude = course->Geolocation.Longitude,
            .HorizontalAccuracy = 5});
    }

    // Denies the permission itself instead of leaving out a position. The cast to a reference
    // throws if the permission object isn't the simulated one.
    void RefuseLocation()
    {
        dynamic_cast<Device::SimulatedPermission&>(Device::IDevicePermission::Get())
            .Denied.insert(Device::Permission::Location);
    }

    // Waits for the course list first, because the wizard proposes a course from it. With a round
    // already running, the wait for a current round is over at once, and Settle gives the new one
    // its time.
    void OpenWizard()
    {
        REQUIRE(WaitUntil([&] { return !Catalogue().GetCourseList().empty(); }));
        Open("/playgolfmenu");
        Setup::TapNewRound(*this);
        REQUIRE(WaitUntil([] { return GameManager::CurrentRound() != nullptr; }));
        Settle();
    }

    // Compares the beginning of the route, so "/settings/" matches whatever id follows it. A
    // timeout ends the test, since the later taps would land on the wrong page.
    void Reach(std::string const& route)
    {
        REQUIRE(WaitUntil([&] { return OpenRoute().starts_with(route); }));
    }

    // A round that the server knows, on the settings tab.
    void OpenRunningRound(std::string const& holesOfCourse = {})
    {
        // Without a location the proposed course doesn't depend on where the phone is.
        RefuseLocation();
        OpenWizard();
        if (!holesOfCourse.empty()) {
            Pick(FarCourse(holesOfCourse));
            Reach("/coursesetup/wizard");
            Settle();
        }
        TapNode("NextButton");
        Reach("/gamesetup/wizard");
        Settle();
        // The round exists on the phone before it has a server id. Going on from the course page
        // creates it, and the settings route below needs the resulting positive id.
        REQUIRE(GameManager::CurrentRoundId() > 0);
        Open("/settings/" + std::to_string(GameManager::CurrentRoundId()));
        Settle();
    }

    // Searches by the course's number, which is more exact than its name. It returns right after
    // the tap, without waiting for the wizard, because a round with contests raises a question
    // first; the caller waits for whichever it expects.
    void Pick(Courses::CoursePtr const& course)
    {
        Tap("All courses");
        Reach("/selectcourse");
        TapNode("SearchButton");
        Type(std::to_string(course->CourseId));
        // Gives the search time to narrow the list before the row is tapped.
        Wait(0.5f);
        Tap(course->CourseName + ", ");
    }
};

}

TEST_CASE_FIXTURE(SetupTest, "A round is set up from the play button to the groups, on the nearest course")
{
    REQUIRE(WaitUntil([&] { return !Catalogue().GetCourseList().empty(); }));
    StandOn(FarCourse());
    OpenWizard();
    CHECK(ShownCourse()->ClubId == FarCourse()->ClubId);
    // The counterpart is the picker test, where the refused location makes this row appear.
    CHECK(!FindNode("LocationRow"));

    auto const nearest = ShownCourse();
    TapNode("NextCourse");
    // The arrow's effect is awaited, because going back before the next course is there would
    // leave the round on the wrong one.
    CHECK(WaitUntil([&] { return ShownCourse() != nearest; }));
    TapNode("PreviousCourse");
    Tap("Back 9");
    TapNode("GameName");
    Type(" cup");
    PressReturn();
    // Choosing a course, holes and a name is local work. The server first hears of the game when
    // the next page is asked for.
    CHECK(Server.Count("POST game") == 0);
    CHECK(!HasLogged("The course has no hole"));
    RefreshUser();
    TapNode("NextButton");
    Reach("/gamesetup/wizard");
    Settle();
    CHECK_FALSE(FindNode("DefaultSwitch")); // These are the usual formats.

    // Remembered before the swap. Afterwards this format must be the secondary one, both in the
    // round and in the stored defaults.
    auto const primary = GameManager::CurrentRound()->PrimaryGame();
    TapNode("SwapButton");
    Settle();
    Tap("Round type");
    Switch("Private game");
    // The menu collects its switches and applies them on closing, so the game is still public here
    // and turns private after the back key.
    CHECK(!GameManager::Current()->IsPrivate());
    PressBack();
    CHECK(WaitUntil([] { return GameManager::Current()->IsPrivate(); }));
    GameManager::Current()->SetIsPrivate(false);
    Tap("Round type");
    Switch("Simulator round");
    GameManager::Current()->SetIsPrivate(true); // As another phone does while the menu is open.
    PressBack();
    CHECK(WaitUntil([] { return GameManager::CurrentRound()->IsSimulator(); }));
    // Closing the menu writes the switch that was touched and no other. Had it written both, the
    // false that it showed on opening would have undone the other phone's true.
    CHECK(GameManager::Current()->IsPrivate());
    GameManager::CurrentRound()->SetIsSimulator(false);
    // The switch exists now because the swapped formats differ from the golfer's defaults. Turning
    // it on makes them the new defaults when the page is left.
    TapNode("DefaultSwitch");
    TapNode("NextButton");
    Reach("/groupmanagement/wizard");
    Settle();

    auto const round = GameManager::CurrentRound();
    CHECK(round->Id() > 0);
    CHECK(round->CourseId() == nearest->CourseId);
    CHECK(round->HolesType() == HolesType::Back9);
    // The back nine was chosen on the course page, so the group starts on 10 without having been
    // told to.
    CHECK(GameManager::CurrentGroup()->StartHole() == 10);
    CHECK(round->SecondaryGame() == primary);
    CHECK(GameManager::Current()->Name().find(" cup") != std::string::npos);
    // The defaults are read from a user fetched again, so the check covers what the server stored.
    RefreshUser();
    CHECK(Shell::SignedInUser()->DefaultGameConfig.SecondaryConfig->Id == primary);

    PressBack();
    Reach("/gamesetup/wizard");
    // A second swap restores the first order. Saving it as the default again shows that the save
    // button stores defaults as the next button did, and that a round already created can still be
    // edited.
    TapNode("SwapButton");
    Settle();
    TapNode("DefaultSwitch");
    TapNode("SaveButton");
    Settle();
    RefreshUser();
    CHECK(Shell::SignedInUser()->DefaultGameConfig.PrimaryConfig->Id == primary);
}

TEST_CASE_FIXTURE(SetupTest, "The name of a new round follows its date until the golfer has chosen one")
{
    RefuseLocation();
    OpenWizard();
    auto const game = GameManager::Current();
    // Taps the year wheel at a distance from its middle. A row is 136 units high and Y grows
    // upwards, so 1 taps the row below, the next year, -1 the row above, and 0 the year already
    // chosen. The waits let the picker open and the wheel come to rest before the choice is read.
    auto const moveByYears = [&](float years) {
        TapNode("Date");
        Wait(0.5f);
        Tap(FindNode("Year")->WorldRect().Center() - Stage::Vec2{0, 136 * years});
        Wait(1);
        Tap("Choose");
        Settle();
    };
    auto const proposed = game->Name();
    moveByYears(1);
    // Calculated after the move, so the name is judged against the new date and not the one it was
    // first made for.
    auto const start = Game::GameTimeUtils::GetAdjustedTimeForRound(*game, GameManager::CurrentRound());
    CHECK(game->Name() != proposed);
    CHECK(Results::UserRoundsService::IsGeneratedName(game->Name(), start));
    CHECK(Shows(game->Name()));

    Server.Disconnect(); // So that the phone keeps the round as one of the day's.
    game->SetIsConfigured(true);
    Settle();
    // Together with the move above, the years add up to 1 + 0 - 1 + 0 = 0, so the first proposal
    // must return. The moves by 0 confirm an unchanged date, which must not make the round count
    // itself as another one of that day.
    moveByYears(0);
    moveByYears(-1);
    moveByYears(0);
    CHECK(game->Name() == proposed);

    // A name set by hand is no longer a generated one, so the date may move without touching it.
    game->SetName("Cup");
    moveByYears(1);
    CHECK(game->Name() == "Cup");
}

TEST_CASE_FIXTURE(SetupTest, "A new round on a course where it is tomorrow already begins then, and says so")
{
    RefuseLocation();
    // Ten hours on, it is past midnight in Melbourne but not yet where the phone is. The clock
    // moves before the wizard opens, because the round takes its date then.
    AdvanceClock(TimeSpan::FromHours(10));
    OpenWizard();
    auto const game = GameManager::Current();
    // The name carries the phone's date at this point. Changing the course alone has to change it,
    // as no date is picked in this test.
    auto const day = game->Name();
    auto const& courses = Catalogue().GetCourseList();
    game->SetCourse(GameManager::CurrentRound(),
        *std::ranges::find(
            courses, "Australia/Melbourne", [](auto const& course) { return course->ClubTimezone.Name; }));
    Settle();
    CHECK(game->Name() != day);
    CHECK(
        Results::UserRoundsService::IsGeneratedName(game->Name(), Game::GameTimeUtils::GetAdjustedTimeForGame(*game)));
    CHECK(Shows(game->Name()));
}

TEST_CASE_FIXTURE(
    SetupTest, "Without a network a round is set up on a course that was fetched before a restart, but on no other")
{
    RefuseLocation();
    OpenWizard();
    // Showing the course while there is a network is what puts it on the phone. The round is then
    // cancelled, so that the restarted app has the course but no unfinished round.
    auto const known = ShownCourse()->CourseId;
    TapNode("CancelButton");
    Settle();
    Server.Disconnect();
    Restart();
    // Refused again after the restart, so that the wizard proposes the same course as before.
    RefuseLocation();
    OpenWizard();

    TapNode("NextCourse");
    TapNode("NextButton");
    CHECK(Sees("connection"));
    PressBack();
    // The failed attempt must leave the round unconfigured; otherwise it would pass for one that
    // is ready, with a course whose tees nobody has.
    CHECK(!GameManager::Current()->IsConfigured());

    TapNode("PreviousCourse");
    TapNode("NextButton");
    Reach("/gamesetup/wizard");
    auto const side = GameManager::CurrentRound()->SecondaryGame();
    TapNode("SwapButton"); // It is kept, so nobody hears of the network.
    Settle();
    CHECK(!Shows("connection"));
    CHECK(GameManager::CurrentRound()->PrimaryGame() == side);
    TapNode("NextButton");
    Reach("/groupmanagement/wizard");
    CHECK(GameManager::CurrentRound()->CourseId() == known);
    // A tee id above 0 shows that the stored copy holds the course in full, not just its entry in
    // the list.
    CHECK(GameManager::CurrentGroup()->Players.front().TeeboxId > 0);
}

TEST_CASE_FIXTURE(SetupTest, "The back key leaves a round that is not set up yet, as its cross does")
{
    RefuseLocation();
    OpenWizard();
    PressBack();
    Settle();
    CHECK(OpenRoute() == "/playgolfmenu");
}

TEST_CASE_FIXTURE(SetupTest, "The picker searches, lists played courses, and asks before it drops contests")
{
    RefuseLocation();
    OpenWizard();
    CHECK(FindNode("LocationRow"));
    auto const first = ShownCourse();
    // A contest is planted so that changing the course has something to lose; without it no
    // question would come.
    GameManager::CurrentRound()->Contests.ClosestToPin = {3};

    Pick(FarCourse());
    CHECK(Sees("Round has active contests!"));
    Tap("Cancel");
    CHECK(ShownCourse() == first);
    TapNode("SearchButton"); // The hint has given way to the search.
    CHECK(Sees("Turn on location"));

    // The same button opens and closes the search, and it was closed two steps earlier to bring
    // back the location hint.
    TapNode("SearchButton");
    Type("nowhere");
    CHECK(Sees("No courses"));
    CHECK(!FindNode("EmptyButton")); // It would lead to pages where no course can be picked.
    TapNode("Clear");
    Tap("Played (");
    CHECK(Sees("Sweden ("));
    Tap("All countries");
    // A country without played courses gives the same empty list as a search without a match.
    Tap("Albania");
    CHECK(Sees("No courses"));
    TapNode("BackButton");

    // The same course as in the declined attempt, so the answer to the question is the one
    // difference between the two.
    Pick(FarCourse());
    Tap("Confirm");
    Reach("/coursesetup/wizard");
    CHECK(Sees(FarCourse()->ClubName));
    CHECK(ShownCourse() == FarCourse());
    CHECK(!GameManager::CurrentRound()->Contests.HasContests());
}

TEST_CASE_FIXTURE(SetupTest, "A course is picked on the map")
{
    // Map tiles are cut off while the rest of the server stays reachable. The course markers must
    // work without the images.
    Server.Disconnect("GET static/tiles/*/*/*/*");
    RefuseLocation();
    OpenWizard();
    Tap("All courses");
    Reach("/selectcourse");
    TapNode("SearchButton");
    // Narrowing the list to one course carries over to the map, so the golf icon tapped below can
    // be no other course.
    Type(std::to_string(FarCourse()->CourseId));
    PressReturn();
    Tap("Map");
    Wait(2);
    Tap("icon:golf_course");
    Tap(FarCourse()->CourseName + ", ");
    Reach("/coursesetup/wizard");
    CHECK(ShownCourse() == FarCourse());
}

TEST_CASE_FIXTURE(SetupTest, "A new round takes the tee for its players, and the time on the club's clock")
{
    RefuseLocation();
    OpenWizard();
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    auto const firstTee = game->GetCourseByRoundId(round->Id())->GetTeeboxes(Gender::female, false).front().Id;
    // If the first tee were the default already, choosing it would prove nothing.
    REQUIRE(round->DefaultTeeboxId().Women != firstTee);
    TapNode("WomenTee");
    Settle();
    Canvas()->GetComponentInChildren<Controls::PickerString>()->GotoIndex(0);
    TapNode("SetButton");
    Settle();
    CHECK(round->DefaultTeeboxId().Women == firstTee);
    // The round's default and the tee of a player already in the group are separate values, and
    // the choice has to reach both.
    CHECK(GameManager::CurrentGroup()->Players.front().TeeboxId == firstTee);

    for (int const hour : {7, 0}) { // Midnight is ignored.
        TapNode("General/Time");
        Settle();
        Canvas()->GetComponentInChildren<Controls::TimePicker>()->Open("Start time", hour, 0);
        TapNode("SetButton");
        Settle();
        // Both passes expect seven. The first sets it; the second opens the picker at 0:00 and
        // confirms, which must leave the earlier time standing.
        CHECK(Shows("07:00"));
        CHECK(Game::GameTimeUtils::GetAdjustedTimeForGroup(*game, GameManager::CurrentGroup()).Hour() == 7);
    }
}

TEST_CASE_FIXTURE(SetupTest, "A tee that is picked while another phone changes the course is that of the new one")
{
    RefuseLocation();
    OpenWizard();
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    // Copied from the old course while the picker is about to show it. The picker keeps listing
    // these tees after the course has changed beneath it.
    auto const tees = game->GetCourseByRoundId(round->Id())->GetTeeboxes(Gender::female, false);
    TapNode("WomenTee");
    Settle();
    // The course is fetched in full because the new round needs its tees, which are looked up by
    // name below.
    auto const course = Await(Catalogue().FetchById(FarCourse()->CourseId));
    REQUIRE(!game->SetCourse(round, course.Value()));
    Canvas()->GetComponentInChildren<Controls::PickerString>()->GotoIndex(int(tees.size()) - 1);
    TapNode("SetButton");
    Settle();
    auto const tee = game->GetCourseByRoundId(round->Id())->GetTeeboxById(round->DefaultTeeboxId().Women);
    // Ids belong to one course, so the old id would point at nothing on the new one. The choice is
    // carried over by name: another id, the same name.
    CHECK(tee.Id != tees.back().Id);
    CHECK(tee.Name == tees.back().Name);
}

TEST_CASE_FIXTURE(SetupTest, "A course of nine holes is played as a front nine")
{
    RefuseLocation();
    OpenWizard();
    Pick(FarCourse("9"));
    Reach("/coursesetup/wizard");
    Settle();
    Tap(FindNode("Back9")->WorldPosition());
    // Nine holes have no back half, so the tap on that choice must leave the round as it was.
    CHECK(GameManager::CurrentRound()->HolesType() == HolesType::Front9);
}

TEST_CASE_FIXTURE(
    SetupTest, "Who moves from a course of nine holes to a full one plays eighteen, or those that they chose before")
{
    auto const holes = [] { return GameManager::CurrentRound()->HolesType(); };
    REQUIRE(WaitUntil([&] { return !Catalogue().GetCourseList().empty(); }));
    StandOn(FarCourse("9"));
    OpenWizard();
    REQUIRE(holes() == HolesType::Front9);
    Pick(FarCourse());
    Reach("/coursesetup/wizard");
    Settle();
    CHECK(holes() == HolesType::Full18);

    // The choice made here has to survive a visit to a short course. The round goes from Back9 to
    // Front9, because nine holes allow nothing else, and returns to Back9 rather than to the
    // Full18 it got when nothing had been chosen.
    Tap(FindNode("Back9")->WorldPosition());
    Pick(FarCourse("9"));
    Reach("/coursesetup/wizard");
    Settle();
    CHECK(holes() == HolesType::Front9);
    Pick(FarCourse());
    Reach("/coursesetup/wizard");
    Settle();
    CHECK(holes() == HolesType::Back9);
}

TEST_CASE_FIXTURE(SetupTest, "Who only looks at a full course keeps the starting hole on the course of nine")
{
    OpenRunningRound("9");
    // Hole 4 lies within the nine and differs from the usual start, so a reset to hole 1 would be
    // noticed.
    GameManager::CurrentGroup()->SetStartHole(4);
    Tap("Course and holes");
    Settle();
    Pick(FarCourse());
    Reach("/coursesetup/");
    Settle();
    // The preview changes the round on the phone before the question is put. Declining therefore
    // has to restore the holes and the start, not merely close the page.
    CHECK(GameManager::CurrentRound()->HolesType() == HolesType::Full18);
    TapNode("DoneButton");
    Tap(Texts::ScriptLocalization::Get("Popup_ConfirmCourseChange_Cancel"));
    Settle();
    CHECK(GameManager::CurrentRound()->HolesType() == HolesType::Front9);
    CHECK(GameManager::CurrentGroup()->StartHole() == 4);
}

TEST_CASE_FIXTURE(
    SetupTest, "Who plays on after nine holes goes to the tenth, whose score counts only as long as it is played")
{
    RefuseLocation();
    Start(GameFormat::StablefordIndividual, 1);
    Round()->SetHolesType(HolesType::Front9);
    // The arguments are the player's index, the first and last hole, and the strokes: the first
    // player takes 4 on each of holes 1 to 9.
    Enter(0, 1, 9, 4);
    Open("/settings/" + std::to_string(Round()->Id()));
    Tap("Course and holes");
    Settle();
    Tap("18 holes");
    CHECK(GameManager::CurrentHole() == 10);
    Enter(0, 10, 10, 4);
    // Nine scores from before and the one on the tenth make ten.
    CHECK(Current->GetHoleScoresByUserId(Round()->Id(), Me).size() == 10);
    Tap("Front 9");
    Tap("Change it"); // The score of the tenth is lost.
    Settle();
    // This list leaves out holes that are not being played, so it drops from 10 to 9, while the
    // stored score can still be read below.
    CHECK(Current->GetHoleScoresByUserId(Round()->Id(), Me).size() == 9);
    CHECK(Strokes(0, 10) == 4); // The holes may come back.
}

TEST_CASE_FIXTURE(
    SetupTest, "A match that was decided early over nine holes goes on where it ended when it gets eighteen")
{
    RefuseLocation();
    Start(GameFormat::MatchPlayIndividual, 2);
    Round()->SetHolesType(HolesType::Front9);
    // Winning the first five holes puts the first player 5 up with 4 to play, which decides a
    // match over nine. Over eighteen there would be 13 left, so the same scores leave it open.
    Enter(0, 1, 5, 4);
    Enter(1, 1, 5, 5);
    Games.MatchPlay.FillHoleScores(Current, Round()->Id());
    Settle();
    // The decided match has its unplayed holes filled with 0. Extending it must turn that into -1,
    // no score, or the sixth would look finished and play would resume too late.
    REQUIRE(Strokes(0, 6) == 0);
    Open("/settings/" + std::to_string(Round()->Id()));
    Tap("Course and holes");
    Settle();
    Tap("18 holes");
    Settle();
    CHECK(Strokes(0, 5) == 4);
    CHECK(Strokes(0, 6) == -1);
    CHECK(GameManager::CurrentHole() == 6);
}

TEST_CASE_FIXTURE(SetupTest, "No round begins on a course whose holes aren't known")
{
    RefuseLocation();
    OpenWizard();
    auto const course = FarCourse();
    // Replaced before the course is picked, because picking it fetches the details. The answer is
    // valid but its scorecard has no holes, so the course page opens and the refusal comes at the
    // next step.
    Server.Replace("GET course/*", R"({"CourseId": )" + std::to_string(course->CourseId) + R"(, "Scorecard": {}})");
    Pick(course);
    Reach("/coursesetup/wizard");
    TapNode("NextButton");
    CHECK(Sees("This course can't be played"));
}

TEST_CASE_FIXTURE(SetupTest, "Who goes back while the next page is on its way isn't taken there later")
{
    RefuseLocation();
    OpenWizard();
    Pick(FarCourse());
    Reach("/coursesetup/wizard");
    Settle();
    // Holding the answers keeps the move to the next page pending while the back key is pressed.
    // With quick answers the page would have changed before that.
    Server.Hold();
    TapNode("NextButton");
    PressBack();
    auto const route = OpenRoute();
    CHECK(route != "/coursesetup/wizard");
    Server.Release();
    Settle();
    // The late answer still arrives, but it belongs to a page that has been left and must not
    // navigate.
    CHECK(OpenRoute() == route);
}

TEST_CASE_FIXTURE(SetupTest, "A running round changes its course only after a question")
{
    OpenRunningRound();
    auto const first = ShownCourse();
    Tap("Course and holes");
    // Declining comes first, since it leaves the course page open and the round on its first
    // course, which is where the second pass has to begin.
    for (bool const agrees : {false, true}) {
        Settle();
        // Counted anew in each pass, because agreeing sends a change and setting up the round may
        // have sent some too.
        int const sent = Server.Count("PATCH game/*");
        TapNode("NextCourse");
        Settle();
        CHECK(Server.Count("PATCH game/*") == sent); // The others play on where they are.
        TapNode("DoneButton");
        Tap(Texts::ScriptLocalization::Get(
            agrees ? "Popup_ConfirmCourseChange_Ok" : "Popup_ConfirmCourseChange_Cancel"));
        Settle();
        CHECK((ShownCourse() != first) == agrees);
        CHECK(OpenRoute().starts_with("/settings/") == agrees);
    }
}

TEST_CASE_FIXTURE(SetupTest, "Whoever still has a handicap card to send can't change a round that a partner has ended")
{
    Start(GameFormat::StrokePlayIndividual, 2);
    Enter(0, 1, 9, 4);
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    Current->CreatorId = Ids[1];
    Group()->Players.front().HcpStatus = Handicaps::WHSRoundStatus::MARKED;
    Open("/settings/" + std::to_string(Round()->Id()));
    Settle();
    // The entry must be there before the partner ends the round; otherwise its absence afterwards
    // could have another cause.
    REQUIRE(Shows("Course and holes"));
    Group()->Status = Game::RoundGroupStatus::Closed;
    // The status was written straight into the group, which tells nobody. Setting the game again
    // with events makes the open page redraw.
    GameManager::SetGame(Current, Round(), Group(), /*invokeEvents=*/true);
    Settle();
    CHECK(!Shows("Course and holes"));
    // Editing ends with the round, but the golfer can still finish their own part, which the card
    // marked above needs.
    CHECK(Shows("End round"));
}

TEST_CASE_FIXTURE(SetupTest, "Whoever may not edit a round is told so when they want to move it to another course")
{
    OpenRunningRound();
    Tap("Course and holes");
    Settle();
    // Set while the page is already open, so the right to edit has to be checked at the tap and
    // not just when the page is built.
    GameManager::Current()->IsReadOnly = true;
    Tap("All courses");
    CHECK(Sees(Texts::ScriptLocalization::Get("GameEnginePlugin_1")));
}

TEST_CASE_FIXTURE(SetupTest, "Who hasn't created a round is told that they can't make it private")
{
    OpenRunningRound();
    // The round was created by the signed-in golfer, so ownership is handed to somebody else
    // before the menu opens.
    GameManager::Current()->CreatorId = Server.UserId("jonas.ekberg");
    Tap("Formats and contests");
    Tap("Round type");
    Switch("Private game");
    CHECK(Sees("Only the creator can change this"));
}

TEST_CASE_FIXTURE(SetupTest, "On another course no contest stays on a hole that doesn't suit it")
{
    OpenRunningRound();
    // Asks for the shown course each time, so the same lambda gives the old holes before the arrow
    // is tapped and the new ones after it.
    auto const holes = [&] { return GameManager::Current()->GetCourseById(ShownCourse()->CourseId)->Holes; };
    for (auto const& hole : holes()) {
        if (hole.Par == 3)
            GameManager::CurrentRound()->Contests.ClosestToPin.push_back(hole.HoleNumber);
    }
    Tap("Course and holes");
    Settle();
    TapNode("NextCourse");
    Settle();
    for (int const hole : GameManager::CurrentRound()->Contests.ClosestToPin)
        CHECK(holes().at(size_t(hole - 1)).Par == 3);
}

TEST_CASE_FIXTURE(SetupTest, "Whoever is led away while looking at another course has changed nothing yet")
{
    OpenRunningRound();
    auto const first = ShownCourse();
    Tap("Course and holes");
    Settle();
    TapNode("NextCourse");
    Settle();
    auto const second = ShownCourse();
    REQUIRE(second != first);
    // Leaving the app and returning is a moment at which a preview could be sent by mistake, so it
    // happens before the stored round is checked.
    SetFocus(false);
    SetFocus(true);
    auto shownLater = second; // There it still waits for Done.
    // The empty subcase gives the test a run of its own without the question, as doctest repeats
    // the whole test for each subcase.
    SUBCASE("Without a question") {}
    SUBCASE("By a link that comes above the question, which counts as a no")
    {
        shownLater = first;
        TapNode("DoneButton");
        REQUIRE(Sees("Change the course?"));
    }
    Open("corvelapp://notifications");
    Settle();
    CHECK(!Shows("Change the course?"));
    CHECK(ShownCourse() == first);
    auto const id = std::to_string(GameManager::Current()->Id());
    // Loaded from the server, because the course on the phone alone wouldn't show whether the
    // preview had been sent to the others.
    auto const stored = Await(Games.GameAPI.LoadById(id, GameSession::GameIdType::Event)).Value();
    CHECK(stored->Rounds.front()->CourseId() == first->CourseId);

    PressBack();
    Settle();
    CHECK(OpenRoute() == "/coursesetup/edit");
    // The page resumes its preview if the question was never put. If the link closed the question,
    // that counted as declining, and the first course is there.
    CHECK(ShownCourse() == shownLater);
}

TEST_CASE_FIXTURE(
    SetupTest, "Who only looks at another course keeps the tees, contests and starting holes of the round")
{
    OpenRunningRound();
    auto const tee = [] { return GameManager::CurrentGroup()->Players.front().TeeboxId; };
    auto const course = ShownCourse();
    auto const usual = tee();
    // Moves the golfer to a tee other than the usual one, so that falling back to the default tee
    // would be noticed. Tees that can't be taken are passed over, and the requirement below makes
    // sure that one was.
    for (auto const& other : GameManager::Current()->GetCourseById(course->CourseId)->Teeboxes) {
        if (other.Id != usual)
            GameManager::Current()->TryChangeAllPlayerTeeboxes(
                Shell::SignedInUser()->Gender, GameManager::CurrentRoundId(), other.Id, /*isValidForHCPRound=*/true);
    }
    auto const chosen = tee();
    REQUIRE(chosen != usual);
    GameManager::CurrentGroup()->SetStartHole(4);
    GameManager::CurrentRound()->Contests.ClosestToPin = {12};

    Tap("Course and holes");
    Settle();
    // Three ways to leave and return, run separately, and the checks after them are the same. The
    // tee, start hole and contest set above must come through each of them.
    SUBCASE("declined")
    {
        Pick(FarCourse("9"));
        Tap("Confirm"); // The contests go.
        Reach("/coursesetup/");
        Settle();
        CHECK(GameManager::CurrentRound()->HolesType() == HolesType::Front9);
        // Declining has to work from what the phone remembers, so the network goes before the
        // question is answered.
        Server.Disconnect();
        TapNode("DoneButton");
        Tap(Texts::ScriptLocalization::Get("Popup_ConfirmCourseChange_Cancel"));
    }
    SUBCASE("by the arrows")
    {
        TapNode("NextCourse");
        Settle();
        CHECK(ShownCourse() != course);
        TapNode("PreviousCourse");
    }
    SUBCASE("the same once more")
    {
        TapNode("NextCourse");
        Settle();
        Pick(course);
        Reach("/coursesetup/");
    }
    Settle();
    CHECK(ShownCourse() == course);
    CHECK(tee() == chosen);
    CHECK(GameManager::CurrentRound()->HolesType() == HolesType::Full18);
    CHECK(GameManager::CurrentGroup()->StartHole() == 4);
    CHECK(GameManager::CurrentRound()->Contests.ClosestToPin == std::vector{12});
    // The round is back on its own course, so Done leads straight to the settings without a
    // question to answer.
    TapNode("DoneButton");
    Reach("/settings/");
}

TEST_CASE_FIXTURE(
    SetupTest, "The settings of a round hide results, need the location for GPS, and end it only after a score")
{
    Start(GameFormat::StablefordIndividual, 2);
    RefuseLocation();
    Games.SetIsGpsEnabled(false);
    Open("/settings/" + std::to_string(Round()->Id()));
    TapNode("HideResultsSwitch");
    CHECK(Games.RoundConfigStore.Get(Round()->Id()).HideScoreEntryResults);
    TapNode("GpsSwitch");
    Settle();
    // The switch can't stay on without the permission, so the setting must still be off after the
    // tap.
    CHECK(!Games.IsGpsEnabled());
    PressBack();

    auto const endButton = FindNode("EndGame")->GetComponent<Stage::Button>();
    // A partner's score isn't enough to end the round; the button waits for one of the golfer's
    // own.
    Enter(1, 1, 1, 4);
    CHECK(!endButton->IsSelfInteractable());
    Enter(0, 1, 1, 4);
    CHECK(endButton->IsSelfInteractable());

    Tap("Formats and contests");
    TapNode("DoneButton");
    Reach("/settings/");

    // The wizard must replace the running round with a new one, so the id is kept for the
    // comparison.
    auto const running = Round()->Id();
    OpenWizard();
    CHECK(GameManager::CurrentRoundId() != running);
}

TEST_CASE_FIXTURE(SetupTest, "The sheets for holes and for a group's start keep a start hole that fits")
{
    Start(GameFormat::StablefordIndividual, 2);
    Round()->SetStartHole(12);
    Group()->SetStartHole(12);
    // The start hole is kept if the chosen holes include it, and otherwise moves to their first.
    // From 12, the back nine and all eighteen keep 12, the front nine turns it into 1, and the
    // back nine then turns 1 into 10.
    for (auto const& [choice, startHole] :
        {std::pair("Back 9", 12), {"18 holes", 12}, {"Front 9", 1}, {"Back 9", 10}}) {
        Setup::SelectHolesTypeOverlay::Open(Round(), /*ignoreGameSync=*/false);
        Tap(choice);
        Tap("Confirm");
        // The next pass opens the same sheet, so the old one must be gone or the tap could hit it.
        REQUIRE(Gone("Front 9"));
        CHECK(Group()->StartHole() == startHole);
    }

    Stage::Templates::Instantiate<Setup::GroupSettingsComponent>("UI/Setup/GroupSettings", Canvas())
        ->Setup(Current, Round(), Group(), /*viewOnly=*/false);
    Tap("Starting hole");
    Settle();
    Game::GameTimeUtils::SetStartTimeForGroup(*Current, Group(), TimeSpan(9, 30, 0)); // On another phone.
    // The round is on its back nine, so the list begins at 10 and index 3 is hole 13.
    FindNode("Hole")->GetComponent<Controls::PickerInt>()->GotoIndex(3);
    Settle();
    Tap("Done");
    CHECK(Group()->StartHole() == 13);
    // The sheet was opened before the time changed elsewhere. Done must save the hole and leave
    // the newer time alone, not write back the one it loaded.
    CHECK(Game::GameTimeUtils::GetAdjustedTimeForGroup(*Current, Group()).TimeOfDay() == TimeSpan(9, 30, 0));
}

TEST_CASE_FIXTURE(
    SetupTest, "The handicap switch follows the server, and a simulator round turns it off after a question")
{
    OpenRunningRound();
    auto const counts = [] {
        return Services::Need<Handicaps::WHSService>().GameUtils.IsOwnHCPRound(
            GameManager::Current(), GameManager::CurrentRoundId());
    };
    auto const toggle = Stage::Templates::Instantiate<Setup::EventHandicapToggle>("UI/Setup/HandicapToggle", Canvas());
    toggle->Setup(GameManager::Current(), GameManager::CurrentRound());
    TapNode("HandicapSwitch");
    Tap("Make it count");
    Settle();
    REQUIRE(counts());
    // The toggle was put directly on the canvas, so it is removed before the taps on the settings
    // page beneath it.
    toggle->GetNode()->Destroy();

    Tap("Formats and contests");
    Tap("Round type");
    Switch("Simulator round");
    Tap("Continue");
    Settle();
    // Agreeing turns the handicap round off at once, while the simulator setting itself waits
    // until the menu is closed.
    CHECK(!counts());
    PressBack();
    CHECK(WaitUntil([] { return GameManager::CurrentRound()->IsSimulator(); }));
}
