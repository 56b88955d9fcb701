#include "Lark/Results/Services/RoundsOnDevice.h"

#include <algorithm>

#include "Device/Clock.h"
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

// The one in play, else the golfer's last one of a game that is still to be sent: nobody but this phone may have it.
Game::EventRoundPtr FindShownRound(GameSession::LocalGame const& local, int64_t userId)
{
    if (auto const round = Store().FindRoundInPlay(*local.Game))
        return round;
    Game::EventRoundPtr last;
    for (auto const& round : local.Game->Rounds) {
        auto const group = local.Game->GetGroupByUserId(round->Id(), userId);
        // Some are over before the time that was planned for them.
        if (local.Game->IsConfigured() && group
            && (group->Status == Game::RoundGroupStatus::Closed || round->StartTime() <= Device::Clock::Get().UtcNow()))
            last = round;
    }
    return last;
}

// Their golfer has to decide: about a player, or whether to keep the scores.
void AddRefused(Rounds& rounds, int64_t userId)
{
    for (auto const& local : Store().GetLocalGames()) {
        if ((local->RefusedPlayer != 0 || local->IsMissing) && !local->Game->Rounds.empty())
            Replace(rounds, *local->Game, local->Game->Rounds.front(), userId);
    }
}

}

LegacyRoundPtr ListRound(Game::GameEvent const& game, Game::EventRoundPtr const& shown, int64_t userId)
{
    auto const round = LegacyRoundObject::Create(&game, shown.get());
    if (!round)
        return nullptr;
    if (auto const group = game.GetGroupByUserId(shown->Id(), userId)) { // The golfer's own, as the server lists it.
        round->StartTime = std::max(round->StartTime, group->StartTime());
        round->HcpRoundStatus = group->GetPlayer(userId).HcpStatus;
    }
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
    for (auto const& copy : Store().GetCopies())
        Replace(rounds, *copy->Game, Store().FindRoundInPlay(*copy->Game), userId);
    for (auto const& local : Store().GetLocalGames())
        Replace(rounds, *local->Game, FindShownRound(*local, userId), userId);
    AddRefused(rounds, userId);
    return rounds;
}

}
