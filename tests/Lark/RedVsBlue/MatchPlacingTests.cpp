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
    for (auto const& [format, taken, required] :
        std::vector<Case>{{MatchPlayIndividual, {1, 2}, ""}, {MatchPlayIndividual, {1, 4}, "23"},
            {MatchPlayBetterBall, {1, 2}, "3"}, {MatchPlayBetterBall, {4}, "1"}, {MatchPlayBetterBall, {2, 4}, ""}}) {
        Game::EventRound round;
        round.SetGameFormatConfig(Game::GameFormatConfig::Type::PrimaryGame,
            Game::GameFormatSettings::GetDefaultConfig(format), /*ignoreEvent=*/true);
        Game::RoundGroup group;
        for (int const slot : taken) {
            auto& entry = group.Players.WithRemoved().emplace_back();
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
    CHECK_FALSE(Shows("Pick a"));
    ChooseSlot(0, 3, RedTeamId);
    TapPool(2);
    CHECK(Seats() == "2 1 4 3");
    CHECK(TeamOf("1") == "MATCH 1");
    CHECK(TeamOf("4") == "MATCH 2");

    TapNode("List/Slot1");
    TapNode("List/Slot2"); // The other side's.
    TapNode("List/Slot3");
    CHECK(Seats() == "4 1 2 3");
    TapNode("Sides");
    TapPool();
    TapNode("List/Slot1");
    CHECK(Seats() == "me 1 2 3");
    CHECK(TeamOf("me") == TeamOf("1"));

    TapNode("List/Slot4");
    Tap("Back to pool");
    CHECK(Sees("Blue player required"));
    Tap("icon:arrow_back");
    Reload();
    CHECK(Seats() == "me 1 2");
    CHECK(Game::GameInvariants::FindFaults(Current()).empty());
}

TEST_CASE_FIXTURE(MatchesTest, "In four-balls two reds meet two blues, and the pairs can be named")
{
    OpenMatches(MatchPlayBetterBall, 8);
    TapNode("List/Slot1");
    TapPool(4);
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

TEST_CASE_FIXTURE(MatchesTest, "The last player of a pair with one ball is only moved after a warning")
{
    OpenMatches(MatchPlayFoursome, 4);
    TapNode("List/Slot1");
    TapPool(4);
    Reload();
    auto const score = std::make_shared<Game::HoleScore>();
    score->RoundId = GameManager::CurrentRoundId();
    score->UserId = Named("2")->Team.Id;
    score->HoleNumber = 1;
    score->Strokes = 4;
    Current().TryAddHoleScore(score, /*ignoreEvents=*/false);

    ChooseSlot(0, 1, RedTeamId);
    Tap("Back to pool");
    ChooseSlot(0, 2, RedTeamId);
    Tap("Back to pool");
    CHECK(Sees("has scores entered"));
    Tap("Cancel");
    CHECK(Seats() == "- me 1 3");
}

TEST_CASE_FIXTURE(MatchesTest, "The list of matches shows every player, in whatever order a group names them")
{
    OpenMatches(MatchPlayIndividual, 4);
    TapNode("List/Slot1");
    TapPool(2);
    AddGroup();
    std::ranges::reverse(Groups().front()->Players.WithRemoved());
    Open("/rvb/groupslist");
    CHECK(Sees("Groups (1)"));
    CHECK(Shows("Guest 1"));
    CHECK(Shows("Guest 2"));
    CHECK(Shows("Empty"));
}
