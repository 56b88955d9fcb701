#include "Lark/GameSession/Services/GameEventLocalStore.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Lark/Storage/AppData.h"

namespace Lark::GameSession {

namespace {

std::string KeyOf(int64_t userId, ServerType server)
{
    return Storage::AppData::OwnedKey(userId, EnumText(server) + "/LocalGames");
}

}

void GameEventLocalStore::Open(int64_t userId, ServerType server)
{
    _key = KeyOf(userId, server);
    _games = _appData.Get<std::vector<LocalGamePtr>>(_key);
    std::erase_if(_games, [](LocalGamePtr const& game) { return !game || !game->Game; });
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
    if (!game->HasMarks())
        return Remove(game);
    std::erase(_games, game);
    _games.push_back(game);
    Write();
}

void GameEventLocalStore::Remove(LocalGamePtr const& game)
{
    if (std::erase(_games, game) > 0)
        Write();
}

void GameEventLocalStore::Write() { _appData.Set(_key, _games); }

}
