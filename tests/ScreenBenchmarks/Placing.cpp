// What placing one player costs the groups' page: the two taps, and the frames until it has been drawn again. The engine
// and saving are left out: the game's changes are announced by hand.
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Tournaments/PlacingTest.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;
namespace GameManager = GameSession::GameManager;

namespace {

// Half of the players have a group already.
int64_t CountPlacing(int playerCount)
{
    Tournaments::PlacingTest test;
    auto const game = test.MakeTournament(Game::GameFormat::StrokePlayIndividual, playerCount);
    Game::GroupUtils::EnsureMinGroupCount(*game, GameManager::CurrentRound(), playerCount / 4);
    for (size_t index = 0; index < size_t(playerCount / 2); ++index) {
        auto const& player = game->Players[index];
        test.Groups()[test.Groups().size() - 1 - index / 4]->AddPlayer(
            player, player->Hcp, 0, Handicaps::WHSRoundStatus::NONE, 0);
    }
    test.Open("/multiround/groupmanagement/individual");
    test.Reload();
    game->PropertyChanged = {};

    auto const group = test.Groups().front();
    auto const player = game->GetUnassignedPlayersByRoundId(group->RoundId()).front();
    auto const place = [&] {
        Hub::Publish(Game::GroupPlacementData{.UserId = player->UserId});
        DrawFrames(test);
        Hub::Publish(Game::GroupPlacementData{.GroupId = group->Id(), .Order = 4});
        DrawFrames(test);
        GameManager::OnGameChanged()(game, GameManager::CurrentRound(), GameManager::CurrentGroup());
        DrawFrames(test);
    };
    place(); // The first time makes rows and glyphs.
    group->DeletePlayer(player);
    auto const count = CountInstructions(place);
    REQUIRE(group->HasPlayer(player->UserId));
    return count;
}

}

TEST_CASE("Placing a player")
{
    auto const few = CountPlacing(8);
    CheckRatio("Placing one of 72 players, to one of 8", CountPlacing(72), few, 2);
}
