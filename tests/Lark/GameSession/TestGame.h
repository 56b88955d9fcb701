#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Device/IdGenerator.h"
#include "Lark/Game/GameFixture.h"

namespace Lark::Testing {

// A game as the set-up makes it: one round of stroke play on a course of the server's world, with its creator in the
// only group. It lies in the future, so the server never takes it for finished.
inline Game::GameEventPtr MakeTestGame(int64_t creatorId)
{
    using Game::GameFixture;
    DateTime const start(2999, 6, 1, 8);
    auto const game =
        std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), "Saturday", creatorId, "WHS", start);
    auto const round =
        game->AddRound(Device::IdGenerator::Next(), start, *GameFixture::MakeCourse(1001), /*ignoreEvent=*/true);
    game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, Game::GameFormat::StrokePlayIndividual);
    game->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, Game::GameFormat::NoSide);
    game->AddPlayer(round, GameFixture::MakePlayer(creatorId), Game::GroupUtils::AddGroupToRound(*game, round, true),
        -10.0, nullptr, 0, /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men);
    return game;
}

inline Game::PlayerPtr MakeGuest(std::string lastName)
{
    auto const guest = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
    guest->IsTemporary = true;
    guest->LastName = std::move(lastName);
    return guest;
}

// In the game's first round. False if it has that score already.
inline bool EnterScore(Game::GameEvent& game, int64_t userId, int hole, int strokes)
{
    auto const score = std::make_shared<Game::HoleScore>();
    score->RoundId = game.Rounds.front()->Id();
    score->HoleNumber = hole;
    score->UserId = userId;
    score->Strokes = strokes;
    return game.TryAddHoleScore(score, /*ignoreEvents=*/false);
}

}
