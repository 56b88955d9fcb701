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
    MoveFromList();
    _games.clear();
    for (auto const& row : _appData.FindKeys(_key + "/")) {
        if (auto const local = _appData.Get<LocalGamePtr>(row); local && local->Game)
            _games.push_back(local);
    }
    std::ranges::stable_sort(_games, {}, &LocalGame::SaveNumber);
    for (auto const& local : _games) { // An older version left the mark to the set-up's last page.
        if (!local->Game->PlayedHoles.empty() || !local->Game->ContestResults.empty())
            local->Game->SetIsConfigured(true);
    }
}

void GameEventLocalStore::Close()
{
    _key.clear();
    _games.clear();
    _goneRows.clear();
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
    game->SaveNumber = _games.empty() ? 1 : _games.back()->SaveNumber + 1;
    if (game->Row == 0)
        game->Row = FindFreeRow();
    _games.push_back(game);
    Write();
}

void GameEventLocalStore::Remove(LocalGamePtr const& game)
{
    if (std::erase(_games, game) == 0)
        return;
    _goneRows.push_back(RowOf(game));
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

// Also what an earlier write has failed to do. Rows that haven't changed aren't written.
void GameEventLocalStore::Write()
{
    std::vector<Storage::KeyValueStore::Pair> rows;
    for (auto const& game : _games) {
        std::erase(_goneRows, RowOf(game));
        rows.emplace_back(RowOf(game), game);
    }
    _appData.Set(std::move(rows));
    if (!_goneRows.empty() && !_appData.Remove(_goneRows))
        _goneRows.clear();
}

std::string GameEventLocalStore::RowOf(LocalGamePtr const& game) const
{
    return _key + "/" + std::to_string(game->Row);
}

int64_t GameEventLocalStore::FindFreeRow() const
{
    auto const last = std::ranges::max_element(_games, {}, &LocalGame::Row);
    return last == _games.end() ? 1 : (*last)->Row + 1;
}

// An older version kept all games in one row.
void GameEventLocalStore::MoveFromList()
{
    auto const games = _appData.Get<std::vector<LocalGamePtr>>(_key);
    std::vector<Storage::KeyValueStore::Pair> rows;
    for (auto const& game : games) {
        if (!game || !game->Game)
            continue;
        game->Row = game->SaveNumber = int64_t(rows.size()) + 1;
        rows.emplace_back(RowOf(game), game);
    }
    if (!rows.empty() && !_appData.Set(std::move(rows)))
        _appData.Remove({_key});
}

}
