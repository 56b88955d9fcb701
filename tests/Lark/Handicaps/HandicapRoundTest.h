/*
 * Puts a signed-in golfer into a new round on the test server, so that tests can play it, switch
 * its handicap on and send the card in. OpenNewGame has to run first, because it sets the RoundId
 * that the other helpers use. Scores go through the app's current game, and an ErrorPtr that comes
 * back empty means success.
 */
#pragma once

#include "Lark/AppTest.h"

#include "Backend/Games/GameMaker.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Time.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Services/WHSService.h"

namespace Lark::Handicaps {

namespace GameManager = GameSession::GameManager;

inline constexpr int64_t Hour = 3600;

struct HandicapRoundTest : Testing::AppTest {
    WHSService& Service = Services::Need<WHSService>();
    int64_t UserId = 0;
    // Read once when the fixture is built, so it doesn't follow AdvanceClock.
    int64_t Now = Backend::UnixNow();
    int64_t RoundId = 0;

    explicit HandicapRoundTest(std::string_view golfer = "nora.lindqvist") : UserId(SignIn(golfer)) {}

    void OpenNewGame(int64_t start)
    {
        auto& db = Server.Db();
        auto const courseId =
            db.SelectInt("SELECT CourseId FROM PlayedRounds WHERE HoleCount = 18 AND Slope > 113 LIMIT 1");
        auto const game = Backend::MakeGame(db, {UserId}, courseId, start, 2, 1);
        Backend::AddGame(db, game);
        Backend::UpdatePlayedRounds(db, Now);
        REQUIRE(!Await(GameManager::LoadById(std::to_string(game.Id), GameSession::GameIdType::Event)).HasError());
        RoundId = GameManager::CurrentRoundId();
    }

    // Begins at hole 1 on every call, so a second call with more holes enters the earlier ones
    // again. It ends with a refresh, so tests go on with a freshly loaded game.
    void PlayPars(int holes)
    {
        auto const game = GameManager::Current();
        for (int hole = 1; hole <= holes; ++hole) {
            auto const score = std::make_shared<Game::HoleScore>();
            score->RoundId = RoundId;
            score->UserId = UserId;
            score->HoleNumber = hole;
            score->Strokes = game->GetCourseByRoundId(RoundId)->GetHole(hole).Par;
            game->TryAddHoleScore(score, /*ignoreEvents=*/false);
        }
        Settle();
        REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    }

    // Doesn't settle or refresh by itself. A PlayPars after it does, and replaces the marks on the
    // holes that it covers.
    void LeaveHoles(int first, int last, Game::UnplayedHole unplayed) // Picked up where not unplayed.
    {
        for (int hole = first; hole <= last; ++hole) {
            auto const score = std::make_shared<Game::HoleScore>();
            score->RoundId = RoundId;
            score->UserId = UserId;
            score->HoleNumber = hole;
            score->Strokes = 0;
            score->Unplayed = unplayed;
            GameManager::Current()->TryAddHoleScore(score, /*ignoreEvents=*/false);
        }
    }

    WHSRoundStatus Status() const { return WHSGameUtils::GetStatusInRound(GameManager::Current(), UserId, RoundId); }
    // Hands back the running task instead of waiting for it, so that a test can start a second
    // switch before the first is done.
    Task<ErrorPtr> Toggle(bool isOn)
    {
        return Service.Rounds.ToggleHandicapRound(GameManager::Current(), isOn, RoundId);
    }
    ErrorPtr Send(bool force = false)
    {
        return Await(Service.Rounds.SendRound("Henrik Sandell", UserId, RoundId, force));
    }
    ErrorPtr Check() { return Await(Service.Rounds.IsGameHCPViable(GameManager::Current(), RoundId, false)); }
};

}
