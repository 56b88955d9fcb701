/*
 * Goes through the screens for formats, side games, contests and competitions as a golfer would,
 * with taps, typing and routes, and checks the game in memory or the one on the server.
 * FormatsTest holds the ways into these screens. Most failures are staged at the server, whose
 * answers are held back, replaced or cut off and then restored before the next attempt. Tests of
 * competitions begin with OpenCompetitions rather than Start, since they need a round on the right
 * course first.
 */
#include <fmt/format.h>

#include "Device/Links.h"
#include "Device/Location.h"
#include "Lark/Controls/Input/Pickers/PickerWheel.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Play/KeyboardTest.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/NewRound.h"
#include "Lark/Setup/Screens/Competitions/TallisNotices.h"
#include "Lark/Setup/Screens/Formats/GameFormatDetails.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/Template.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Game::GameFormat;
namespace GameManager = GameSession::GameManager;

namespace {

struct FormatsTest : Play::KeyboardTest {
    FormatsTest() { Stage::Templates::ForgetDefined("UI/Play/GameEnterScore"); }

    void OpenList(std::string const& slot)
    {
        // Opened first, so that it lies below the list and is what the golfer returns to after a
        // selection.
        Open("/gamesetup/edit");
        Settle();
        Open("/gamesetup/gameformat/list/" + slot);
        Settle();
    }

    // Comes by way of the list, so that the same screens lie below the settings as when a golfer
    // taps through.
    void OpenSettings(int64_t format)
    {
        OpenList("primary");
        Open("/gamesetup/gameformat/settings/primary/" + std::to_string(format));
        Settle();
    }

    void Turn(std::string_view wheel, int index)
    {
        // The wheel is found only once the screen that holds it has settled.
        Settle();
        REQUIRE(FindNode(wheel));
        FindNode(wheel)->GetComponent<Controls::PickerWheel>()->GoTo(index);
    }

    void OpenScores()
    {
        Open("/enterscore/" + std::to_string(Round()->Id()));
        Settle();
    }

    // By setting up a round on the course where they are.
    void OpenCompetitions()
    {
        REQUIRE(WaitUntil([] { return !Services::Need<Courses::CourseAPI>().GetCourseList().empty(); }));
        Courses::CoursePtr home; // Of the golfer's club, where the competitions are.
        for (auto const& course : Services::Need<Courses::CourseAPI>().GetCourseList()) {
            // Of several courses of the club the one with the lowest id is taken, so the order of
            // the list doesn't matter.
            if (course->ClubId == fmt::format("{}", Shell::SignedInUser()->HomeClubId)
                && (!home || course->CourseId < home->CourseId))
                home = course;
        }
        REQUIRE(home);
        // Puts the phone right on the course, so that the new round is set up there.
        Phone<Device::SimulatedLocation>().SetPosition({.Latitude = home->Geolocation.Latidute,
            .Longitude = home->Geolocation.Longitude,
            .HorizontalAccuracy = 5});
        Open("/playgolfmenu");
        Setup::TapNewRound(*this);
        // The round is made in the background, and the next step needs it.
        REQUIRE(WaitUntil([] { return GameManager::CurrentRound() != nullptr; }));
        TapNode("NextButton");
    }

    // Loads the game from the server instead of handing out the one in memory, so a test sees what
    // was really saved. Settling first lets pending changes go out.
    Game::GameEventPtr Stored()
    {
        Settle();
        return Await(Games.GameAPI.LoadById(std::to_string(Current->Id()), GameSession::GameIdType::Event)).Value();
    }
};

}

TEST_CASE_FIXTURE(FormatsTest, "A format is chosen from the list with its options, and the server gets it")
{
    Start(StrokePlayIndividual, 2);
    OpenList("primary");
    Tap("Stableford");
    Tap("Points");
    // Any entry but the first will do, as the check below only asks that the type is no longer
    // "regular".
    Turn("Wheel", 1);
    TapNode("SetButton");
    TapNode("PlayingHandicaps/Control/Switch");
    TapNode("Percentage/Field");
    Type("85");
    PressReturn();
    // The options are only a draft so far: the round keeps its format until the selection is
    // confirmed.
    CHECK(Round()->PrimaryGame() == StrokePlayIndividual);
    TapNode("SelectButton");

    auto const config = Stored()->Rounds.front()->PrimaryConfig;
    CHECK(OpenRoute() == "/gamesetup/edit");
    CHECK(config.Id == StablefordIndividual);
    CHECK(config.StablefordType != "regular");
    CHECK(!config.UsePlayingHandicaps);
    CHECK(config.HandicapPercentage == 85);

    OpenSettings(StablefordIndividual);
    TapNode("Handicaps/Control/Switch");
    CHECK(Gone("Allowance"));
    Enter(1, 1, 1, 4); // A partner's score, or a way back, leaves what is being edited.
    CHECK(!Shows("Allowance"));
    // Opening another screen and coming back must leave the draft as it is, just like the score
    // that arrived before.
    Open("corvelapp://notifications");
    PressBack();
    Settle();
    CHECK(!Shows("Allowance"));
    // Going back without a selection drops the draft, so the round still uses handicaps.
    PressBack();
    CHECK(Round()->PrimaryConfig.UseHandicaps);
}

