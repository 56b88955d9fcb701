/*
 * Seats the players of a red and a blue side in matches, through the page for groups, and checks
 * the rule for required slots directly. OpenMatches prepares an event with sides and a format and
 * opens the page with one group. Slots and pool are then tapped, and Seats gives the outcome as
 * names in slot order, with a bar between groups. A Reload before a check shows that the seats
 * were stored and not merely displayed.
 */
#include "Lark/RedVsBlue/Services/MatchPlacing.h"

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Tournaments/PlacingTest.h"

using namespace Lark;
using namespace Lark::RedVsBlue;
using namespace Lark::Game::GameFormat;
using RvBUtils::BlueTeamId;
using RvBUtils::RedTeamId;
namespace GameManager = GameSession::GameManager;

namespace {

// The reds are the golfer and the even guests.
struct MatchesTest : Tournaments::PlacingTest {
    // The sides and the format have to be in place before the reload, since the page is opened on
    // what was loaded. The tests count on finding exactly one group.
    void OpenMatches(int64_t format, int playerCount)
    {
        MakeEvent(playerCount);
        TakeSides();
        AddEventRound()->SetFormatWithDefaultOptions(GameManager::CurrentRound(), /*primaryGame=*/true, format);
        Reload();
        Open("/rvb/groupmanagement");
        REQUIRE(Sees("Groups (1)"));
        Settle();
    }

    // Only for players who already have a team, because the result of the lookup is dereferenced.
    std::string TeamOf(std::string const& name) const { return Current().GetTeamByUserId(Named(name)->UserId)->Name(); }
};

}

TEST_CASE("A slot is required when somebody would have no opponent")
{
    struct Case {
        int64_t Format;
        std::vector<int> Taken;
        std::string Required;
    };
    // In singles slots 1 and 2 meet, and 3 and 4, so players in 1 and 4 need 2 and 3. In
    // four-balls 1 and 2 are partners against 3 and 4. One opponent is enough there, so only the
    // first slot of an empty side is required.
    for (auto const& [format, taken, required] :
        std::vector<Case>{{MatchPlayIndividual, {1, 2}, ""}, {MatchPlayIndividual, {1, 4}, "23"},
            {MatchPlayBetterBall, {1, 2}, "3"}, {MatchPlayBetterBall, {4}, "1"}, {MatchPlayBetterBall, {2, 4}, ""}}) {
        Game::EventRound round;
        round.SetGameFormatConfig(Game::GameFormatConfig::Type::PrimaryGame,
            Game::GameFormatSettings::GetDefaultConfig(format), /*ignoreEvent=*/true);
        Game::RoundGroup group;
        for (int const slot : taken) {
            auto& entry = group.Players.WithRemoved().emplace_back();
            // The slot is kept in Order. The id just has to differ from player to player.
            entry.UserId = entry.Order = slot;
        }
        std::string found;
        for (int slot = 1; slot <= 4; ++slot) {
            if (!MatchPlacing::GetEntry(group, slot).IsValid() && MatchPlacing::IsPlayerRequired(round, group, slot))
                found += std::to_string(slot);
        }
        CHECK(found == required);
    }
}

TEST_CASE_FIXTURE(MatchesTest, "In singles the pool goes from red to blue and stops at the end of a match")
{
    OpenMatches(MatchPlayIndividual, 6);
    TapNode("List/Slot1");
    TapPool();
    CHECK(Shows("Pick a blue player"));
    TapPool();
    // The second tap has completed the match, so no slot is selected and the page must not ask for
    // another player.
    CHECK_FALSE(Shows("Pick a"));
    ChooseSlot(0, 3, RedTeamId);
    TapPool(2);
    CHECK(Seats() == "2 1 4 3");
    CHECK(TeamOf("1") == "MATCH 1");
    CHECK(TeamOf("4") == "MATCH 2");

    TapNode("List/Slot1");
    TapNode("List/Slot2"); // The other side's.
    // The tap on slot 2 leaves the selection on slot 1, so slot 3, of the same side, trades places
    // with it: 2 and 4 are exchanged.
    TapNode("List/Slot3");
    CHECK(Seats() == "4 1 2 3");
    Tap("Reds");
    // Here the player is picked from the pool first and the slot second. Whoever sat there gives
    // up the seat.
    TapPool();
    TapNode("List/Slot1");
    CHECK(Seats() == "me 1 2 3");
    // In singles both opponents belong to one team, which is named after the match.
    CHECK(TeamOf("me") == TeamOf("1"));

    TapNode("List/Slot4");
    Tap("Back to pool");
    CHECK(Sees("Blue player required"));
    Tap("icon:arrow_back");
    Reload();
    // A match that lacks an opponent is stored as it is, with three players.
    CHECK(Seats() == "me 1 2");
    CHECK(Game::GameInvariants::FindFaults(Current()).empty());
}

