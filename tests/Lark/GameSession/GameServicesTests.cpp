/*
 * Tests services around a game: hole notes, community and challenge rankings, scorecard texts,
 * analytics and the ready-made test game. They run on the RoundTest fixture, whose server can be
 * told to fail, to give a fixed answer and to count requests, so a cached value shows by the
 * request that is not made. Signing out and in as another golfer shows which values belong to one
 * golfer. For analytics, a recorder takes the place of the real receivers and keeps what was
 * logged.
 */
#include <algorithm>

#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Api/Session.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameTestUtils.h"
#include "Lark/GameSession/Services/HoleNotesService.h"
#include "Lark/GameSession/Services/LeaderboardsAPI.h"

namespace Lark::GameSession {

namespace {

// Keeps the logged events and ignores the other calls. Events is a multimap because a test has to
// notice when the same name is logged twice.
struct RecordedEvents : Analytics::IAnalyticsService {
    std::multimap<std::string, Properties> Events;

    void Initialize() override {}
    void SetUser(Api::UserObject const&) override {}
    void OnLoggedIn(int64_t) override {}
    void OnLoggedOut() override {}
    void SendPushToken(std::string const&, std::string const&, bool) override {}
    void SetUserProp(std::string const&, std::string const&) override {}
    void RegisterSuperProp(std::string const&, std::string const&) override {}
    void LogEvent(std::string const& name, Properties const& properties) override { Events.emplace(name, properties); }
};

}

TEST_CASE_FIXTURE(RoundTest, "A hole note is cached once the server has it, and only for its golfer")
{
    using Notes = HoleNotesAPI::Notes;
    auto& api = Services::Need<HoleNotesService>().API;
    // Value() needs a successful answer, so this serves only the steps where the fetch has to
    // work.
    auto const fetch = [&](bool force = false) { return Await(api.FetchByIds(1002, force)).Value(); };
    CHECK(Await(api.FetchByIds(0)).Error() == Error::InvalidParameters());
    CHECK(!Await(api.SetNote(1002, {5, "Aim left", true})));
    CHECK(fetch() == Notes{{5, "Aim left", true}});

    // The refused write must leave the cached note as it was, text and flag alike.
    Server.Fail("PUT note", {.Status = 400});
    CHECK(Await(api.SetNote(1002, {5, "Aim right", false})));
    CHECK(fetch() == Notes{{5, "Aim left", true}});
    Server.Restore();

    CHECK(!Await(api.SetNote(1002, {6, "Lay up", false})));
    // An empty text stays in the cache as an entry without text, and its flag turns false although
    // true was passed.
    CHECK(!Await(api.SetNote(1002, {5, "", true})));
    CHECK(fetch() == Notes{{6, "Lay up", false}, {5, "", false}});
    // Three fetches have led to one request. Forcing asks the server again, and there the emptied
    // note is gone.
    CHECK(Server.Count("holenotes") == 1);
    CHECK(fetch(/*force=*/true) == Notes{{6, "Lay up", false}});

    SignOut();
    SignIn("henrik.sandell");
    // The notes cached for the first golfer must not show for the next one.
    CHECK(fetch().empty());
}

TEST_CASE_FIXTURE(RoundTest, "The community's rankings are in order, outlast a failure and go at sign-out")
{
    REQUIRE(!Await(LeaderboardsAPI::ForCommunityByUserId(Me)).HasError());
    Server.Fail("leaderboards");
    // The rankings are read after this failed request, so what follows checks those of the first,
    // successful one.
    CHECK(Await(LeaderboardsAPI::ForCommunityByUserId(Me)).HasError());

    auto const& rankings = LeaderboardsAPI::CommunityLeaderboard();
    for (std::string const type : {"strokes", "putts", "girs", "fairwaycenters", "mostrounds"}) {
        INFO(type);
        auto const entries = rankings.GetEntriesByType(type);
        REQUIRE((entries && entries->size() > 1));
        // Fewer strokes and putts are better, more of the others are. Negating the latter lets one
        // ascending check serve both: 5 before 3 becomes -5 before -3.
        int const sign = type == "strokes" || type == "putts" ? 1 : -1;
        CHECK(std::ranges::is_sorted(*entries, {}, [&](auto const& entry) { return sign * entry.Score; }));
        CHECK(std::ranges::all_of(
            *entries, [&](auto const& entry) { return entry.User->IsFriend || entry.User->UserId == Me; }));
    }
    auto const best = rankings.GetEntriesByType("strokes")->front().Score;
    CHECK((best > 60 && best < 100));

    Server.Restore();
    // The server answers again by now, so the error comes from asking for another user's id.
    CHECK(Await(LeaderboardsAPI::ForCommunityByUserId(Me + 1)).HasError());
    SignOut();
    CHECK(LeaderboardsAPI::CommunityLeaderboard().empty());
}

TEST_CASE_FIXTURE(
    RoundTest, "A challenge's id is one segment of the path, and a removed user stays out of the cached list")
{
    // The second list has an entry without a user, which has to survive the removal of user 7.
    Server.Replace("challenge/*/leaderboards",
        R"([{"Type":"all","Entries":[{"User":{"UserId":7}}]},{"Type":"friends","Entries":[{"User":{"UserId":7}},{}]}])");
    CHECK(Await(LeaderboardsAPI::ForChallengeById("  ")).HasError());
    // The removal names one list only, so "all" keeps its entry while "friends" goes from two to
    // one.
    Await(LeaderboardsAPI::ForChallengeById("a/b?c")).Value()->RemoveUser(7, "friends");
    // The slash and the question mark are escaped, or the id would be read as more segments and a
    // query.
    CHECK(Server.Last("leaderboards").Path == "2/challenge/a%2Fb%3Fc/leaderboards");

    auto const cached = Await(LeaderboardsAPI::ForChallengeById("a/b?c")).Value();
    CHECK(cached->GetEntriesByType("all")->size() == 1);
    CHECK(cached->GetEntriesByType("friends")->size() == 1);
    // The removal was made in the cached copy alone, so a forced request brings both entries back.
    CHECK(Await(LeaderboardsAPI::ForChallengeById("a/b?c", /*force=*/true)).Value()->at(1).Entries.size() == 2);
}

TEST_CASE_FIXTURE(RoundTest, "A group's cards and matches come once each, and a picked-up hole voids its totals")
{
    using namespace ScorecardExtensions;
    // Works out the leaderboard anew on every call, so it takes in scores entered in between.
    auto const groupCards = [&] {
        auto const leaderboard = Game::GameEngineBridge::GetLeaderboard(/*primary=*/true);
        return LeaderboardWrapperExtensions::GetScorecards(*leaderboard, *Current, *Group());
    };
    Start(Game::GameFormat::MatchPlayIndividual, 4);
    // Four golfers in singles make two matches, so a match must not be listed once for each of its
    // players.
    CHECK(groupCards().Matches.size() == 2);

    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Enter(0, 1, 18, 4);
    CHECK(TotalScore(*groupCards().Cards.at(0)) == "72");
    // Zero strokes stand for a picked-up hole. Hole 12 is on the back nine, so the front keeps 9 x
    // 4 = 36 while the back nine and the total show a dash.
    Enter(0, 12, 12, 0);
    auto card = *groupCards().Cards.at(0);
    CHECK(OutScoreString(card) == "36");
    CHECK(InScoreString(card) == "-");
    CHECK(TotalScoreWithNet(card).starts_with("-/"));
    CHECK(GetHole(card, 12)->Score == "-");
    CHECK(!GetHole(card, 19));

    // On a card for the back nine the first entry is hole 10, and hole 5 can't be found.
    card.HolesType = Game::HolesType::Back9;
    card.Holes[0]->Score = "7";
    CHECK(GetHole(card, 10)->Score == "7");
    CHECK(!GetHole(card, 5));
    CHECK(TotalPar(card) == card.InPar);
}

TEST_CASE_FIXTURE(RoundTest, "Analytics describe the game, and report only the first score of a round")
{
    auto const recorded = std::make_shared<RecordedEvents>();
    // The recorder is the only receiver of this service, so the counts below are free of events
    // from elsewhere.
    Analytics::AnalyticsService service(Services::Need<Api::ISession>(), {recorded});
    GameAnalytics analytics(service, Services::Need<Analytics::AdjustManager>(), nullptr);
    analytics.Log("Before");
    CHECK(recorded->Events.find("Before")->second.at("hasActiveGame") == "false");

    Start(Game::GameFormat::StrokePlayIndividual, 2);
    CHECK(Services::Need<Analytics::AnalyticsService>().GetCurrentEventId() == Current->Id());
    auto const score = std::make_shared<Game::HoleScore>();
    score->RoundId = Round()->Id();
    // The call before any entered score reports the start. The same call after Enter must not
    // report it again, hence a count of one.
    analytics.TrySendGameStartAnalytics(Current, score);
    Enter(0, 1, 1, 4);
    analytics.TrySendGameStartAnalytics(Current, score);
    Settle();
    REQUIRE(recorded->Events.count("GameStarted") == 1);
    CHECK(recorded->Events.find("GameStarted")->second.at("roundPlayersCount") == "2");
}

TEST_CASE_FIXTURE(RoundTest, "The test game has the golfer in its one group")
{
    auto const game = GameTestUtils::GetGame();
    CHECK(game->HasPlayerInRound(Me, game->Rounds.front()->Id()));
}

}