TEST_CASE_FIXTURE(FormatsTest, "Every format can be selected, and nobody leaves the game without a question")
{
    // This game only serves to ask which formats are offered. Each of them then gets a new game
    // with four players.
    Start(StrokePlayIndividual, 1);
    for (auto const format : Setup::FormatChoice::GetOffered(Current, Round(), /*isPrimary=*/true)) {
        CAPTURE(format);
        Start(StrokePlayIndividual, 4);
        OpenSettings(format);
        // The format that the round already has can't be selected again, so its button is another
        // one.
        TapNode(format == StrokePlayIndividual ? "DoneButton" : "SelectButton");
        Settle();
        bool const wasAsked = Shows("Place in the round: Guest");
        if (wasAsked)
            Tap("Change it");
        Settle();
        CHECK(Round()->PrimaryGame() == format);
        // The question has to come exactly when the change costs somebody the place: neither a
        // silent loss nor a needless question passes.
        CHECK(wasAsked == (Group()->GetPlayers().size() < 4));
    }
}

TEST_CASE_FIXTURE(FormatsTest, "A fifth player stays while the change to pairs is declined")
{
    Start(StrokePlayIndividual, 4);
    // Makes room for the fifth player, who is added to the game directly below.
    Round()->SetGroupSize(5);
    auto const fifth = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
    fifth->IsTemporary = true;
    REQUIRE(Current->AddPlayer(Round(), fifth, Group(), -10.0, nullptr, 0, /*addToNewTeam=*/false,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    OpenSettings(StrokePlayBetterBall);
    TapNode("SelectButton");
    REQUIRE(Sees("Place in the round: "));
    // Declining has to stop the whole change, so the format stays as well as the player.
    Tap("Keep it");
    CHECK(Round()->PrimaryGame() == StrokePlayIndividual);
    CHECK(Group()->GetPlayers().size() == 5);
}

TEST_CASE_FIXTURE(FormatsTest, "Pairs become one team when their side game ends with the change to a team format")
{
    // Each row gives the primary format, the side game and the format to change to. In all of them
    // the four players form two pairs at first.
    for (auto const& [primary, side, next] : {std::tuple(StrokePlayIndividual, MatchPlayBetterBall, StrokePlayCollege),
             {MatchPlayBetterBall, StrokePlayBetterBall, StrokePlayCollege},
             {MatchPlayScramble, StrokePlayScramble2Man, StrokePlayScramble}}) {
        CAPTURE(primary);
        Start(primary, 4);
        Current->SetFormat(
            Round()->Id(), /*isPrimary=*/false, Game::GameFormatSettings::GetDefaultConfig(side), /*init=*/false);
        REQUIRE(Current->GetTeams().size() == 2);
        // In a combined format a score belongs to the pair's ball, so the team's id takes the
        // place of the golfer's before a score is entered.
        if (Game::GameFormatSettings::IsCombined(primary))
            Ids.front() = Current->GetTeamByUserId(Me)->Id;
        Enter(/*player=*/0, 1, 1, 5);
        OpenSettings(next);
        TapNode("SelectButton");
        // Changing away from a combined format would lose the scores of the pairs, so only then is
        // there a question to answer.
        if (Game::GameFormatSettings::IsCombined(primary))
            Tap("Change it"); // The scores of the pairs' balls.
        Settle();

        auto const stored = Stored();
        // Looks at the stored game, so the two pairs must have become one team of four on the
        // server too.
        auto const teams = stored->GetTeams();
        REQUIRE(teams.size() == 1);
        CHECK(stored->GetPlayersByTeamId(teams.front()->Id).size() == 4);
    }
}

TEST_CASE_FIXTURE(FormatsTest, "A handicap round stays one when a side game makes new teams")
{
    Start(StrokePlayIndividual, 4);
    Current->UpdateGroupPlayer(
        Current->GetPlayer(Me), Group()->Id(), std::nullopt, Handicaps::WHSRoundStatus::TOGGLED_ON, 0);
    // The side game puts the players into new pairs, and the status set above has to move along
    // with them.
    Setup::FormatChoice::Apply(
        *Current, *Round(), /*isPrimary=*/false, Game::GameFormatSettings::GetDefaultConfig(StrokePlayBetterBall));
    CHECK(Current->GetTeams().size() == 2);
    CHECK(Group()->GetPlayer(Me).HcpStatus == Handicaps::WHSRoundStatus::TOGGLED_ON);
}

TEST_CASE_FIXTURE(FormatsTest, "The private switch, a format's explanation and the offer of a reload work")
{
    Start(StrokePlayIndividual, 1);
    Open("/template/UI/Developers/SpecimenSetup");
    TapNode("PrivateSwitch");
    CHECK(Stored()->IsPrivate());

    Tap("Explain a format");
    CHECK(Sees("Skins"));
    Tap("Close");

    Tap("Offer a reload");
    // The game may have been fetched before, so only the growth of this count shows that the
    // refresh asked the server again.
    int const before = Server.Count("GET game/*");
    Tap("Refresh");
    CHECK(Gone("Refresh"));
    CHECK(Server.Count("GET game/*") > before);
}

TEST_CASE_FIXTURE(FormatsTest, "A side game is added and removed, and ends with a primary format that doesn't allow it")
{
    Start(StrokePlayIndividual, 2);
    auto const addSkins = [&] {
        OpenList("side");
        Tap("Skins");
        TapNode("SelectButton");
        // The tap doesn't change the round at once, and the next step relies on the side game
        // being there.
        REQUIRE(WaitUntil([&] { return Round()->SecondaryGame() == StrokePlaySkins; }));
    };
    addSkins();
    OpenList("side");
    Tap("No side game");
    CHECK(WaitUntil([&] { return Round()->SecondaryGame() == NoSide; }));
    // Added again, so that the foursome has a side game to end.
    addSkins();
    OpenSettings(StrokePlayFoursome);
    TapNode("SelectButton");
    CHECK(WaitUntil([&] { return Round()->SecondaryGame() == NoSide; }));
}

TEST_CASE_FIXTURE(FormatsTest, "Nobody who turns the side game into the primary one plays it twice")
{
    Start(StrokePlayIndividual, 2);
    Current->SetFormatWithDefaultOptions(Round(), /*primaryGame=*/false, StablefordIndividual);
    // Applies the format as the primary one and gives back both games, so each case shows whether
    // the side game survived.
    auto const choose = [&](Game::GameFormatConfig const& config) {
        Setup::FormatChoice::Apply(*Current, *Round(), /*isPrimary=*/true, config);
        return std::pair(Round()->PrimaryGame(), Round()->SecondaryGame());
    };
    auto gross = Round()->SecondaryConfig;
    gross.UseHandicaps = !gross.UseHandicaps;
    CHECK(choose(gross) == std::pair(StablefordIndividual, StablefordIndividual)); // Gross and net are two games.
    auto modified = Round()->SecondaryConfig;
    modified.StablefordType = "modified";
    CHECK(choose(modified) == std::pair(StablefordIndividual, StablefordIndividual)); // So are other points.
    // Each case changes one option of the side game. Another allowance alone doesn't make it
    // another game, so it would be played twice and is removed.
    auto withAllowance = Round()->SecondaryConfig;
    withAllowance.HandicapPercentage = 95;
    CHECK(choose(withAllowance) == std::pair(StablefordIndividual, NoSide));
}

TEST_CASE_FIXTURE(FormatsTest, "A locked card of a format has no buttons to change it")
{
    Start(StablefordIndividual, 1);
    auto* const card = Shell::AppCanvas::Instance()->OpenResourceToView<Setup::GameFormatDetailsElement>(
        "UI/Setup/Formats/DetailsCard");
    // The same card is set up twice, first unlocked and then locked, so the second pass also shows
    // that a button already there is taken away.
    for (bool const isLocked : {false, true}) {
        card->Setup(/*isPrimary=*/true, Round().get(), {.IsTemplate = true, .IsLocked = isLocked});
        REQUIRE(Sees("Countback"));
        CHECK(bool(FindNode("ChangeButton")) == !isLocked);
    }
}

TEST_CASE_FIXTURE(FormatsTest, "Contests are put on holes that suit them, one on each")
{
    Start(StrokePlayIndividual, 2);
    Open("/gamesetup/edit");
    Open("/gamesetup/contests/setup");
    // Taps a choice by its place in the block. The choices are the suitable holes, not all: index
    // 0 is hole 1 and index 1 is hole 3.
    auto const hole = [&](std::string const& block, size_t index) {
        Settle();
        Tap(FindNode(block + "/Mask/Choices/Holes")->Children()[index]->WorldPosition());
    };
    Tap("Longest drive");
    hole("LongestDrive", 1);
    hole("LongestDrive", 0);
    TapNode("MeasureSwitch");
    Tap("Straightest drive");
    // Hole 1 already has the longest drive, so this tap changes nothing. Index 2 is hole 5, which
    // is free.
    hole("StraightestDrive", 0);
    hole("StraightestDrive", 2);
    Tap("Done");

    auto const contests = Stored()->Rounds.front()->Contests;
    // Stored in the order of the holes, though hole 3 was tapped first.
    CHECK(contests.LongestDrive == std::vector{1, 3});
    CHECK(contests.StraightestDrive == std::vector{5});
    CHECK(contests.MeasureResultsLongestDrive);
}

TEST_CASE_FIXTURE(
    FormatsTest, "A contest is announced and asked for, and saving its result keeps what has arrived meanwhile")
{
    Start(StrokePlayIndividual, 1);
    Round()->Contests.ClosestToPin = {2};
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    OpenScores();
    // An earlier result at another hole, which saving must neither lose nor bring back in its old
    // state.
    Setup::GameContestUtils::AddContestResult(
        Current, {.RoundId = Round()->Id(), .HoleNumber = 6, .PlayerId = Me, .Value = 50});
    TapNode("Rows/Row/Tile");
    // The score for hole 1 makes hole 2 the next one, and that has the contest, so it is announced
    // now.
    Press(5);
    REQUIRE(Sees("Now comes a hole with a contest"));
    Tap("OK");
    Settle();
    TapNode("Rows/Row/Tile");
    Press(3);
    Tap("Enter results");
    TapNode("ResultButton");
    PressBack(); // It is for the picker, not for the score keyboard below everything.
    Settle();
    CHECK(!FindNode("D2"));
    CHECK(FindNode("ScoreKeyboard"));
    TapNode("ResultButton");
    // The four wheels are the digits of the measure: 1, 2, 3 and 4 give 12.34.
    Turn("D2", 1);
    Turn("D3", 2);
    Turn("D4", 3);
    Turn("D5", 4);
    TapNode("SetButton");
    CHECK(Sees("12.34"));
    // Arrives while the result screen is open. Saving has to add to the results of this moment,
    // not to those from when it was opened.
    Setup::GameContestUtils::AddContestResult(
        Current, {.RoundId = Round()->Id(), .HoleNumber = 6, .PlayerId = Me, .Value = 70});
    Tap("Save");

    auto const results = Stored()->ContestResults;
    using Setup::ContestResultExtensions::GetResult;
    // The result is kept in inches: 12.34 metres / 0.0254 = 485.83.
    CHECK(GetResult(results, Round()->Id(), Me, 2).Value == doctest::Approx(485.83).epsilon(0.001));
    CHECK(GetResult(results, Round()->Id(), Me, 6).Value == 70);
}

TEST_CASE_FIXTURE(FormatsTest, "Where nothing is measured the last claim is saved, and can be taken back")
{
    Start(StrokePlayIndividual, 2);
    Round()->Contests.LongestDrive = {1};
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    OpenScores();
    Tap("Longest drive");
    Tap("Better result");
    Tap("Better result"); // The guest's, as the first button has become Cancel.
    // Going back keeps the claims. The guest's has replaced the first one, so a single result is
    // left.
    PressBack();
    auto const results = Stored()->ContestResults;
    REQUIRE(results.size() == 1);
    CHECK(results.front().PlayerId == Ids[1]);

    Tap("Longest drive");
    Tap("Cancel");
    Tap("Save");
    // A claim taken back stays in the list and is marked as deleted, so the test looks at the mark
    // and not at the size.
    CHECK(std::ranges::all_of(Stored()->ContestResults, &Game::ContestResult::IsDeleted));
}

TEST_CASE_FIXTURE(FormatsTest, "A competition is joined from the set-up, and a failed load costs no second attempt")
{
    OpenCompetitions();
    Tap("Weekly Medal");
    CHECK(!Shows("Winter Stableford")); // No attempts are left.
    Tap("Take part");
    // The first failure is an answer without a game, which must show as an error and not as a
    // round.
    Server.Replace("POST user/*/competition/*/rounds", R"({"GameId":""})");
    Tap("Start the round");
    CHECK(Sees("The game couldn't be set up"));
    Tap("OK");
    Server.Restore();
    // The second failure comes later: the round is started on the server, but its game can't be
    // loaded.
    Server.Disconnect("GET game/*");
    Tap("Start the round");
    Tap("OK");
    Server.Restore();
    Tap("Start the round");
    REQUIRE(WaitUntil([] { return OpenRoute().starts_with("/enterscore"); }));
    REQUIRE(GameManager::Current()->Competition.IsJoined(Me));
    auto const competition =
        Await(Services::Need<Setup::CompetitionService>().API.Get(GameManager::Current()->Competition.Id)).Value();
    // Start was tapped three times, yet one attempt is spent, since the last try went on with the
    // round that had already been started.
    CHECK(competition.AttemptsRemaining == 2);

    // One hole has a score, so the round ends unfinished, and the golfer is told when it will
    // count.
    Testing::EnterScore(*GameManager::Current(), Me, /*hole=*/1, /*strokes=*/5); // Then it rains.
    REQUIRE_FALSE(Await(GameManager::Exit({.EndGame = true, .RouteToLandingPage = true})));
    REQUIRE(Sees("Your round counts as soon as every hole has a score."));
    Tap("View leaderboard");
    // The leaderboard is a link that leaves the app, so the simulated phone is asked what was
    // opened.
    CHECK(Phone<Device::SimulatedLinks>().Opened.back() == competition.LeaderboardUrl);
}

TEST_CASE_FIXTURE(
    FormatsTest, "A competition whose first answer got lost costs one attempt, however late the second try")
{
    OpenCompetitions();
    Tap("Weekly Medal");
    Tap("Take part");
    // Holds the answer back until the client gives up, so the golfer can't know whether the round
    // was started.
    Server.Hold("POST rounds");
    Tap("Start the round");
    REQUIRE(Sees("took too long to answer"));
    Server.Restore();
    Tap("OK");
    // The second try has to be taken for the same start even after this time, or it would cost
    // another attempt.
    AdvanceClock(TimeSpan::FromMinutes(15));
    Tap("Start the round");
    REQUIRE(WaitUntil([] { return OpenRoute().starts_with("/enterscore"); }));
    auto const competition =
        Await(Services::Need<Setup::CompetitionService>().API.Get(GameManager::Current()->Competition.Id)).Value();
    CHECK(competition.AttemptsRemaining == 2);
}

TEST_CASE_FIXTURE(
    FormatsTest, "Who closes a competition while it starts goes on with the own round, and gets the same attempt later")
{
    OpenCompetitions();
    auto const start = [&] {
        Tap("Weekly Medal");
        Tap("Take part");
        Tap("Start the round");
    };
    auto const own = GameManager::Current();
    // Keeps the start pending, so that it can be closed halfway.
    Server.Hold("POST rounds");
    start();
    PressBack();
    // The answer comes after the golfer has left. It must neither replace the own game nor open
    // another screen.
    Server.Release("POST rounds");
    Settle();
    CHECK(GameManager::Current() == own);
    CHECK(OpenRoute() == "/coursesetup/wizard");

    TapNode("NextButton");
    start();
    REQUIRE(WaitUntil([] { return OpenRoute().starts_with("/enterscore"); }));
    // Counts both starts: the second one goes on with the round that the first had been given,
    // without asking for another.
    CHECK(Server.Count("POST rounds") == 1);
}

TEST_CASE_FIXTURE(FormatsTest, "The notice of an organiser's round can be tried again, and opens the fetched game")
{
    Start(StrokePlayIndividual, 3);
    Round()->IsConfigured = true;
    // The game has to be on the server before it is cleared here, as the notice fetches it from
    // there.
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    GameManager::Clear();
    Server.Disconnect();
    Setup::TallisGameStateNotification::Open(Current, Round(), {});
    REQUIRE(Sees("Try again"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Guest 2"));
    Tap("Open game");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/enterscore"); }));
    // Compares ids, since the game opened was fetched and needn't be the same object as the one of
    // the test.
    CHECK(GameManager::Current()->Id() == Current->Id());

    Shell::AppCanvas::Instance()->OpenResourceToView("UI/Elements/TallisGameReloadOverlay");
    Settle();
    Server.Disconnect();
    Tap("Refresh");
    Settle();
    Server.Restore();
    // The button must still be there after the failed refresh. Only one that succeeds closes the
    // overlay.
    Tap("Refresh");
    CHECK(Gone("Refresh"));
}
