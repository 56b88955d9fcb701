// What an entered score costs until the screens are told: saving the game, and loading the engine. Instructions for 100:
//     strip -g out/run/benchmarks out/run/libge.so
//     valgrind --tool=callgrind --toggle-collect='*EnterInFourBall*' out/run/benchmarks GameSession
#include <cstdio>

#include "Benchmarks/Benchmarks.h"
#include "Core/Json.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Engine/XMLConverter.h"
#include "Lark/GameSession/Phones.h"
#include "Lark/GameSession/TestGame.h"
#include "Scoring/ge.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::Testing;

namespace {

// Both the entries in the four-ball and the turns of the comparison in the large field.
constexpr int Runs = 100;

// A full card for everybody. The phone's first request is never answered, so no other is sent.
GameEventPtr OpenFullRound(Phone& phone, int playerCount)
{
    // Players come in groups of four, so the count has to be a multiple of four: 156 makes 39
    // groups, the last from 153 to 156.
    GameFixture fixture(Game::GameFormat::StablefordIndividual);
    fixture.Game->SetFormatWithDefaultOptions(fixture.Round, false, Game::GameFormat::StrokePlayIndividual);
    for (int first = 1; first <= playerCount; first += 4)
        fixture.AddGroupOf({first, first + 1, first + 2, first + 3});
    for (int hole = 1; hole <= 18; ++hole) {
        for (int userId = 1; userId <= playerCount; ++userId)
            EnterScore(*fixture.Game, userId, hole, 3 + (hole * userId) % 4);
    }
    // The marks from filling the card are cleared before the game is loaded, so the score entered
    // after that is the one new change.
    for (auto const& score : fixture.Game->PlayedHoles)
        score->IsDirty = false;
    GameSession::GameManager::Load(fixture.Game);
    // Neither the 6 strokes of the card nor the 8 or 9 that Enter uses, so the first measured
    // entry is a change as well.
    EnterScore(*fixture.Game, 3, 9, 12);
    phone.Settle();
    return fixture.Game;
}

// Even turns enter 8 strokes and odd ones 9, so consecutive turns change the score. The frame lets
// the change take effect before the engine is asked for the result.
void Enter(GameEvent& game, int turn)
{
    EnterScore(game, 3, 9, 8 + turn % 2);
    MainLoop::StepFrame();
    GameEngineBridge::GetToPar(3);
}

// Callgrind finds this function by its name, so it mustn't be inlined.
[[gnu::noinline]] void EnterInFourBall(GameEvent& game)
{
    for (int turn = 0; turn < Runs; ++turn)
        Enter(game, turn);
}

}

bool Lark::Benchmarks::MeasureGameSession()
{
    // Both phones use this network. The first one is gone before the second signs in.
    Network network;
    {
        Phone phone(network, "four-ball");
        phone.SignIn(1001);
        auto const game = OpenFullRound(phone, 4);
        std::printf("One score of a four-ball, from the change to the screens: %.0f microseconds, without the disk\n",
            Seconds([&] { EnterInFourBall(*game); }) / Runs * 1e6);
    }

    Phone phone(network, "field");
    phone.SignIn(1001);
    auto const game = OpenFullRound(phone, 156);
    // The game as the engine gets it, once with 8 strokes and once with 9. The loop ends on 9, so
    // the first timed entry, an 8, is a change.
    std::string documents[2];
    for (int turn = 0; turn < 2; ++turn) {
        Enter(*game, turn);
        documents[turn] = XMLConverter().TryConvert(*game, 9).Value();
    }
    int turn = 0;
    auto const [allowed, whole] = Compare(
        Runs,
        [&] {
            for (auto const& document : documents) {
                ge_plugin_load_game_data(document.c_str(), 9, 0);
                ge_plugin_get_topar(3);
            }
            Json::Write(*game, {.SkipNulls = true});
        },
        [&] { Enter(*game, turn++); });
    std::printf("The same in a field of 156: %.2f times two loads of the engine and one game as JSON (at most 1)\n",
        whole / allowed);
    return whole <= allowed;
}
