/*
 * Checks the texts, the position and the to-par mark that a ScoringWidgetInfo derives from a
 * scorecard. One card with a gross and a net result is read twice: as the primary game with
 * points, then, with two of its fields changed, as the secondary game with strokes.
 */
#include "Lark/Results/Screens/ScoringWidgetInfo.h"

#include "Lark/AppTest.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/Display/ColorManager.h"

using namespace Lark;
using namespace Lark::Results;

TEST_CASE_FIXTURE(Testing::AppTest, "Points stand before strokes in a summary, and strokes before the net score")
{
    Game::GameEvent const game;
    Game::EventRound round;
    round.PrimaryConfig = {.Id = 3, .UseHandicaps = true};
    round.SecondaryConfig = {.Id = 2, .UseHandicaps = true};
    Game::Scorecard card{.OutScore = 44,
        .OutNetScore = 38,
        .ActiveToPar = "-2",
        .Position = "t3.",
        .HasNetScores = true,
        .UsePoints = true,
        .HasValidResultOut = true,
        .HasValidResultIn = true};
    card.Holes[0] = Game::ScorecardHole{.Score = "5"};
    auto const line = [](ScoringWidgetInfo const& info) {
        return info.ScoreTitle + " " + info.ScoreValue + ", " + info.NetTitle + " " + info.NetValue;
    };

    // With points, the net result of 38 leads as "Points" and the 44 strokes follow as "Shots".
    // The position "t3." loses its dot and gains a capital.
    ScoringWidgetInfo const points(card, round, /*isPrimaryGame=*/true, game);
    CHECK(line(points) == "Points 38, Shots 44");
    CHECK(points.PositionValue == "T3");
    CHECK(points.ToParElement == ToParElementLocation::AfterScore);
    CHECK(points.ToParElementColor == Shell::ColorManager::GetColor("CHART_RED"));

    // Without points the gross score leads, and the to-par mark moves behind the net score.
    card.UsePoints = false;
    card.ActiveToPar = "E";
    ScoringWidgetInfo const strokes(card, round, /*isPrimaryGame=*/false, game);
    CHECK(line(strokes) == "Score 44, Net score 38");
    CHECK(strokes.ToParElement == ToParElementLocation::AfterNet);
    CHECK(strokes.ToParElementColor == Shell::ColorManager::GetColor("BB_ACTIVE"));
}
