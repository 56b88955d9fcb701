#include "Lark/GameSession/Services/GameEventLocalStore.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Device/Clock.h"
#include "Lark/Storage/AppData.h"

namespace Lark::GameSession {

namespace {

constexpr char CopyKey[] = "GameInPlay";

std::string KeyOf(int64_t userId, ServerType server)
{
    return Storage::AppData::OwnedKey(userId, EnumText(server) + "/LocalGames");
}

}

void GameEventLocalStore::Open(int64_t userId, ServerType server)
{
    _userId = userId;
    _key = KeyOf(userId, server);
    _games = _appData.Get<std::vector<LocalGamePtr>>(_key);
    std::erase_if(_games, [](LocalGamePtr const& game) { return !game || !game->Game; });
    for (auto const& local : _games) { // An older version left the mark to the set-up's last page.
        if (!local->Game->PlayedHoles.empty() || !local->Game->ContestResults.empty())
            local->Game->SetIsConfigured(true);
    }
}

void GameEventLocalStore::Close()
{
    _key.clear();
    _games.clear();
}

bool GameEventLocalStore::IsOpenFor(int64_t userId, ServerType server) const { return _key == KeyOf(userId, server); }

bool GameEventLocalStore::Contains(LocalGamePtr const& game) const { return std::ranges::count(_games, game) > 0; }

void GameEventLocalStore::Save(LocalGamePtr const& game)
{
    if (!IsOpen())
        return;
    if (!game->HasMarks()) {
        UpdateCopy(game->Game);
        return Remove(game);
    }
    std::erase(_games, game);
    _games.push_back(game);
    Write();
}

void GameEventLocalStore::Remove(LocalGamePtr const& game)
{
    if (std::erase(_games, game) > 0)
        Write();
}

Game::GameEventPtr GameEventLocalStore::GetCopy() const
{
    return IsOpen() ? _appData.Get<Game::GameEventPtr>(CopyKey) : nullptr;
}

void GameEventLocalStore::RemoveCopy(int64_t gameId)
{
    if (auto const copy = GetCopy(); copy && copy->Id() == gameId)
        _appData.Remove({CopyKey});
}

Game::EventRoundPtr GameEventLocalStore::FindRoundInPlay(Game::GameEvent const& game) const
{
    if (game.IsCompleted || game.IsViewOnly || !game.IsConfigured())
        return nullptr;
    auto const latestStart = Device::Clock::Get().UtcNow() + TimeSpan::FromDays(1);
    for (auto const& round : game.Rounds) {
        auto const group = game.GetGroupByUserId(round->Id(), _userId);
        if (group && group->Status != Game::RoundGroupStatus::Closed && !round->IsCompleted.value_or(false)
            && round->StartTime() < latestStart)
            return round;
    }
    return nullptr;
}

void GameEventLocalStore::UpdateCopy(Game::GameEventPtr const& game)
{
    if (FindRoundInPlay(*game))
        _appData.Set(CopyKey, game);
    else
        RemoveCopy(game->Id());
}

void GameEventLocalStore::Write() { _appData.Set(_key, _games); }

}
