/*
 * Checks what a golfer is told about a round and where its pages lead, in tournaments and in
 * Red-vs-Blue events. The first tests change a loaded game in memory and ask UserRoundStatus for
 * the text, so nothing has to be opened or tapped. The later ones walk the app by route and tap,
 * and change the clock, the server or the signed-in user between steps. Most load a game first,
 * which the pages and GameManager then work on, so the order of loading, opening and changing
 * matters throughout.
 */
#include "Lark/Tournaments/EventTest.h"

#include "Backend/Database.h"
#include "Backend/Time.h"
#include "Device/Clock.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundStatus.h"

using namespace Lark;
using Tournaments::EventTest;
using Tournaments::UserRoundStatus;
namespace GameManager = GameSession::GameManager;

namespace {

// The index counts from 0 and isn't checked, so the game must have that round. The routes take
// this id as their last part; it is the round's own id, not that of its game.
std::string IdOfRound(Game::GameEventPtr const& game, size_t index)
{
    return std::to_string(game->Rounds[index]->Id());
}

}

TEST_CASE_FIXTURE(EventTest, "A round of an event stands by the server's state, and else by its day")
{
    // An empty State leaves the decision to the day. Days is counted from today, and Text is the
    // whole label, not a part of it.
    struct Case {
        char const* State;
        int Days;
        char const* Text;
    };
    auto const game = Load("Friends' Cup Round 2");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    auto const round = game->Rounds.front();
    // Without a zone at the club the day is compared with the phone's own date, which is what the
    // start below is built from. A club in another zone could shift the result by a day.
    game->GetCourseByRoundId(round->Id())->ClubTimezone = {};
    auto const now = Device::Clock::Get().LocalNow();
    // "open" with a start in 9 days still reads "Open", so a state goes before the day. Without a
    // state the count stops at today: a start 3 days ago reads "Starting today" and not a negative
    // number.
    for (auto const& [state, days, text] : {Case{"create_groupings", 0, "Waiting for groups"}, Case{"open", 9, "Open"},
             Case{"scoring", 0, "Scoring"}, Case{"finished", 0, "Finished"}, Case{"", 5, "Starting in 5 days"},
             Case{"", 1, "Starting tomorrow"}, Case{"", 0, "Starting today"}, Case{"", -3, "Starting today"}}) {
        round->State = state;
        // Noon keeps the start well away from midnight, so the number of days doesn't depend on
        // the hour at which the test runs.
        round->SetStartTime(DateTime(now.Year(), now.Month(), now.Day(), 12).AddDays(days));
        CHECK(UserRoundStatus::Resolve(game, round).Text() == text);
    }
}

TEST_CASE_FIXTURE(EventTest, "The days until a round are counted at its club")
{
    auto const game = Load("Friends' Cup Round 2");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    auto const round = game->Rounds.front();
    // A state would decide the text before any day is counted.
    round->State = "";
    for (auto const zone : {"Pacific/Auckland", "Pacific/Pago_Pago"}) { // One of them has another date than the phone.
        // The reference is bound to the course's own field, as the assignment gives back what it
        // has assigned to. The status and the times below therefore use the same zone.
        auto const& club = game->GetCourseByRoundId(round->Id())->ClubTimezone = {.Name = zone};
        auto const today = TimezoneUtils::GetCurrentTimeInZone(club);
        // Both the date and the noon are taken at the club. With the phone's date the start could
        // fall on the club's yesterday or tomorrow, and "Starting today" would fail.
        auto const noon = TimezoneUtils::WithZone(DateTime(today.Year(), today.Month(), today.Day(), 12), club);
        round->SetStartTime(noon);
        CHECK(UserRoundStatus::Resolve(game, round).Text() == "Starting today");
        round->SetStartTime(noon.AddDays(3));
        CHECK(UserRoundStatus::Resolve(game, round).Text() == "Starting in 3 days");
    }
}