TEST_CASE_FIXTURE(MatchesTest, "In four-balls two reds meet two blues, and the pairs can be named")
{
    OpenMatches(MatchPlayBetterBall, 8);
    TapNode("List/Slot1");
    TapPool(4);
    // The pool fills a whole side before it changes to the other: both reds, then both blues.
    CHECK(Seats() == "2 4 1 3");
    CHECK(TeamOf("2") == TeamOf("4"));
    CHECK(TeamOf("2") != TeamOf("1"));
    TapNode("Header1/Rename");
    Type("Early Birds");
    PressReturn();

    AddGroup();
    ChooseSlot(1, 1, RedTeamId);
    TapPool(4);
    Reload();
    CHECK(Seats() == "2 4 1 3|6 me 5 7");
    CHECK(TeamOf("4") == "Early Birds");
    CHECK(Current().GetTeamsByGroupId(Groups()[1]->Id()).size() == 2);
    CHECK_FALSE(FindNode("Lower")); // The empty pool has closed.

    Tap("icon:tune");
    Tap("Remove all groups");
    Tap("Confirm");
    CHECK(Sees("Player pool (8)"));
}

TEST_CASE_FIXTURE(MatchesTest, "Whoever has played a match leaves it only after a question, and its decision goes")
{
    // Puts a score straight into the current round, without the score page. The id may be a
    // player's or a team's.
    auto const score = [&](int64_t id, int hole, int strokes) {
        auto const entry = std::make_shared<Game::HoleScore>();
        entry->RoundId = GameManager::CurrentRoundId();
        entry->UserId = id;
        entry->HoleNumber = hole;
        entry->Strokes = strokes;
        Current().TryAddHoleScore(entry, /*ignoreEvents=*/false);
        Settle();
    };
    SUBCASE("with one ball for two")
    {
        OpenMatches(MatchPlayFoursome, 4);
        TapNode("List/Slot1");
        TapPool(4);
        Reload();
        // With one ball for two the score belongs to the team, so the question must come although
        // the player has no score.
        score(Named("2")->Team.Id, 1, 4);
        ChooseSlot(0, 1, RedTeamId);
        Tap("Back to pool");
        CHECK(Sees("The whole round: "));
        Tap("Keep it");
        CHECK(Seats() == "2 me 1 3");

        Tap("icon:tune");
        Tap("Remove all groups");
        CHECK(Sees("Scores will be lost"));
        PressBack();
        CHECK(Seats() == "2 me 1 3");
    }
    SUBCASE("for another match")
    {
        OpenMatches(MatchPlayIndividual, 4);
        TapNode("List/Slot1");
        TapPool(2);
        ChooseSlot(0, 3, RedTeamId);
        TapPool(2);
        Reload();
        REQUIRE(Seats() == "2 1 me 3");
        score(Me, 1, 4);
        // The decision of a match is kept as a score under a special hole number, and strokes
        // above zero mean that there is one.
        score(Me, Game::HoleScore::MatchPlayEndHole, 18);
        auto const isDecided = [&] {
            return std::ranges::any_of(Current().PlayedHoles, [](auto const& entry) {
                return entry->HoleNumber == Game::HoleScore::MatchPlayEndHole && entry->Strokes > 0;
            });
        };
        // Keeping has to come first, because the seats must be unchanged for the second pass.
        // Changing exchanges the two reds and removes the decision.
        for (bool const stays : {true, false}) {
            ChooseSlot(0, 1, RedTeamId);
            ChooseSlot(0, 3, RedTeamId);
            CHECK(Sees("Named winner: "));
            Tap(stays ? "Keep it" : "Change it");
            Settle();
            CHECK(Seats() == (stays ? "2 1 me 3" : "me 1 2 3"));
            CHECK(isDecided() == stays);
        }
    }
}

TEST_CASE_FIXTURE(MatchesTest, "The list of matches shows every player, in whatever order a group names them")
{
    OpenMatches(MatchPlayIndividual, 4);
    TapNode("List/Slot1");
    TapPool(2);
    AddGroup();
    // Only the positions in the container change. The list has to seat the players by their own
    // order.
    std::ranges::reverse(Groups().front()->Players.WithRemoved());
    Open("/rvb/groupslist");
    CHECK(Sees("Groups (1)"));
    CHECK(Shows("Guest 1"));
    CHECK(Shows("Guest 2"));
    CHECK(Shows("Empty"));
}
