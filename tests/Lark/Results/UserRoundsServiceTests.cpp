/*
 * Exercises the service behind a golfer's list of rounds against the simulated server: paging and
 * counting, removing a round, and naming a new game. RoundsTest signs in, waits for tasks and
 * notes how each removal ended. A removal asks its questions on screen while its task is pending,
 * so a test starts it, taps the answers and only then awaits it. Forced refreshes and the totals
 * from the statistics show whether the server really changed.
 */
#include "Lark/Results/Services/UserRoundsService.h"

#include "Lark/Api/Pager.h"
#include "Lark/GameSession/RoundTest.h"

using namespace Lark;
using namespace Lark::Results;

namespace {

struct RoundsTest : Testing::AppTest {
    // Members are initialised in the order they are declared, so the golfer is signed in before
    // the service is fetched.
    int64_t UserId = SignIn();
    UserRoundsService& Rounds = Services::Need<UserRoundsService>();
    std::string Outcomes;

    // Stops the test if the task doesn't complete in time. A Task<void> has no value to return, so
    // that branch is left out for it.
    template<typename T>
    T Await(Task<T> task)
    {
        REQUIRE(WaitUntil([&] { return task.IsCompleted(); }));
        if constexpr (!std::is_void_v<T>)
            return task.Value();
    }
    std::vector<LegacyRoundPtr> Load(RoundPagerPtr const& pager)
    {
        Await(pager->Next());
        return pager->Data();
    }
    // Finds a completed round with this many players that the golfer created outside any
    // tournament or parent event. The refresh is forced so that a round removed earlier in the
    // test isn't found again.
    LegacyRoundPtr FindOwn(int playerCount)
    {
        auto const all = Load(Rounds.ListsAPI.GetPager(RoundPagerType::All, 0, /*forceRefresh=*/true));
        auto const found = std::ranges::find_if(all, [&](auto const& round) {
            return round->CreatorId == UserId && round->PlayerCount == playerCount && round->GameCompleted
                && round->TournamentType.empty() && round->Parent.EventId == 0;
        });
        REQUIRE(found != all.end());
        return *found;
    }
    Task<> Delete(LegacyRoundPtr const& round, std::string const& name = "round")
    {
        // Both callbacks capture by copy, which also copies the name behind the reference, so they
        // can run after the caller's string is gone.
        return Rounds.DeleteRound(
            round, [=, this] { Outcomes += name + " deleted;"; }, [=, this] { Outcomes += name + " kept;"; }, "Test");
    }
    int Total(int64_t userId) { return Await(Rounds.StatsAPI.UserGameStats(userId)).Value().TotalRoundsPlayed; }
};

}

TEST_CASE_FIXTURE(RoundsTest, "Pagers are shared until they are refreshed or the user goes, and agree with the counts")
{
    auto& lists = Rounds.ListsAPI;
    auto const all = lists.GetPager(RoundPagerType::All, 0);
    // A user id of 0 means the golfer who is signed in, so both calls yield the same pager.
    CHECK(lists.GetPager(RoundPagerType::All, UserId) == all);
    auto const stats = Await(Rounds.StatsAPI.UserGameStats(UserId)).Value();
    CHECK(std::ranges::count_if(Load(all), &LegacyRoundObject::GameCompleted) == stats.TotalRoundsPlayed);
    CHECK(Load(lists.GetPager(RoundPagerType::Simulator, 0)).size() == stats.SimulatorRoundsPlayed);
    CHECK(stats.Seasonal.value().size() >= 2);
    CHECK(Load(lists.CreateSearchPager(RoundPagerType::Hcp, UserId, "maja f")).at(0)->HcpRoundStatus
        != Handicaps::WHSRoundStatus::NONE);
    CHECK(Load(lists.GetCoursePager(0, all->Data().at(0)->CourseId)).at(0)->RoundId == all->Data().at(0)->RoundId);
    CHECK(!Await(Rounds.GamesAPI.GetPlayedWith()).Value().empty());

    SignOut();
    SignIn();
    // The old pager is still held here, so the new one can't have the same address by chance.
    CHECK(lists.GetPager(RoundPagerType::All, 0) != all);
}