TEST_CASE_FIXTURE(EventTest, "Who organises a round without playing waits for no group once the players have theirs")
{
    auto const game = Load("Order of Merit");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    auto const round = game->Rounds[1];
    // The signed-in user stays the organiser but is no longer a player, so no group of their own
    // can be found for them.
    game->DeletePlayer(Shell::SignedInUserId());
    CHECK(UserRoundStatus::Resolve(game, round).Text().starts_with("Starting in"));
    // Only the date moves. The other players have their groups, so a start two days ago is enough
    // for "Open", although the user is in none.
    Game::GameTimeUtils::SetDateForRound(*game, round, ServerTime::Time().AddDays(-2));
    CHECK(UserRoundStatus::Resolve(game, round).Text() == "Open");

    // The date stays in the past, so the change from "Open" to "Waiting for groups" comes from the
    // missing players alone.
    for (auto const& player : game->GetPlayersByRoundId(round->Id()))
        game->DeletePlayer(player->UserId);
    CHECK(UserRoundStatus::Resolve(game, round).Text() == "Waiting for groups");
}

TEST_CASE_FIXTURE(EventTest,
    "A round is finished once its groups have ended it, or once the tournament is over, unless it is postponed")
{
    auto const game = Load("Order of Merit");
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    auto const round = game->Rounds[1];
    // The three cases part the two conditions: a past round is open while the tournament goes on
    // and finished once it is over, but a round moved to tomorrow stays ahead even then. The first
    // tuple gives the list its type; the others are converted to it.
    for (auto const& [isOver, days, text] :
        {std::tuple(false, -3, "Open"), {true, -3, "Finished"}, {true, 1, "Starting tomorrow"}}) {
        game->IsCompleted = isOver;
        Game::GameTimeUtils::SetDateForRound(*game, round, ServerTime::Time().AddDays(days));
        // Taken from the start that was just set. With -3 days the window closed a day ago, and
        // the first case still expects "Open", so its end alone doesn't finish a round.
        round->OpenUntil = round->StartTime().AddDays(2);
        CHECK(UserRoundStatus::Resolve(game, round).Text() == text);
    }
    game->IsCompleted = false; // Another round is to come.
    // The start is still tomorrow from the last case, and the tournament isn't over. Closed groups
    // finish the round all the same.
    for (auto const& group : game->GetGroups(round->Id()))
        group->Status = Game::RoundGroupStatus::Closed;
    CHECK(UserRoundStatus::Resolve(game, round).Text() == "Finished");

    auto const player = game->GetPlayers().back();
    // One open group with a player in it is enough to take "Finished" back, however many others
    // are closed.
    Game::GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true)
        ->AddPlayer(player, 0, /*order=*/1, Handicaps::WHSRoundStatus::NONE, /*teeboxId=*/0);
    CHECK(UserRoundStatus::Resolve(game, round).Text() != "Finished");
    player->HasLeft = true; // And plays on alone, perhaps.
    // The new group is still open, but its only player has left, so it no longer holds the round
    // up.
    CHECK(UserRoundStatus::Resolve(game, round).Text() == "Finished");
}

