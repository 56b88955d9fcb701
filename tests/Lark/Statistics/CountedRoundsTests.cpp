/*
 * Plays one round of each kind and checks how much it adds to the golfer's figures, and at the end
 * how much all of them add for a friend. Only differences are compared, so rounds played earlier
 * don't matter. The order of the sign-ins does: the friend's figures are read before the first
 * round, and the golfer has to be signed in while the rounds are made.
 */
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Services/StatsAPI.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Game;

namespace {

struct Counts {
    int Rounds = 0; // Of the history.
    int Holes = 0;
    int Scores = 0; // Those of which averages and the best score are made.

    bool operator==(Counts const&) const = default;
    Counts operator-(Counts const& other) const
    {
        return {Rounds - other.Rounds, Holes - other.Holes, Scores - other.Scores};
    }
};

struct CountingTest : GameSession::RoundTest {
    // What the phone shows of Nora's rounds to whoever is signed in.
    Counts Read()
    {
        auto const history = Await(Services::Need<Results::UserRoundsService>().StatsAPI.UserGameStats(Me));
        // The refresh is forced so that the round just ended is among the figures.
        auto const stats = Await(Statistics::StatsAPI::FetchUserStatsById(Me, {}, /*forceRefresh=*/true));
        REQUIRE(!history.HasError());
        REQUIRE(!stats.HasError());
        auto const all = stats.Value()->GetByTypeGroupAndPath(Statistics::StatsListType::All);
        return {history.Value().TotalRoundsPlayed, all->HolesPlayed.value_or(0), all->ValidRoundsPlayed.value_or(0)};
    }
    Counts ReadAs(std::string_view golfer)
    {
        SignOut();
        // Me stays the same whoever signs in, so Read still asks for the same golfer's rounds.
        SignIn(golfer);
        return Read();
    }
};

}

TEST_CASE_FIXTURE(CountingTest, "The phone shows each kind of round in the same figures to its golfer and to a friend")
{
    auto const friendBefore = ReadAs("henrik.sandell");
    auto before = ReadAs("nora.lindqvist");
    Counts ofFriend;
    struct Kind {
        char const* Name;
        int LastHole;
        bool IsSimulator;
        bool IsPrivate;
        int64_t Format;
        Counts Expected;
    };
    constexpr auto alone = GameFormat::StrokePlayIndividual;
    // The expected numbers are rounds, holes and scores. Three holes count as a round and as holes
    // but make no score; a team's one ball counts as a round alone.
    for (auto const& kind : {
             Kind{"eighteen holes", 18, false, false, alone, {1, 18, 1}},
             Kind{"broken off", 3, false, false, alone, {1, 3, 0}},
             Kind{"in a simulator", 18, true, false, alone, {1, 18, 1}},
             Kind{"private", 18, false, true, alone, {1, 18, 1}},
             Kind{"a team's one ball", 18, false, false, GameFormat::StrokePlayScramble, {1, 0, 0}},
         }) {
        CAPTURE(kind.Name);
        Make(kind.Format, 2);
        Round()->SetIsSimulator(kind.IsSimulator);
        Current->SetIsPrivate(kind.IsPrivate);
        // A team with one ball has one score, so the team's id takes the golfer's place before the
        // holes are entered.
        if (kind.Format != alone)
            Ids.front() = Current->GetTeamsByUserId(Me).front()->Id;
        Enter(0, 1, kind.LastHole, 5);
        REQUIRE(!Await(GameSession::GameManager::Exit({.EndGame = true})));
        auto const after = Read();
        CHECK(after - before == kind.Expected);
        before = after;
        if (!kind.IsPrivate)
            ofFriend = ofFriend - (Counts{} - kind.Expected);
    }
    // Without the private round the friend sees 4 rounds, 18 + 3 + 18 + 0 = 39 holes and 2 scores
    // more.
    CHECK(ReadAs("henrik.sandell") - friendBefore == ofFriend);
}
