#include "Lark/Results/Services/RoundsOnDevice.h"

#include "Lark/GameSession/Services/GameService.h"

namespace Lark::Results {

namespace {

using Rounds = UserGameAPI::Rounds;

GameSession::GameEventLocalStore const& Store() { return Services::Need<GameSession::GameService>().LocalEventStore; }

// The phone knows better, also that a round has been ended.
void Replace(Rounds& rounds, Game::GameEvent const& game, Game::EventRoundPtr const& shown, int64_t userId)
{
    std::erase_if(rounds, [&](auto const& known) { return known->EventId == game.Id(); });
    if (auto const round = ListRound(game, shown, userId))
        rounds.insert(rounds.begin(), round);
}

// Also those that have ended: their golfer has to decide about a player.
void AddRefused(Rounds& rounds, int64_t userId)
{
    for (auto const& local : Store().GetLocalGames()) {
        if (local->RefusedPlayer != 0 && !local->Game->Rounds.empty())
            Replace(rounds, *local->Game, local->Game->Rounds.front(), userId);
    }
}

}

LegacyRoundPtr ListRound(Game::GameEvent const& game, Game::EventRoundPtr const& shown, int64_t userId)
{
    auto const round = LegacyRoundObject::Create(&game, shown.get());
    if (!round)
        return nullptr;
    round->PlayerCount = int(round->WithPlayers.size());
    std::erase_if(round->WithPlayers, [&](auto const& player) { return player.ProfileId == userId; });
    return round;
}

Rounds CompleteRounds(Result<Rounds> const& answer, Rounds const& known, int64_t userId)
{
    if (answer.HasError())
        return AddRoundsOnDevice(known, userId);
    auto rounds = answer.Value();
    std::erase(rounds, nullptr);
    AddRefused(rounds, userId);
    return rounds;
}

Rounds AddRoundsOnDevice(Rounds rounds, int64_t userId)
{
    std::erase(rounds, nullptr);
    std::vector<Game::GameEventPtr> games{Store().GetCopy()};
    for (auto const& local : Store().GetLocalGames())
        games.push_back(local->Game);
    for (auto const& game : games) {
        if (game)
            Replace(rounds, *game, Store().FindRoundInPlay(*game), userId);
    }
    AddRefused(rounds, userId);
    return rounds;
}

}