TEST_CASE_FIXTURE(RoundsTest, "A round is removed once the user and the server have agreed")
{
    auto const round = FindOwn(1);
    int const before = Total(UserId);
    // The first removal is declined and leaves the round in place, so the same round can be
    // removed by the second.
    auto removal = Delete(round);
    Tap("No, keep this round");
    Await(removal);

    Settle();
    removal = Delete(round);
    Tap("Yes, remove this round");
    Await(removal);
    CHECK(Total(UserId) == before - 1);

    Settle();
    SUBCASE("the server fails") { Server.Fail("DELETE game/*"); }
    // A 404 that comes from something in between must not pass for a round that is already gone,
    // so the round is kept.
    SUBCASE("the login page of a hotel answers") { Server.Intercept("DELETE game/*", 404); }
    removal = Delete(FindOwn(1));
    Tap("Yes, remove this round");
    Await(removal);
    CHECK(Outcomes == "round kept;round deleted;round kept;");
}

TEST_CASE_FIXTURE(RoundsTest, "A tournament's played round leaves one's own history alone, also its organiser's")
{
    // Holds the golfer of the previous pass, starting with the one the fixture signed in. That
    // golfer's total must stay the same while the current one's drops by one.
    int64_t other = UserId;
    for (char const* const golfer : {"henrik.sandell", "nora.lindqvist"}) {
        CAPTURE(std::string(golfer));
        SignOut();
        UserId = SignIn(golfer);
        auto const all = Load(Rounds.ListsAPI.GetPager(RoundPagerType::All, 0, /*forceRefresh=*/true));
        auto const round = std::ranges::find_if(
            all, [](auto const& other) { return other->TournamentType == "user" && other->GameCompleted; });
        REQUIRE(round != all.end());
        int const own = Total(UserId), others = Total(other);
        auto const removal = Delete(*round);
        CHECK(Sees("The others keep it, with your scores"));
        Tap("Yes, remove this round");
        Await(removal);
        CHECK(Total(UserId) == own - 1);
        CHECK(Total(other) == others);
        auto const isOfTournament = [&](auto const& other) { return other->EventId == (*round)->EventId; };
        CHECK(std::ranges::count_if(
                  Load(Rounds.ListsAPI.GetPager(RoundPagerType::All, 0, /*forceRefresh=*/true)), isOfTournament)
            == std::ranges::count_if(all, isOfTournament) - 1); // The one to come stays.
        other = UserId;
    }
}

TEST_CASE_FIXTURE(RoundsTest, "A round that is gone already can be removed, but not where the server has no such call")
{
    int64_t const gameId = 5, roundId = 987654;
    // No answer was set up for this call, and the result is false. A 404 for the round itself, as
    // set below, counts as success, since the round is gone either way.
    CHECK_FALSE(Await(Rounds.GamesAPI.HideRound(gameId, roundId)));
    Server.Fail("DELETE round/*", {.Status = 404});
    CHECK(Await(Rounds.GamesAPI.HideRound(gameId, roundId)));
}

TEST_CASE_FIXTURE(RoundsTest, "The creator leaves a round to the others, or deletes it for all")
{
    // The number is how many rounds the other player loses: none if the creator only steps out,
    // one if the round is deleted for all.
    for (auto const& [button, lost] : {std::pair("Remove myself", 0), {"Delete the entire round", 1}}) {
        auto const round = FindOwn(2);
        auto const otherId = round->WithPlayers.at(0).ProfileId;
        int const before = Total(otherId);
        auto const removal = Delete(round);
        Tap(button);
        if (lost) {
            Tap("Delete this round");
        } else {
            Tap("Yes, remove this round");
            auto const name = round->WithPlayers.at(0).FullName();
            Tap(name);
            CHECK(Sees("New owner"));
            // A second tap on the same name takes the choice back. Confirming without a new owner
            // must not end the removal, so the name is tapped once more before the final
            // "Confirm".
            Tap(name);
            CHECK(Gone("New owner"));
            Tap("Confirm");
            CHECK(!removal.IsCompleted());
            Tap(name);
            Tap("Confirm");
            Await(removal);
            CHECK(Server.Last("DELETE game/*").Query.find("newCreatorId=" + std::to_string(otherId))
                != std::string::npos);
        }
        Await(removal);
        CHECK(Total(otherId) == before - lost);
        Settle();
    }
    CHECK(Outcomes == "round deleted;round deleted;");
}

