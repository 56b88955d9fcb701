// From the home page to the first score, by tapping alone.
#include "Backend/Database.h"
#include "Device/Links.h"
#include "Lark/AppTest.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/NewRound.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Game::GameFormat;
namespace GameManager = GameSession::GameManager;

namespace {

// Takes a golfer through the whole app and finally compares the result with the server's copy of
// the game. Signing in happens while the members are initialised, so the golfer is known before
// the constructor's body runs. Map tiles are cut off because no test here needs them.
struct WholeSetupTest : Testing::AppTest {
    int64_t const Me = SignIn();
    bool IsOffline = false;

    WholeSetupTest() { Server.Disconnect("GET static/tiles/*/*/*/*"); }

    void Reach(std::string const& route)
    {
        REQUIRE(WaitUntil([&] { return OpenRoute().starts_with(route); }));
        Settle();
    }

    void TapPlay()
    {
        TapNode("PlayButton");
        Settle();
        // A golfer with unfinished rounds gets a list of them first, and the new round starts from
        // there.
        if (OpenRoute() == "/openrounds")
            TapNode("NewRound");
        Setup::TapNewRound(*this);
        Reach("/coursesetup/wizard");
        Tap("Not now"); // The phone's location is off.
        Settle();
    }

    // A test that calls this runs twice. Without a network the course is known from an earlier look at it.
    void BeginWithAndWithoutNetwork()
    {
        Server.Replace("GET competitions", "[]");
        // The app must have its course list before the network may go, as the offline run can't
        // fetch one later.
        REQUIRE(WaitUntil([] { return !Services::Need<Courses::CourseAPI>().GetCourseList().empty(); }));
        // Empty on purpose: doctest runs the test once for each subcase, and this one goes
        // straight to the play button below.
        SUBCASE("With a network") {}
        SUBCASE("Without one")
        {
            // Opening the wizard stores the proposed course on the phone. That has to come before
            // the disconnection, and the cancelled round must not be waiting after the restart.
            TapPlay();
            TapNode("CancelButton");
            Settle();
            Server.Disconnect();
            Restart();
            // Read later when the group is filled, because acquaintances can't be listed without a
            // network.
            IsOffline = true;
        }
        TapPlay();
    }

    void Next(std::string const& route)
    {
        TapNode("NextButton");
        Reach(route);
    }

    // Finds the row by both of its texts, since a title such as "Match play" can belong to several
    // formats that differ in the subtitle.
    void ChooseFormat(std::string const& title, std::string const& subtitle)
    {
        TapNode("PrimaryFormat");
        Reach("/gamesetup/gameformat/list");
        auto const rows = Canvas()->GetComponentsInChildren<Setup::GameFormatListElement>();
        auto const row = std::ranges::find_if(rows, [&](Stage::Component const* candidate) {
            auto const labels = candidate->GetNode()->GetComponentsInChildren<Stage::Label>();
            return std::ranges::count(labels, title, &Stage::Label::Text) > 0
                && std::ranges::count(labels, subtitle, &Stage::Label::Text) > 0;
        });
        REQUIRE(row != rows.end());
        // A row below Y 200 is too low to tap, so the list is dragged upwards and the position
        // read again, at most ten times. The drag is spread over 120 frames to move the list
        // steadily instead of flinging it.
        for (int drags = 0; drags < 10 && (*row)->GetNode()->WorldPosition().Y < 200; ++drags) {
            Drag({540, 600}, {540, 1100}, /*frames=*/120);
            Settle();
        }
        Tap((*row)->GetNode()->WorldPosition());
        TapNode("SelectButton");
        Reach("/gamesetup/wizard");
    }

    void AddGuest(std::string const& lastName)
    {
        Tap("Add temporary player");
        Type("First name", "Ada");
        Type("Last name", lastName);
        TapNode("Create");
        Reach("/gamesetup/groups/addplayer");
    }

    // Two of the golfer's acquaintances, and a guest. After a start without a network there are only guests.
    void FillGroup()
    {
        TapNode("Free");
        // The golfer is already in the group, so the first addition makes two of four. The counter
        // is checked after each one, so that the next tap doesn't come before the last player has
        // been added.
        for (auto const* const count : {"2/4", "3/4"}) {
            if (IsOffline)
                AddGuest("King");
            else
                TapNode("Unticked");
            REQUIRE(Sees(count));
        }
        // In both runs the last place goes to this guest. The offline guests before have another
        // surname, so a test can count this one.
        AddGuest("Byron");
        REQUIRE(Sees("4/4"));
        Tap("Done");
    }

    // Enters a score, and returns the game as the server has it once there is a network.
    Game::GameEventPtr ScoreFirstHole(int hole = 1)
    {
        Reach("/enterscore/");
        CHECK(GameManager::CurrentHole() == hole);
        TapNode("Rows/Row/Tile");
        TapNode("Key7");
        Settle();
        // Ends the disconnection of the offline run, so that the score and the game made without a
        // network can be sent. Syncing any earlier would fail.
        Server.Restore();
        REQUIRE(!Await(GameManager::ForceIndependentSync()));
        // The id is read after the sync, because a game that was begun offline is not known to the
        // server before that.
        auto const stored = Await(Services::Need<GameSession::GameService>().GameAPI.LoadById(
            std::to_string(GameManager::Current()->Id()), GameSession::GameIdType::Event));
        REQUIRE(!stored.HasError());
        auto const scores = stored.Value()->GetHoleScoresByUserId(GameManager::CurrentRoundId(), Me);
        // Exactly one score: a duplicate from the sync, or a score lost in it, would show here.
        REQUIRE(scores.size() == 1);
        CHECK(scores.front()->HoleNumber == hole);
        CHECK(scores.front()->Strokes == 7);
        return stored.Value();
    }
};

}