TEST_CASE_FIXTURE(EventTest, "The link to an event's leaderboard lets a stranger choose the round")
{
    // The test runs once for each subcase, so the code comes from one kind of event at a time. It
    // has to be read before signing out, while the first user can still load the event.
    std::string code;
    SUBCASE("Tournament") { code = Load("Order of Merit")->ViewCode; }
    SUBCASE("Red vs Blue") { code = LoadEvent("Friends' Cup")->ViewCode; }
    SignOut();
    SignIn("mikko.rantanen");
    Open("corvelapp://leaderboards/link/" + code);
    CHECK(Sees("Choose a round"));
    Tap("Round 1");
    Settle();
    CHECK(OpenRoute().starts_with("/leaderboards/"));
    // Two steps lead from the board to the landing page, so the link leaves no further page
    // behind.
    PressBack();
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(EventTest, "A round's button leads to the board before its day, and to the scores once it is open")
{
    auto const game = Load("Order of Merit");
    // The second round still lies ahead, and its groups are complete.
    Open("/multiround/roundstatus/" + IdOfRound(game, 1));
    CHECK(Sees("Starting in"));
    CHECK(Shows("All players are in groups"));
    Tap("View round");
    CHECK(OpenRoute() == "/leaderboards/" + IdOfRound(game, 1));

    // The clock is moved past the start of the second round, and the page is opened anew. The same
    // place now offers "Join round" instead of "View round".
    AdvanceClock(TimeSpan::FromDays(11));
    Open("/multiround/roundstatus/" + IdOfRound(game, 1));
    Tap("Join round");
    Settle();
    CHECK(OpenRoute() == "/enterscore/" + IdOfRound(game, 1));

    // In Red-vs-Blue each round is a game of its own, so this route takes the game's id and the
    // checks below use index 0.
    Open("/rvb/round/" + std::to_string(IdOf("Friends' Cup Round 2")));
    CHECK(Sees("View round"));
    CHECK(Shows("Round 2"));
    // The start is moved to this moment while the page is open. The button has to follow without
    // the page being opened again.
    GameManager::CurrentRound()->SetStartTime(DateTime::FromUnixSeconds(Backend::UnixNow()));
    Tap("Join round");
    Settle();
    CHECK(OpenRoute() == "/enterscore/" + IdOfRound(GameManager::Current(), 0));
    // Joining also makes the player's own group the current one, which the score page works on.
    CHECK(GameManager::CurrentGroup()->HasPlayer(Me));
}

TEST_CASE_FIXTURE(EventTest, "Nobody ends a tournament's round before it has a score, whatever was played before")
{
    auto const game = Load("Order of Merit");
    for (size_t round : {0, 1}) {
        Open("/settings/" + IdOfRound(game, round));
        Settle();
        // Expected for the second round only: with index 0 the comparison gives false, with index
        // 1 true. The scores of the first round must not make the second one ready to end.
        CHECK(Shows("You can end the round once there is a score") == (round == 1));
    }
}

TEST_CASE_FIXTURE(EventTest, "Who doesn't play in an event gets to its round's board")
{
    auto const id = IdOf("Friends' Cup Round 1");
    SignOut();
    SignIn("callum.strachan");
    Open("/rvb/round/" + std::to_string(id));
    Settle();
    CHECK(OpenRoute().starts_with("/leaderboards/"));
    PressBack();
    // The page that led here must not remain in the history, or going back would only lead to the
    // board again.
    CHECK_FALSE(OpenRoute().starts_with("/rvb/round"));
}

TEST_CASE_FIXTURE(EventTest, "The organiser opens a round again without a question, and ends it after one")
{
    // The same steps run for both kinds of event; only the game and the route differ.
    for (auto const& [name, route] : {std::pair("Order of Merit", "/multiround/roundmanagement/"),
             std::pair("Friends' Cup Round 1", "/rvb/roundmanagement/")}) {
        INFO(std::string(name));
        auto const game = Load(name);
        // Taken once and looked at again after each tap, so the page has to change these very
        // groups and not put others in their place.
        auto const groups = game->GetGroups(game->Rounds.front()->Id());
        auto const isClosed = [](auto const& group) { return group->Status == Game::RoundGroupStatus::Closed; };
        // Without a closed group there would be nothing to open again, and the check after the tap
        // would hold by itself.
        REQUIRE(std::ranges::any_of(groups, isClosed));
        Open(route + IdOfRound(game, 0));
        Tap("Re-open round");
        Settle();
        CHECK(std::ranges::none_of(groups, isClosed)); // Everybody can score on.
        Tap("End round for all groups");
        Settle();
        // The first tap has only brought up the question; until "Confirm" the round goes on.
        CHECK(game->Rounds.front()->IsCompleted == false);
        Tap("Confirm");
        CHECK(Sees("Re-open round"));
        Settle();
        CHECK(game->Rounds.front()->IsCompleted == true);

        Server.Disconnect();
        Tap("Re-open round"); // It is sent later, so the page shows it at once.
        Tap("OK");
        CHECK(Sees("End round for all groups"));
        // The waiting change is sent before the loop goes on, so the next event starts with a
        // connection and nothing left over.
        Server.Restore();
        Settle();
    }
}

TEST_CASE_FIXTURE(EventTest, "Every round can be removed but the last")
{
    for (auto const& [name, route] :
        {std::pair("Order of Merit", "/multiround/landingpage/"), std::pair("Friends' Cup", "/rvb/landingpage/")}) {
        INFO(std::string(name));
        Open(route + std::to_string(IdOf(name)));
        Tap("Round 2");
        TapNode("EditRound");
        Tap("Remove round");
        // The page asked its first question while the round had no score. This one arrives before
        // the answer, so the first "Confirm" must lead to a second question and not to the
        // removal.
        auto const score = std::make_shared<Game::HoleScore>(); // Its players begin during the question.
        score->RoundId = GameManager::CurrentRoundId();
        score->HoleNumber = 1;
        // Needs a first group with at least one player in it.
        score->UserId = GameManager::Current()->GetGroups(score->RoundId).front()->GetPlayers().front().UserId;
        score->Strokes = 5;
        GameManager::Current()->TryAddHoleScore(score, /*ignoreEvents=*/false);
        Tap("Confirm");
        CHECK(Sees("The round has scores"));
        Tap("Confirm");
        Settle();
        CHECK(OpenRoute().find("/landingpage") > 0);
        CHECK_FALSE(Shows("Round 2"));

        // Only this round is left, so the page gives a notice with "OK" and no way to confirm.
        Tap("Round 1");
        TapNode("EditRound");
        Tap("Remove round");
        CHECK(Sees("one round"));
        Tap("OK");
    }
}

TEST_CASE_FIXTURE(EventTest, "An event begins with the first of the rounds that are left")
{
    auto const game = Load("Order of Merit");
    auto const second = game->Rounds[1];
    // With equal starts the check after the removal would hold even if the event kept its old one.
    REQUIRE(game->StartTime() != second->StartTime());
    REQUIRE(!Await(GameManager::DeleteRound(game->Rounds.front()->Id())));
    CHECK(GameManager::Current()->StartTime() == second->StartTime());
    Open("/multiround/roundmanagement/" + std::to_string(second->Id()));
    // The number follows the place among the rounds that are left, so the former second round is
    // now the first.
    CHECK(Sees("Round 1"));
}

TEST_CASE_FIXTURE(EventTest, "A round that was deleted without a network doesn't count as the other one")
{
    auto const game = Load("Order of Merit");
    // Only the change of the game fails; other requests still get through.
    Server.Disconnect("PATCH game/*");
    // An error is expected here, yet the round stays deleted on the phone. The page must count
    // what is left there, which is one round.
    CHECK(Await(GameManager::DeleteRound(game->Rounds.back()->Id())));
    Open("/multiround/roundmanagement/" + IdOfRound(game, 0));
    Tap("Remove round");
    CHECK(Sees("Cannot delete last round"));
}

TEST_CASE_FIXTURE(EventTest, "Who chooses a round watches its board, or goes on to its groups")
{
    auto const game = Load("Order of Merit");
    Open("/multiround/selectround/" + IdOfRound(game, 1));
    // Set so that the choice leads to the board; the last part of the test goes to the groups
    // instead.
    GameManager::SetIsSpectating(true);
    // "F" stands for a player who has finished. The first round is played and the second isn't, so
    // this tells which round the leaderboard was made from.
    auto const isFinished = [] { return Game::GameEngineBridge::GetLeaderboard(true)->Players.front()->Thru == "F"; };
    Tap("Round 1");
    CHECK(OpenRoute() == "/leaderboards/" + IdOfRound(game, 0));
    CHECK(isFinished());
    // The route names the first round while the second is tapped, so it is the tap that has to
    // decide.
    Open("/multiround/selectround/" + IdOfRound(game, 0));
    Tap("Round 2");
    CHECK(OpenRoute() == "/leaderboards/" + IdOfRound(game, 1));
    CHECK_FALSE(isFinished());

    // Until then the second round can only be watched.
    AdvanceClock(TimeSpan::FromDays(9));
    // Makes the first round's game the current one. Choosing the second must switch to another
    // game, as the name below shows.
    Load("Friends' Cup Round 1");
    Open("/rvb/selectround/" + std::to_string(IdOf("Friends' Cup")));
    Tap("Round 2");
    Settle();
    CHECK(GameManager::Current()->Name() == "Friends' Cup Round 2");
    CHECK(OpenRoute() == "/rvb/selectgroup/" + IdOfRound(GameManager::Current(), 0));
}

TEST_CASE_FIXTURE(EventTest, "A round of an organiser's tournament is joined, watched or refused by who chooses it")
{
    // Written straight into the server's record and before anything is loaded, so the game arrives
    // with this type.
    Server.Db().Execute(
        "UPDATE Games SET Record = json_set(Record, '$.TournamentType', 'org') WHERE Id = ?", IdOf("Order of Merit"));
    // Sets the flags only after the page has settled, right before the tap, so that loading
    // doesn't replace them. It returns the round's id to compare routes with.
    auto const choose = [&](bool onlyWatches, bool isScoringDisabled) {
        Open("/landingpage");
        auto const game = Load("Order of Merit");
        Open("/multiround/selectround/" + IdOfRound(game, 1));
        Settle();
        game->IsViewOnly = onlyWatches;
        game->Rounds[1]->IsConfigured = true;
        game->Rounds[1]->GenericConfig.IsScoringDisabled = isScoringDisabled;
        Tap("Round 2");
        Settle();
        return IdOfRound(game, 1);
    };
    choose(/*onlyWatches=*/false, /*isScoringDisabled=*/false);
    CHECK(FindNode("TallisGameStateNotification"));
    Tap("icon:close");

    SignOut();
    SignIn("callum.strachan");
    auto const id = choose(/*onlyWatches=*/false, /*isScoringDisabled=*/false);
    CHECK(OpenRoute() == "/multiround/selectgroup/" + id);
    choose(/*onlyWatches=*/true, /*isScoringDisabled=*/false);
    CHECK(OpenRoute() == "/leaderboards/" + id);
    // The same watcher was led to the board a moment ago. Disabled scoring goes before that: the
    // message appears and the page stays.
    choose(/*onlyWatches=*/true, /*isScoringDisabled=*/true);
    CHECK(Sees("not open for scoring"));
    CHECK(OpenRoute().starts_with("/multiround/selectround"));
}

TEST_CASE_FIXTURE(EventTest, "Who looks at a round while another phone removes it is led to the tournament")
{
    // Each run enters one of the subcases, so the pointer is set before it is joined with the id.
    char const* route = nullptr;
    SUBCASE("managing it") { route = "/multiround/roundmanagement/"; }
    SUBCASE("on its page") { route = "/multiround/roundstatus/"; }
    SUBCASE("on its board") { route = "/leaderboards/"; }
    auto const game = Load("Order of Merit");
    Open(route + IdOfRound(game, 1));
    Settle();
    // Changes the current game in place, as news from another phone would. The last round is the
    // one that is open.
    GameManager::Current()->Rounds.back()->SetIsDeleted(true);
    CHECK(Sees("This round has been deleted"));
    CHECK(OpenRoute().starts_with("/multiround/landingpage/"));
}

TEST_CASE_FIXTURE(
    EventTest, "Who watches an event or a round that is deleted on another phone is told so, and led home")
{
    std::string route;
    SUBCASE("the event") { route = "/rvb/landingpage/" + std::to_string(IdOf("Friends' Cup")); }
    SUBCASE("a round's board")
    {
        SignIn("harriet.wainscott");
        route = "/leaderboards/" + IdOfRound(Load("Order of Merit"), 0);
    }
    Open(route);
    Settle();
    // Removed behind the app's back, so it can only learn of it by asking the server again.
    Server.Db().Execute("DELETE FROM Games");
    // Nothing is tapped in the meantime; the page has to find out by itself.
    Wait(35);
    CHECK(Sees("Game no longer available"));
    CHECK(OpenRoute() == "/landingpage");
}
