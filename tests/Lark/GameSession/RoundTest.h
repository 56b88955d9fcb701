/*
 * Gives a test the running application with a signed-in golfer and a game to play. Make builds the
 * game on the phone alone and makes it current; Start also syncs it and reads Ids again, since the
 * server may replace local ids. Enter and Strokes name a player by the position in Ids, so a test
 * that puts another game into Current has to call ReadIds first.
 */
#pragma once

#include <vector>

#include "Device/IdGenerator.h"
#include "Lark/AppTest.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"

namespace Lark::GameSession {

// The application with a signed-in golfer, and a game for them to play.
struct RoundTest : Testing::AppTest {
    int64_t const Me = SignIn();
    GameService& Games = Services::Need<GameService>();
    Game::GameEventPtr Current;
    std::vector<int64_t> Ids; // Of the players, the golfer first. The others are guests.

    // Makes a game of one group without handicaps the current one, and waits until the server has it.
    void Start(int64_t format, int playerCount)
    {
        Make(format, playerCount);
        REQUIRE(!Await(GameManager::ForceIndependentSync()));
        Settle();
        ReadIds();
    }
    void Make(int64_t format, int playerCount)
    {
        using Game::GameFixture;
        DateTime const start(2999, 6, 1, 8);
        Current = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), "Saturday", Me, "WHS", start);
        auto const round = Current->AddRound(Device::IdGenerator::Next(), start, *GameFixture::MakeCourse(1001), true);
        Current->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, format);
        Current->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, Game::GameFormat::NoSide);
        // Set after the default options of the format, so that these can't turn handicaps on
        // again.
        round->PrimaryConfig.UseHandicaps = false;
        auto const group = Game::GroupUtils::AddGroupToRound(*Current, round, /*ignoreEvent=*/true);
        for (int index = 0; index < playerCount; ++index) {
            auto const player = GameFixture::MakePlayer(index == 0 ? Me : Device::IdGenerator::Next());
            // The golfer at index 0 is a real user, the others are temporary players with
            // generated ids.
            player->IsTemporary = index > 0;
            player->FirstName = "Guest";
            player->LastName = std::to_string(index);
            player->Hcp = -10;
            // No team is given and no new one asked for, so AddPlayer decides who plays with whom.
            REQUIRE(Current->AddPlayer(round, player, group, -10.0, nullptr, 0, /*addToNewTeam=*/false,
                Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men));
        }
        Current->SetIsConfigured(true);
        GameManager::SetGame(Current, round, group, /*invokeEvents=*/true);
        ReadIds();
    }
    void ReadIds()
    {
        Ids.clear();
        for (auto const& player : Group()->GetPlayersInOrder())
            Ids.push_back(player.UserId);
    }

    Game::RoundGroupPtr Group() const { return Current->Groups.front(); }
    Game::EventRoundPtr Round() const { return Current->Rounds.front(); }

    void Enter(int player, int firstHole, int lastHole, int strokes)
    {
        // Both holes are included: Enter(0, 1, 2, 4) gives the golfer 4 strokes on holes 1 and 2.
        // Settle runs once after the loop, so they are sent as one change.
        for (int hole = firstHole; hole <= lastHole; ++hole) {
            auto const score = std::make_shared<Game::HoleScore>();
            score->RoundId = Round()->Id();
            score->HoleNumber = hole;
            score->UserId = Ids.at(size_t(player));
            score->Strokes = strokes;
            Current->TryAddHoleScore(score, /*ignoreEvents=*/false);
        }
        Settle();
    }

    // -1 without a score.
    int Strokes(int player, int hole) const
    {
        // Looks the score up by player id, so one stored under a team's id isn't found.
        auto const score =
            Game::HoleResultExtensions::FindResult(Current->PlayedHoles, Round()->Id(), Ids.at(size_t(player)), hole);
        return score ? score->Strokes : -1;
    }
};

}