TEST_CASE_FIXTURE(
    RoundsTest, "Leaving Red vs Blue drops all its rounds, and a second removal doesn't take over the first")
{
    // Two of the three rounds share the parent event 12, and the third stands alone.
    Server.Replace("GET ongoingrounds", R"([{"EventId":13,"RoundId":1,"Parent":{"EventId":12,"TournamentType":"rvb"}},
        {"EventId":14,"RoundId":2,"Parent":{"EventId":12,"TournamentType":"rvb"}},{"EventId":15,"RoundId":3,"TournamentType":"user"}])");
    auto const ongoing = Await(Rounds.GamesAPI.OngoingRounds(UserId, /*forceRefresh=*/true)).Value();
    std::vector<int64_t> removed;
    auto const listener = Rounds.GamesAPI.OnEventRemoved.Add([&](int64_t id) { removed.push_back(id); });

    Delete(ongoing.at(2), "first");
    // Starting the second removal ends the first one, still waiting for its answer, as kept.
    // "Leave" therefore answers the second only.
    auto const second = Delete(ongoing.at(0), "second");
    Tap("Leave");
    Await(second);

    CHECK(Outcomes == "first kept;second deleted;"); // The server has no such game, which counts as deleted.
    // The call goes to the parent event 12 instead of the round's own 13, and names no new
    // creator. Listeners still hear of each round's event, 13 and 14, and one ongoing round
    // remains.
    CHECK(Server.Last("DELETE game/12").Query.find("newCreatorId=0") != std::string::npos);
    CHECK(removed == std::vector<int64_t>{13, 14});
    CHECK(Rounds.GamesAPI.OngoingRoundsNoFetch(UserId).value().size() == 1);
}

TEST_CASE_FIXTURE(RoundsTest, "An organiser's round can't be removed")
{
    // The removal ends without a question, and neither callback runs.
    Await(Delete(std::make_shared<LegacyRoundObject>(LegacyRoundObject{.EventId = 5, .TournamentType = "org"})));
    CHECK(Sees("Only the event organizer"));
    CHECK(Outcomes.empty());
}

TEST_CASE_FIXTURE(RoundsTest, "A further game of the day gets the next number")
{
    DateTime const today(2027, 5, 1);
    auto const base = Rounds.GenerateNameForGame(today);
    // The names held add up over the passes. " again" and " (x)" carry no number, so the next is
    // 2; " (5)" leads to 6, and adding " (2)" afterwards keeps it at 6 because the highest number
    // counts, not the latest.
    for (auto const& [held, next] :
        {std::pair(" again", " (2)"), {" (x)", " (2)"}, {" (5)", " (6)"}, {" (2)", " (6)"}}) {
        Rounds.ListsAPI.GetPager(RoundPagerType::All, 0)
            ->AddItem(std::make_shared<LegacyRoundObject>(LegacyRoundObject{.Name = base + held}));
        CHECK(Rounds.GenerateNameForGame(today) == base + next);
        CHECK(Rounds.IsGeneratedName(base + next, today));
    }
}

TEST_CASE_FIXTURE(GameSession::RoundTest, "A further round of the day gets the next number also without a network")
{
    DateTime const today(2027, 5, 1);
    auto& rounds = Services::Need<UserRoundsService>();
    Server.Disconnect();
    auto const name = rounds.GenerateNameForGame(today);
    Make(Game::GameFormat::StrokePlayIndividual, 1);
    // With the server out of reach, the name of the game on the phone is what marks it as taken.
    Current->SetName(name);
    Settle();
    CHECK(rounds.GenerateNameForGame(today) == name + " (2)");
}
