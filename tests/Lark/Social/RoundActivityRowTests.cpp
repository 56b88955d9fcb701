/*
 * Starts a round, makes the game manager forget it and checks that a tap on the round's row makes
 * the same round current again.
 */
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Social/Screens/RoundActivityUserElement.h"
#include "Stage/Templates/Template.h"

using namespace Lark;

TEST_CASE_FIXTURE(GameSession::RoundTest, "The row of a golfer's round opens that round")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    auto const roundId = Round()->Id();
    // The round must not be current before the tap, or the wait below would prove nothing.
    GameSession::GameManager::Clear();
    Stage::Templates::Instantiate<Social::RoundActivityUserElement>("UI/Social/RoundActivityRow", Canvas())
        ->Setup({.User = {.ProfileId = Me, .FirstName = "Nora"}, .Name = "Early nine", .RoundId = roundId});
    Tap("Early nine");
    CHECK(WaitUntil([&] { return GameSession::GameManager::CurrentRoundId() == roundId; }));
}
