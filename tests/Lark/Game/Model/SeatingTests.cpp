/*
 * Checks how players are given places again after the edits of two phones have met in one game.
 * Each test builds such a state, partly past the game's own methods; then WhyToMove has to name
 * the right reasons and SeatPlayers has to settle them. SeatPlayers also takes earlier group
 * sizes, which tell a group that has grown too large from one that was so already.
 */
#include "Lark/Game/Model/Operations/Seating.h"

#include <doctest/doctest.h>

#include <map>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"

using namespace Lark;
using namespace Lark::Game;
using Seating::Reason;

namespace {

// What another phone has done reaches the game as it is, past the rules for edits.
struct SeatingTest : GameFixture {
    using GameFixture::GameFixture;

    // Speaks to the group itself instead of Game->AddPlayer. The player has to be in the game
    // already, as the pointer is fetched from there.
    void Place(int64_t userId, RoundGroupPtr const& group) const
    {
        group->AddPlayer(Game->GetPlayer(userId), -10, /*order=*/0, Handicaps::WHSRoundStatus::NONE, /*teeboxId=*/0);
    }
    // A single score on hole 1 is enough to protect a place or a team in the tests below.
    void Score(int64_t userId) const
    {
        auto const score = std::make_shared<HoleScore>();
        score->RoundId = Round->Id();
        score->UserId = userId;
        score->HoleNumber = 1;
        score->Strokes = 4;
        Game->TryAddHoleScore(score, /*ignoreEvents=*/true);
    }
    // Gives 0 for a player without a group.
    int64_t GroupOf(int64_t userId) const
    {
        auto const group = Game->GetGroupByUserId(Round->Id(), userId);
        return group ? group->Id() : 0;
    }

    // The others stay. Afterwards nobody has a reason left.
    void CheckSeating(Seating::GroupSizes const& former, std::map<int64_t, Reason> reasons) const
    {
        // Has to be read before the loop: reasons[...] adds an entry for a player who isn't named,
        // after which the map is no longer empty. Such an entry has the value 0, which has to be
        // Reason::None.
        bool const isAnyDue = !reasons.empty();
        for (auto const& player : Game->GetPlayers()) {
            CAPTURE(player->UserId);
            CHECK(Seating::WhyToMove(*Game, *Round, *player, former) == reasons[player->UserId]);
        }
        CHECK(Seating::SeatPlayers(*Game, former) == isAnyDue);
        for (auto const& player : Game->GetPlayers()) {
            CAPTURE(player->UserId);
            CHECK(Seating::WhyToMove(*Game, *Round, *player, former) == Reason::None);
        }
        // A second run has to find nothing to do, so that repeated seating comes to rest.
        CHECK(!Seating::SeatPlayers(*Game, former));
    }
};

}

TEST_CASE("Of those to whom two phones have given a full group's last place, the first one keeps it")
{
    SeatingTest test;
    // Room for five for a moment, so that player 6 can be added; the limit of four follows below.
    test.Round->SetGroupSize(5);
    auto const full = test.AddGroupOf({1, 2, 3, 4});
    auto const other = test.AddGroupOf({5});
    // Counted before player 6 arrives: four in the full group and one in the other.
    auto const former = Seating::CountPlayersInGroups(*test.Game);
    test.Add(6, full);
    test.Round->SetGroupSize(4);
    SUBCASE("who came last finds the next free place")
    {
        // The reason holds for the whole group of five, but one move settles it, and this falls to
        // player 6, who came last.
        test.CheckSeating(former,
            {{1, Reason::IsOneTooMany}, {2, Reason::IsOneTooMany}, {3, Reason::IsOneTooMany}, {4, Reason::IsOneTooMany},
                {6, Reason::IsOneTooMany}});
        CHECK(test.GroupOf(6) == other->Id());
        CHECK(full->GetPlayers().size() == 4);
    }
    SUBCASE("unless this one has scores")
    {
        // With a score player 6 stays, and player 4, the last of those without one, goes instead.
        test.Score(6);
        Seating::SeatPlayers(*test.Game, former);
        CHECK(test.GroupOf(6) == full->Id());
        CHECK(test.GroupOf(4) == other->Id());
    }
    SUBCASE("a group that was as large before keeps all")
    {
        // Counted now, the group already has five. It hasn't grown since, so it may stay above the
        // limit of four.
        test.CheckSeating(Seating::CountPlayersInGroups(*test.Game), {});
        CHECK(full->GetPlayers().size() == 5);
    }
}

TEST_CASE("Whoever has lost the place or the partner on another phone finds both again")
{
    SeatingTest test(GameFormat::StrokePlayBetterBall);
    auto const group = test.AddGroupOf({1, 2, 3});
    // Teams have two players here, so 3 is left alone and has room for a partner.
    REQUIRE(test.TeamOf(1) == test.TeamOf(2));
    test.Game->AddPlayerToPool(GameFixture::MakePlayer(4), /*ignoreEvent=*/true);
    SUBCASE("without a place")
    {
        test.CheckSeating({}, {{4, Reason::HasNoPlace}});
        CHECK(test.TeamOf(4) == test.TeamOf(3));
    }
    SUBCASE("in a team that each of two has begun")
    {
        // Now 3 and 4 each have a team of their own within the same group.
        auto const team = test.Game->AddTeam(group, test.Round, /*isMultiroundTeam=*/false);
        TeamUtils::AddPlayerToTeam(*test.Game, team->Id, 4, /*order=*/0);
        test.Place(4, group);
        test.CheckSeating({}, {{3, Reason::IsApart}, {4, Reason::IsApart}});
        CHECK(test.TeamOf(4) == test.TeamOf(3));
    }
    SUBCASE("in another group than the partner")
    {
        // One team in two groups. Both partners have a reason to move, while the pair of 1 and 2
        // has to stay together.
        TeamUtils::AddPlayerToTeam(*test.Game, test.TeamOf(3), 4, /*order=*/0);
        test.Place(4, test.AddGroup());
        test.CheckSeating({}, {{3, Reason::IsTorn}, {4, Reason::IsTorn}});
        CHECK(test.TeamOf(1) == test.TeamOf(2));
    }
}

TEST_CASE("Two pairs become one team when another phone has chosen a format for larger teams")
{
    SeatingTest test(GameFormat::StrokePlayBetterBall);
    test.AddGroupOf({1, 2, 3, 4});
    REQUIRE(test.TeamOf(1) != test.TeamOf(3));
    // Set directly and not through Game->SetFormat, so the teams are still the two pairs of the
    // former format.
    test.Round->PrimaryConfig = GameFormatSettings::GetDefaultConfig(GameFormat::StrokePlayScramble);
    REQUIRE(test.Round->MaxPlayersInTeam() >= 4);
    SUBCASE("as a whole")
    {
        test.CheckSeating({}, {{1, Reason::IsApart}, {2, Reason::IsApart}, {3, Reason::IsApart}, {4, Reason::IsApart}});
        for (int64_t const id : {2, 3, 4})
            CHECK(test.TeamOf(id) == test.TeamOf(1));
    }
    SUBCASE("unless both have scores")
    {
        // One score in each pair, so neither pair is dissolved into the other.
        test.Score(1);
        test.Score(3);
        Seating::SeatPlayers(*test.Game, {});
        CHECK(test.TeamOf(1) != test.TeamOf(3));
    }
}
