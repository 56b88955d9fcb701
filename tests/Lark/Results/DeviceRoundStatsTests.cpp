/*
 * Compares the statistics that the device counts from a round's scores with those the server gives
 * for the same round. The first test does so for a synced round of mixed entries. The second
 * checks that the names written by the tally survive the application's StatsObject, and the third
 * counts one and the same score under two pars.
 */
#include "Lark/Results/Model/DeviceRoundStats.h"

#include "Core/Json.h"
#include "Figures/HoleTally.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Services/StatsAPI.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Game;

TEST_CASE_FIXTURE(GameSession::RoundTest, "The device counts a round like the server")
{
    Start(GameFormat::StrokePlayIndividual, 1);
    // Leaves hole 18 without a score. The loop then gives hole 9 no strokes and marks hole 17 as
    // decided, so NoResults is 1.
    Enter(0, 1, 17, 5);
    for (auto const& score : Current->PlayedHoles) {
        int const hole = score->HoleNumber;
        score->Strokes = hole == 9 || hole == 17 ? 0 : 3 + hole % 4;
        score->Unplayed = hole == 17 ? UnplayedHole::Decided : UnplayedHole::No;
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
        // The fields were set directly on the score; this marks it as changed for the sync below.
        score->IsDirty = true;
    }
    REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));

    auto const fetched = Await(Statistics::StatsAPI::FetchRoundStatsById(Me, Round()->Id(), /*forceRefresh=*/true));
    REQUIRE(!fetched.HasError());
    auto server = *fetched.Value()->GetByTypeGroupAndPath(Statistics::StatsListType::All);
    // The device's count has neither a type nor a time, so both are emptied before the records are
    // compared as a whole.
    server.Type.clear();
    server.TimePlayed.reset();
    auto const counted = Results::CountRoundStats(
        Current->GetHoleScoresByUserId(Round()->Id(), Me), *Current->GetCourseByRoundId(Round()->Id()));
    CHECK(counted.GIRRate > 0);
    CHECK(counted.GIRRate < 1);
    CHECK(counted.NoResults == 1); // Picked up. The other hole wasn't played.
    CHECK(Json::Write(counted) == Json::Write(server));
}

TEST_CASE("The application knows every statistic of holes by its name")
{
    Figures::HoleTally tally(18);
    tally.AddRound();
    tally.AddScore(1, 72, 0);
    // Putts, first putt length and green run through their 125 combinations in 125 holes. The
    // second 125 repeat them with the other value of Sands, as 125 is odd.
    for (int i = 0; i < 250; ++i)
        tally.AddHole({.Par = 3 + i % 3,
            .Strokes = 4,
            .Putts = i % 5,
            .Chips = 1,
            .Sands = i % 2,
            .Penalties = 0,
            .FirstPuttLength = 1 + i / 5 % 5,
            .Tee = Figures::TeeShot(1 + i % 3),
            .Green = Figures::GreenShot(1 + i / 25 % 5),
            .UpAndDown = true,
            .BunkerSave = true});
    auto const all = tally.Show();
    // A name that StatsObject doesn't know is lost between reading and writing back, which is what
    // the loop looks for.
    auto const read = Json::Read<Statistics::StatsObject>(boost::json::serialize(all)).Value();
    auto const known = boost::json::parse(Json::Write(read)).as_object();
    for (auto const& [name, value] : all) {
        CAPTURE(name);
        CHECK(known.contains(name));
    }
}

TEST_CASE("Greens and fairways count by the pars of the course on which a round stands now")
{
    auto const count = [](int par) {
        Courses::GameCourse course;
        course.Holes = {{1, par, 1, 1, {}}};
        auto const score = std::make_shared<HoleScore>();
        score->HoleNumber = 1;
        score->Strokes = 4;
        score->Putts = 2;
        score->InitialStroke = FairwayHitType::Fairway;
        score->GreenHit = GreenHitType::Short; // As entered on a par 3.
        auto const shown = Results::WithShotsByPar({score}, course).front();
        auto const stats = Results::CountRoundStats({score}, course);
        return std::tuple(
            shown->GreenHit, shown->InitialStroke, stats.GIRRate.value_or(-1.0f), stats.FairwayHits.value_or(0));
    };
    // Four strokes with two putts reach the green in two: too late on a par 3, in time on a par 4.
    // The tee shot counts as a fairway on the par 4 alone.
    CHECK(count(3) == std::tuple(GreenHitType::Short, FairwayHitType::NotEntered, 0.0f, 0));
    CHECK(count(4) == std::tuple(GreenHitType::Hit, FairwayHitType::Fairway, 1.0f, 1));
}
