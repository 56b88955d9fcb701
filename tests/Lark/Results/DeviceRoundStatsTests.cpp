#include "Lark/Results/Model/DeviceRoundStats.h"

#include "Core/Json.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Services/StatsAPI.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Game;

TEST_CASE_FIXTURE(GameSession::RoundTest, "The device counts a round like the server")
{
    Start(GameFormat::StrokePlayIndividual, 1);
    Enter(0, 1, 17, 5);
    for (auto const& score : Current->PlayedHoles) {
        int const hole = score->HoleNumber;
        score->Strokes = hole == 9 ? 0 : 3 + hole % 4;
        if (hole <= 12)
            score->Putts = 1 + hole % 2; // Most greens follow from these.
        if (hole == 2 || hole == 3) {
            score->GreenHit = hole == 2 ? GreenHitType::Hit : GreenHitType::Short;
            score->InitialStroke = hole == 2 ? FairwayHitType::Fairway : FairwayHitType::Right;
            score->Chips = score->Sands = 1;
            score->Penalties = 2;
            score->FirstPuttLength = hole;
            score->UpAndDown = score->BunkerSave = hole == 2;
        }
        score->IsDirty = true;
    }
    REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));

    auto const fetched = Await(Statistics::StatsAPI::FetchRoundStatsById(Me, Round()->Id(), /*forceRefresh=*/true));
    REQUIRE(!fetched.HasError());
    auto server = *fetched.Value()->GetByTypeGroupAndPath(Statistics::StatsListType::All);
    server.Type.clear();
    server.TimePlayed.reset();
    auto const counted = Results::CountRoundStats(
        Current->GetHoleScoresByUserId(Round()->Id(), Me), *Current->GetCourseByRoundId(Round()->Id()));
    CHECK(counted.GIRRate > 0);
    CHECK(counted.GIRRate < 1);
    CHECK(Json::Write(counted) == Json::Write(server));
}
