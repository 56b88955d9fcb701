// What moving a player costs the groups' page of a single round: picking up, putting down, and the frames until it has
// been drawn again. The engine and saving are left out: the game's change is announced by hand.
#include "Core/Hub.h"
#include "Lark/GameSession/RoundTest.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;
namespace GameManager = GameSession::GameManager;

namespace {

// Every group has three players.
int64_t CountMove(size_t groupCount)
{
    GameSession::RoundTest test;
    test.Start(Game::GameFormat::StrokePlayIndividual, 3);
    auto const game = test.Current;
    game->PropertyChanged = {};
    for (int64_t userId = 900'000; game->Groups.size() < groupCount;) {
        auto const group = Game::GroupUtils::AddGroupToRound(*game, test.Round(), /*ignoreEvent=*/true);
        for (int order = 1; order <= 3; ++order) {
            REQUIRE(game->AddPlayer(test.Round(), Game::GameFixture::MakePlayer(++userId), group, -10.0, nullptr, order,
                /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, test.Round()->DefaultTeeboxId().Men));
        }
    }
    test.Open("/groupmanagement/edit");
    test.Settle();

    auto const mover = test.Ids.back();
    auto const moveTo = [&](size_t group, int order) {
        Hub::Publish(Game::GroupPlacementData{.UserId = mover});
        DrawFrames(test);
        Hub::Publish(
            Game::GroupPlacementData{.GroupId = game->Groups[group]->Id(), .Order = order, .SoftSelection = true});
        DrawFrames(test);
        GameManager::OnGameChanged()(game, test.Round(), test.Group());
        DrawFrames(test);
    };
    moveTo(1, 4); // The first time makes rows and glyphs.
    moveTo(0, 3);
    auto const count = CountInstructions([&] { moveTo(1, 4); });
    REQUIRE(game->Groups[1]->HasPlayer(mover));
    return count;
}

}

TEST_CASE("Moving a player")
{
    auto const few = CountMove(2);
    CheckRatio("Moving a player among 18 groups, to between two", CountMove(18), few, 2);
}
