#include "Lark/Results/Services/RoundsOnDevice.h"

#include "Lark/GameSession/Services/GameService.h"

namespace Lark::Results {

UserGameAPI::Rounds AddRoundsOnDevice(UserGameAPI::Rounds rounds, int64_t userId)
{
    std::erase(rounds, nullptr);
    auto const& store = Services::Need<GameSession::GameService>().LocalEventStore;
    std::vector<Game::GameEventPtr> games{store.GetCopy()};
    for (auto const& local : store.GetLocalGames())
        games.push_back(local->Game);
    for (auto const& game : games) {
        if (!game)
            continue;
        // The phone knows better, also that a round has been ended.
        std::erase_if(rounds, [&](auto const& known) { return known->EventId == game->Id(); });
        auto const round = LegacyRoundObject::Create(game.get(), store.FindRoundInPlay(*game).get());
        if (!round)
            continue;
        round->PlayerCount = int(round->WithPlayers.size());
        std::erase_if(round->WithPlayers, [&](auto const& player) { return player.ProfileId == userId; });
        rounds.insert(rounds.begin(), round);
    }
    return rounds;
}

}
