// The leaderboard of a large field, and a long history.
#include "Device/Clock.h"
#include "Lark/Api/Pager.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;
namespace Engine = Game::GameEngineBridge;

namespace {

// Everybody has played nine holes, and the card of the second player is open.
void OpenField(Results::BoardTest& test, int players)
{
    test.Begin({.Players = players, .UseHandicaps = true, .Change = [](Game::GameEvent& game) {
                    game.Rounds.front()->SetStartTime(Device::Clock::Get().UtcNow()); // So the phone keeps a copy.
                    int strokes = 0;
                    for (auto const& player : game.Players) {
                        for (int hole = 1; hole <= 9; ++hole)
                            Testing::EnterScore(game, player->UserId, hole, 3 + ++strokes % 7 % 4);
                    }
                }});
    test.OpenBoard("/" + std::to_string(Engine::GetLeaderboard(/*primary=*/true)->Players[1]->PlayerId));
    test.Wait(2);
    REQUIRE(test.FindNode("Card"));
}

// From the entry of a score until it is saved, drawn and confirmed by the server. Left out are the engine, and what the
// same frames cost when nothing happens.
int64_t CountNewScore(int players)
{
    constexpr int Frames = 60; // The answer has come by then.
    Results::BoardTest test;
    OpenField(test, players);
    auto const leader = Engine::GetLeaderboard(/*primary=*/true)->Players.front()->PlayerId;

    int64_t whole = 0;
    for (int const change : {-1, 1, -1}) { // The first two make glyphs.
        auto const score = test.Current->GetHoleScoresByUserId(test.Round()->Id(), leader).front();
        score->Strokes += change;
        auto const before = test.TextsOf(test.FindNode("List/Rows"));
        whole = CountInstructions([&] {
            test.Current->TryAddHoleScore(score, /*ignoreEvents=*/false);
            DrawFrames(test, Frames);
        });
        REQUIRE(test.TextsOf(test.FindNode("List/Rows")) != before);
        REQUIRE(!score->IsDirty);
    }
    auto const rest = CountInstructions([&] {
        REQUIRE(!Engine::LoadGame(*test.Current, test.Round()->Id(), test.Group()->Id()));
        Engine::GetLeaderboard(/*primary=*/true);
        Engine::GetExtraGameLeaderboard();
        DrawFrames(test, Frames);
    });
    return whole - rest;
}

// The average frame, at a speed of three screens a second.
int64_t CountFlungFrame(Testing::AppTest& test)
{
    constexpr int Frames = 180;
    auto& list = *test.FindNode("List")->GetComponent<Controls::ListScrollRect>();
    auto const fling = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            list.SetVelocity({0, 6000});
            DrawFrames(test);
        }
    };
    fling(30); // Makes rows and glyphs.
    float const start = list.ViewportPosition();
    auto const count = CountInstructions([&] { fling(Frames); });
    REQUIRE(list.ViewportPosition() - start > 15'000);
    return count / Frames;
}

}

TEST_CASE("A new score on an open leaderboard")
{
    auto const few = CountNewScore(16);
    CheckRatio("A new score on a board of 156, to one of 16", CountNewScore(156), few, 1.5);
}

TEST_CASE_FIXTURE(Results::BoardTest, "A flung leaderboard")
{
    OpenField(*this, 156);
    CheckInstructions("A frame of a flung board of 156", CountFlungFrame(*this), 3'000'000);
}

TEST_CASE_FIXTURE(Testing::AppTest, "A flung history")
{
    constexpr int Rounds = 2000;
    auto const me = SignIn();
    Open("/profile/0/playedrounds/all");
    Settle();

    // All pages have come: the golfer's own rounds again and again, three a week.
    auto const pager = Services::Need<Results::UserRoundsService>().ListsAPI.GetPager(Results::RoundPagerType::All, me);
    while (pager->HasNext())
        Await(pager->Next());
    auto const real = pager->Data();
    for (int index = int(real.size()); index < Rounds; ++index) {
        auto const round = std::make_shared<Results::LegacyRoundObject>(*real[size_t(index) % real.size()]);
        round->RoundId = round->EventId = 5'000'000 + index;
        round->StartTime = real.back()->StartTime - TimeSpan::FromHours(56 * index);
        pager->Data().push_back(round);
    }
    pager->TriggerDataUpdated(Rounds - int(real.size()));
    Settle();
    REQUIRE(FindNode("List")->GetComponent<Controls::ListScrollRect>()->ItemCount() > Rounds);
    CheckInstructions("A frame of a flung history of 2000 rounds", CountFlungFrame(*this), 3'000'000);
}
