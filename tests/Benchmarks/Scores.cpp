// What a new score costs in a large field, as a ratio to what the scoring engine needs for it.
#include <cstdio>

#include "Benchmarks/Benchmarks.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Engine/XMLConverter.h"
#include "Scoring/ge.h"

using namespace Lark;
using namespace Lark::Game;

bool Lark::Benchmarks::MeasureScores()
{
    // A multiple of four, as the loop below adds whole groups: the last one has the players 153 to
    // 156.
    constexpr int PlayerCount = 156;
    GameFixture fixture(Game::GameFormat::StablefordIndividual);
    fixture.Game->SetFormatWithDefaultOptions(fixture.Round, false, Game::GameFormat::StrokePlayIndividual);
    for (int first = 1; first <= PlayerCount; first += 4)
        fixture.AddGroupOf({first, first + 1, first + 2, first + 3});
    // Makes a new score object for each entry instead of changing the one in the game. Its round,
    // 9, is the one that the converter and the engine are asked for below.
    auto const enter = [&](int userId, int hole, int strokes) {
        auto const score = std::make_shared<HoleScore>();
        score->RoundId = 9;
        score->UserId = userId;
        score->HoleNumber = hole;
        score->Strokes = strokes;
        fixture.Game->TryAddHoleScore(score, false);
    };
    for (int hole = 1; hole <= 18; ++hole) {
        for (int userId = 1; userId <= PlayerCount; ++userId)
            enter(userId, hole, 3 + (hole * userId) % 4);
    }

    // The same documents go to the engine alone and with all that comes before it.
    std::string documents[2];
    // The first document has 8 strokes for player 77 on hole 9, the second has 9. Everything else
    // in the two games is the same.
    for (int i = 0; i < 2; ++i) {
        enter(77, 9, 8 + i);
        documents[i] = XMLConverter().TryConvert(*fixture.Game, 9).Value();
    }
    // Done before the clock starts, and before the engine is called directly.
    GameEngineBridge::Initialize();
    int turn = 0;
    auto const [engine, whole] = Compare(
        200,
        [&] {
            ge_plugin_load_game_data(documents[++turn % 2].c_str(), 9, 0);
            ge_plugin_get_topar(77);
        },
        [&] {
            enter(77, 9, 8 + ++turn % 2);
            GameEngineBridge::LoadGame(*fixture.Game, 9, 0);
            GameEngineBridge::GetToPar(77);
        });
    // At 1.5, everything around the engine may cost half as much as the engine: 6 ms in all if it
    // needs 4.
    double const ratio = whole / engine;
    std::printf(
        "One score in a game of %d players: %.2f times the engine's own work (at most 1.5)\n", PlayerCount, ratio);
    return ratio <= 1.5;
}