TEST_CASE_FIXTURE(WholeSetupTest, "A stroke-play four-ball with a guest")
{
    BeginWithAndWithoutNetwork();
    Next("/gamesetup/wizard");
    Next("/groupmanagement/wizard");
    FillGroup();
    Tap("Start round");

    auto const game = ScoreFirstHole();
    CHECK(game->Rounds.front()->PrimaryGame() == StrokePlayIndividual);
    auto const players = game->GetPlayersByGroupId(game->Groups.front()->Id());
    // The golfer and three additions, whether those were acquaintances or guests.
    REQUIRE(players.size() == 4);
    CHECK(std::ranges::count_if(players, [](auto const& player) { return player->LastName == "Byron"; }) == 1);
}

TEST_CASE_FIXTURE(
    WholeSetupTest, "A round that waits for its start over night begins on the day on which it is started")
{
    TapPlay();
    Next("/gamesetup/wizard");
    Next("/groupmanagement/wizard");
    // The night passes with the group page open, after the round has already been given a date and
    // a name. Starting it must renew both.
    AdvanceClock(TimeSpan::FromDays(1));
    Tap("Start round");
    Reach("/enterscore/");
    auto const game = GameManager::Current();
    CHECK(Game::GameTimeUtils::DaysUntil(*game, game->Rounds.front()) == 0);
    CHECK(
        Results::UserRoundsService::IsGeneratedName(game->Name(), Game::GameTimeUtils::GetAdjustedTimeForGame(*game)));
}

TEST_CASE_FIXTURE(WholeSetupTest, "A better-ball match")
{
    BeginWithAndWithoutNetwork();
    Next("/gamesetup/wizard");
    ChooseFormat("Match play", "Better ball");
    Next("/groupmanagement/wizard");
    FillGroup();
    Tap("Start round");

    auto const game = ScoreFirstHole();
    CHECK(game->Rounds.front()->PrimaryGame() == MatchPlayBetterBall);
    auto const teams = game->GetTeams();
    // Four players in a better-ball match form two pairs, without anybody having been assigned to
    // a team by hand.
    REQUIRE(teams.size() == 2);
    for (auto const& team : teams)
        CHECK(game->GetPlayersByTeamId(team->Id).size() == 2);
}

TEST_CASE_FIXTURE(WholeSetupTest, "A nine-hole Stableford with a contest")
{
    BeginWithAndWithoutNetwork();
    Tap("Back 9");
    Next("/gamesetup/wizard");
    ChooseFormat("Stableford", "Individual");
    TapNode("Contests");
    Tap("Closest to");
    Settle();
    // Taps the last hole on offer. The choices are limited to par 3 holes of the nine being
    // played, which the checks at the end confirm on the server's copy.
    Tap(FindNode("ClosestToPin/Mask/Choices/Holes")->Children().back()->WorldPosition());
    Tap("Done");
    Next("/groupmanagement/wizard");
    Tap("Start round");

    // The back nine begins on 10, so that is the hole on which the first score is expected. No
    // group was filled, so the golfer plays alone.
    auto const game = ScoreFirstHole(10);
    auto const round = game->Rounds.front();
    CHECK(round->PrimaryGame() == StablefordIndividual);
    CHECK(round->HolesType() == Game::HolesType::Back9);
    REQUIRE(round->Contests.ClosestToPin.size() == 1);
    CHECK(round->Contests.ClosestToPin.front() >= 10);
    CHECK(game->Courses.front()->GetHole(round->Contests.ClosestToPin.front()).Par == 3);
}

TEST_CASE_FIXTURE(WholeSetupTest, "An organiser's game shows its start list, and takes scores but no other changes")
{
    Open("/profile/" + std::to_string(Me) + "/playedrounds/all");
    Tap("Harbour Open");
    REQUIRE(Sees("Open game"));
    CHECK(Shows("Nora Lindqvist"));
    TapNode("SiteButton");
    CHECK(Phone<Device::SimulatedLinks>().Opened.back() == "https://lark.example/harbour-open");
    Tap("Open game");
    Reach("/enterscore/");

    // Changes the name on the phone alone. The sync that follows has to deliver the score but
    // bring back the organiser's name.
    GameManager::Current()->SetName("Nora's Open");
    auto const game = ScoreFirstHole();
    CHECK(game->IsReadOnly);
    CHECK(game->Name() == "Harbour Open");
}

TEST_CASE_FIXTURE(WholeSetupTest, "The notice of a round that its organiser has just closed leads back to the list")
{
    Open("/profile/" + std::to_string(Me) + "/playedrounds/all");
    Tap("Harbour Open");
    REQUIRE(Sees("Open game"));
    // This first visit loads the game while scoring is still open, so the phone holds an outdated
    // copy when the round is closed.
    Tap("icon:close");

    // Written straight into the server's database, so the phone isn't told. The json() call stores
    // the setting as an object; a plain parameter would be stored as a string.
    Server.Db().Execute("UPDATE Games SET Record = json_set(Record, '$.Rounds[0].GenericConfig', json(?)) "
                        "WHERE json_extract(Record, '$.Name') = 'Harbour Open'",
        R"({"IsScoringDisabled":true})");
    Tap("Harbour Open");
    REQUIRE(Sees(Texts::ScriptLocalization::Get("Tallis_Notification_ScoringDisabled")));
    Tap("icon:close");
    Settle();
    // Closing the notice must return to a filled list, not to a page that offers to load again.
    CHECK(!Shows("Refresh"));
}
