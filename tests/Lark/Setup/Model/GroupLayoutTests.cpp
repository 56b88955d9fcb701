/*
 * Checks which places a group offers and what happens when golfers are added, moved, or come back.
 * Groups builds rounds of a given format and group size, and Draw turns the sections from
 * GroupLayout into a short text, so that a whole layout is compared at once. Move finds its target
 * in those same sections, by the positions that Draw shows. The last test uses the plain fixture,
 * as it looks at handicaps and tees instead of places.
 */
#include "Lark/Setup/Model/GroupLayout.h"

#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::Setup;

namespace {

struct Groups : GameFixture {
    Groups(int64_t format, int groupSize) : GameFixture(format) { Round->SetGroupSize(groupSize); }

    // Golfers are added one by one, as each takes a place that the earlier ones left free. The
    // order of the ids therefore decides the layout.
    RoundGroupPtr Fill(std::vector<int64_t> const& userIds)
    {
        auto const group = GroupUtils::AddGroupToRound(*Game, Round, /*ignoreEvent=*/true);
        for (auto const userId : userIds)
            REQUIRE(GroupLayout::AddPlayer(*Game, Round, group, MakePlayer(userId)));
        return group;
    }

    // A player's id, "!" for a required place and "-" for another free one; then "r" or "b" for the side.
    std::string Draw(RoundGroupPtr const& group) const
    {
        std::string text;
        for (auto const& section : GroupLayout::GetSections(*Game, *Round, *group)) {
            text += text.empty() ? "" : "|";
            for (auto const& slot : section.Slots) {
                text += slot.Player.IsValid() ? std::to_string(slot.Player.UserId) : slot.IsRequired ? "!" : "-";
                text += slot.MatchColor.empty() ? "" : slot.MatchColor == "TEAM_RED" ? "r" : "b";
            }
        }
        return text;
    }

    // Section and place count from 0, in the layout as it is now. If the place is taken, the id of
    // its golfer goes along and the two change places. A section without a team passes 0 as the
    // team.
    bool Move(int64_t userId, RoundGroupPtr const& group, size_t section, size_t place)
    {
        auto const to = GroupLayout::GetSections(*Game, *Round, *group).at(section);
        auto const& slot = to.Slots.at(place);
        return GroupLayout::MovePlayer(*Game, Round, userId,
            {.UserId = slot.Player.UserId,
                .GroupId = group->Id(),
                .TeamId = to.Team ? to.Team->Id : 0,
                .Order = slot.Order});
    }
};

}

TEST_CASE("A group has the places that its format and size allow")
{
    using namespace GameFormat;
    struct Case {
        int64_t Format;
        int Size;
        std::vector<int64_t> Players;
        std::string Places;
    };
    // A stroke play team that nobody has joined requires nobody: "1!|--" asks for a partner of
    // player 1, but not for a second pair. In match play the other side is required from the
    // start. Individual matches have a section for each match, "1r2b|3r!b", while better ball has
    // one for each side.
    for (auto const& [format, size, players, places] : std::vector<Case>{
             {StrokePlayIndividual, 2, {1}, "1-"},
             {StrokePlayIndividual, 5, {1, 2, 3, 4, 5}, "12345"},
             {StrokePlayBetterBall, 2, {1}, "1!"},
             {StrokePlayBetterBall, 4, {1}, "1!|--"},
             {StrokePlayBetterBall, 4, {1, 2, 3}, "12|3!"},
             {StrokePlayScramble, 3, {1}, "1!!"},
             {StrokePlayScramble, 5, {1, 2}, "12!-"},
             {StrokePlayCollege, 5, {1, 2, 3, 4, 5}, "12345"},
             {MatchPlayIndividual, 2, {1}, "1r!b"},
             {MatchPlayIndividual, 4, {1, 2, 3}, "1r2b|3r!b"},
             {MatchPlayBetterBall, 4, {1}, "1r!r|!b!b"},
         }) {
        Groups groups(format, size);
        CAPTURE(format);
        CHECK(groups.Draw(groups.Fill(players)) == places);
    }
}

TEST_CASE("Players stay on the side that they are moved to")
{
    Groups match(GameFormat::MatchPlayBetterBall, 4);
    auto const group = match.Fill({1});
    // Player 1 goes to the last place of the blue side. The next two golfers must then fill the
    // red side from its start, without pushing player 1 back.
    REQUIRE(match.Move(1, group, 1, 1));
    CHECK(match.Draw(group) == "!r!r|!b1b");

    for (int64_t const userId : {2, 3})
        REQUIRE(GroupLayout::AddPlayer(*match.Game, match.Round, group, GameFixture::MakePlayer(userId)));
    CHECK(match.Draw(group) == "2r3r|!b1b");
    REQUIRE(match.Move(2, group, 1, 0));
    CHECK(match.Draw(group) == "!r3r|2b1b");
    // Player 1 holds this place, so players 1 and 3 change sides.
    REQUIRE(match.Move(3, group, 1, 1));
    CHECK(match.Draw(group) == "!r1r|2b3b");
    CHECK(match.Game->GetTeamByUserId(2) == match.Game->GetTeamByUserId(3));
}

TEST_CASE("Nobody is lost by a move into a full group, or hidden by a smaller group size")
{
    Groups groups(GameFormat::StrokePlayIndividual, 4);
    auto const first = groups.Fill({1, 2, 3, 4});
    auto const second = groups.Fill({5});
    // No golfer to change places with is named, and the group has no free place, so the move is
    // refused and player 5 stays in the second group.
    CHECK_FALSE(GroupLayout::MovePlayer(*groups.Game, groups.Round, 5, {.GroupId = first->Id(), .Order = 4}));
    CHECK(groups.Draw(second) == "5---");

    groups.Round->SetGroupSize(2);
    // The size is now 2, but all four golfers must still be drawn.
    CHECK(groups.Draw(first) == "1234");
}

TEST_CASE("Who comes back to a round that has scores has the handicap and the tee of their last group")
{
    // doctest runs the body once for each subcase, so each run starts with a new fixture.
    bool hasScores = false;
    SUBCASE("before the first score") {}
    SUBCASE("after it") { hasScores = true; }
    GameFixture fixture;
    auto& game = *fixture.Game;
    auto const first = fixture.AddGroupOf({1, 2});
    auto const second = fixture.AddGroup();
    REQUIRE(GroupLayout::MovePlayer(game, fixture.Round, 2, {.GroupId = second->Id(), .Order = 1}));
    // The handicap and the tee are set in the second group, but player 2 comes back to the first.
    // They can be found there only if they were carried over.
    second->UpdatePlayer(game.GetPlayer(2), -9.5, /*order=*/0, {}, /*teeboxId=*/120);
    auto const score = std::make_shared<HoleScore>();
    score->RoundId = fixture.Round->Id();
    score->UserId = score->HoleNumber = 1;
    // An entry with -1 strokes is no score, so its mere presence in PlayedHoles must not count.
    // The score is that of player 1: it need not belong to the golfer who comes back.
    score->Strokes = hasScores ? 4 : -1;
    game.PlayedHoles.push_back(score);
    game.DeletePlayer(2);
    REQUIRE(GroupLayout::AddPlayer(game, fixture.Round, first, GameFixture::MakePlayer(2)));
    CHECK((first->GetPlayer(2).Hcp == -9.5) == hasScores);
    CHECK((first->GetPlayer(2).TeeboxId == 120) == hasScores);
}
