/*
 * Keeps games in numbered rows of the app's storage, two for each game: the whole game, and what
 * has changed in its results since. Open reads both and lays the second over the first. Save sorts
 * a game into the unsent ones or the copies, and then writes either just the results or the whole
 * game. Rows that are no longer needed are collected in _goneRows, and stay listed until a removal
 * succeeds.
 */
#include "Lark/GameSession/Services/GameEventLocalStore.h"

#include <algorithm>
#include <utility>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"
#include "Device/Clock.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Storage/AppData.h"

namespace Lark::GameSession {

namespace {

// With 100 changed scores the results row is still used; with 101 WriteResults gives up and Save
// writes the whole game.
constexpr size_t MostChangedScores = 100; // More are written with the game.

// What has changed since the game was written. It overrules what the game has.
struct ChangedResults {
    // All that differ from the last whole write, not from the last save, because each write of
    // this row replaces the one before.
    Game::HoleScores Scores;
    Setup::ContestResults ContestResults; // All of them.
    Game::EntryNumbers Entries;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ChangedResults>({
            Field<&ChangedResults::Scores>(),
            Field<&ChangedResults::ContestResults>(),
            Field<&ChangedResults::Entries>(),
        });
        return table;
    }
};

using ChangedResultsPtr = std::shared_ptr<ChangedResults>;

// Row 3 of a game is the key plus "/3" and its results are the key plus "Results/3", so a search
// for the key plus "/" doesn't meet the results.
std::string KeyOf(int64_t userId, ServerType server)
{
    return Storage::AppData::OwnedKey(userId, EnumText(server) + "/LocalGames");
}

// Scores are replaced or added one by one, so a removed score can't be expressed here.
// WriteResults therefore refuses when one has gone. The other two lists are replaced as a whole.
void Apply(ChangedResults const& changes, Game::GameEvent& game)
{
    for (auto const& score : changes.Scores) {
        int const index = Game::HoleResultExtensions::FindIndexForResult(game.PlayedHoles, *score);
        if (index < 0)
            game.PlayedHoles.push_back(score);
        else
            game.PlayedHoles[size_t(index)] = score;
    }
    game.ContestResults = changes.ContestResults;
    game.Entries = changes.Entries;
}

// Real copies are needed: with shared pointers, a score edited in place would equal its written
// state and its change would be missed.
Game::HoleScores CopyWithMarks(Game::HoleScores const& scores)
{
    Game::HoleScores copies;
    for (auto const& score : scores)
        copies.emplace_back(std::make_shared<Game::HoleScore>(*score))->IsDirty = score->IsDirty;
    return copies;
}

}

void GameEventLocalStore::Open(int64_t userId, ServerType server)
{
    _userId = userId;
    _key = KeyOf(userId, server);
    _games.clear();
    _copies.clear();
    _writtenScores.clear();
    std::vector<LocalGamePtr> stored;
    for (auto const& row : _appData.FindKeys(_key + "/")) {
        auto const local = _appData.Get<LocalGamePtr>(row);
        if (!local || !local->Game)
            continue;
        // This has to come before HasMarks is asked below, as the marks of the latest scores may
        // be in the results row only.
        if (auto const changes = _appData.Get<ChangedResultsPtr>(ResultsRowOf(local->Row)))
            Apply(*changes, *local->Game);
        stored.push_back(local);
    }
    // Row numbers don't tell the order, since a game keeps its row when it is saved again.
    std::ranges::stable_sort(stored, {}, &LocalGame::SaveNumber);
    for (auto const& local : stored) {
        // Whoever has entered a result has left the set-up. Its mark may be missing, as the game wasn't written again.
        if (!local->Game->PlayedHoles.empty() || !local->Game->ContestResults.empty())
            local->Game->SetIsConfigured(true);
        if (local->HasMarks())
            _games.push_back(local);
        else if (FindRoundInPlay(*local->Game))
            _copies.push_back(local);
        else
            FreeRow(*local);
    }
    RemoveGoneRows();
}

// The copies go while _key is still set, as the names of their rows are built from it. Unsent
// games are only dropped from memory and keep their rows.
void GameEventLocalStore::Close()
{
    while (!_copies.empty())
        RemoveCopy(_copies.back()->Game->Id());
    _key.clear();
    _games.clear();
    _writtenScores.clear();
    _goneRows.clear();
}

bool GameEventLocalStore::IsOpenFor(int64_t userId, ServerType server) const { return _key == KeyOf(userId, server); }

bool GameEventLocalStore::Contains(LocalGamePtr const& game) const { return std::ranges::count(_games, game) > 0; }

void GameEventLocalStore::Save(LocalGamePtr const& game, Change change)
{
    if (!IsOpen())
        return;
    bool const hasMarks = game->HasMarks();
    if (!hasMarks && !FindRoundInPlay(*game->Game)) {
        RemoveCopy(game->Game->Id());
        return Remove(game);
    }
    // The game is taken out of both lists and added again below, which makes it the last one.
    // Another copy with the same id loses its row, but the object itself keeps its own when it
    // changes lists.
    std::erase(_games, game);
    std::erase_if(_copies, [&](LocalGamePtr const& copy) {
        bool const isReplaced = copy != game && copy->Game->Id() == game->Game->Id();
        if (isReplaced)
            FreeRow(*copy);
        return isReplaced || copy == game;
    });

    // Both lists share one numbering. With rows 1 and 3 in use, a new game gets row 4.
    int64_t lastRow = 0;
    int64_t lastNumber = 0;
    for (auto const* const list : {&_games, &_copies}) {
        for (auto const& other : *list) {
            lastRow = std::max(lastRow, other->Row);
            lastNumber = std::max(lastNumber, other->SaveNumber);
        }
    }
    (hasMarks ? _games : _copies).push_back(game);
    // Writing the results alone leaves the stored SaveNumber as it is, which is right only if it
    // is the highest already. With 5 here and 7 elsewhere, the game is written whole as number 8.
    bool const wasLast = game->Row != 0 && game->SaveNumber > lastNumber;
    if (change == Change::Anything || !wasLast || !WriteResults(*game)) {
        if (game->Row == 0)
            game->Row = lastRow + 1;
        game->SaveNumber = lastNumber + 1;
        // Writing all unsent games also repeats what failed for one of them earlier. A copy is
        // written alone.
        Write(hasMarks ? _games : std::vector{game});
    }
    RemoveGoneRows();
}

void GameEventLocalStore::Remove(LocalGamePtr const& game)
{
    if (std::erase(_games, game) == 0)
        return;
    FreeRow(*game);
    RemoveGoneRows();
}

void GameEventLocalStore::RemoveCopy(int64_t gameId)
{
    auto const found = std::ranges::find(_copies, gameId, [](LocalGamePtr const& copy) { return copy->Game->Id(); });
    if (found == _copies.end())
        return;
    FreeRow(**found);
    _copies.erase(found);
    RemoveGoneRows();
}

Game::EventRoundPtr GameEventLocalStore::FindRoundInPlay(Game::GameEvent const& game) const
{
    if (game.IsCompleted || game.IsViewOnly || !game.IsConfigured())
        return nullptr;
    using namespace Game::GameTimeUtils;
    auto const now =
        Device::Clock::Get().UtcNow(); // A phone may be days behind, but scores tell that a round has begun.
    // The first match in the order of the rounds wins. At 10:00 a round that starts at 09:00
    // tomorrow is near enough; a later one needs IsRoundOpen. An unset IsCompleted counts as
    // unfinished.
    for (auto const& round : game.Rounds) {
        auto const group = game.GetGroupByUserId(round->Id(), _userId);
        if (group && group->Status != Game::RoundGroupStatus::Closed && !round->IsCompleted.value_or(false)
            && !round->StartTime().IsDefault() && !IsForgotten(*round)
            && (round->StartTime() < now + TimeSpan::FromDays(1) || IsRoundOpen(game, round)))
            return round;
    }
    return nullptr;
}

// Also what an earlier write has failed to do. Rows that haven't changed aren't written.
void GameEventLocalStore::Write(std::vector<LocalGamePtr> const& games)
{
    std::vector<Storage::KeyValueStore::Pair> rows;
    for (auto const& game : games) {
        // A freed number can be given out again while its removal is pending. Left in the list, it
        // would have the new game deleted by the next RemoveGoneRows.
        std::erase(_goneRows, game->Row);
        rows.emplace_back(RowOf(game->Row), game);
        // The whole game includes the changes, so the old ones are blanked in the same write.
        // Otherwise the next Open would lay them over newer results.
        rows.emplace_back(ResultsRowOf(game->Row), ChangedResultsPtr());
    }
    bool const isWritten = !_appData.Set(std::move(rows));
    for (auto const& game : games) {
        // After a failed write there is nothing to compare with, so WriteResults returns false and
        // the next Save writes the whole game.
        _writtenScores.erase(game->Row);
        if (isWritten)
            _writtenScores.emplace(game->Row, CopyWithMarks(game->Game->PlayedHoles));
    }
}

// False if the whole game has to be written.
bool GameEventLocalStore::WriteResults(LocalGame const& game)
{
    auto const found = _writtenScores.find(game.Row);
    auto const& scores = game.Game->PlayedHoles;
    if (found == _writtenScores.end() || scores.size() < found->second.size())
        return false;
    auto const& written = found->second;
    auto const changes = std::make_shared<ChangedResults>();
    changes->ContestResults = game.Game->ContestResults;
    changes->Entries = game.Game->Entries;
    for (size_t i = 0; i < scores.size(); ++i) {
        auto const& score = *scores[i];
        // Scores are compared by position and new ones are expected at the end: with 18 written
        // and 19 present, only index 18 is new.
        bool const isNew = i >= written.size();
        if (!isNew
            && !Game::HoleResultExtensions::IsResultOf(*written[i], score.RoundId, score.UserId, score.HoleNumber))
            return false; // One has gone.
        if (isNew || score != *written[i])
            changes->Scores.push_back(scores[i]);
    }
    // A failed write also gives false, and Save then tries the whole game.
    return changes->Scores.size() <= MostChangedScores && !_appData.Set(ResultsRowOf(game.Row), changes);
}

// Row 0 means that the game has none, so a later Save gives it a new one.
void GameEventLocalStore::FreeRow(LocalGame& game)
{
    _writtenScores.erase(game.Row);
    _goneRows.push_back(std::exchange(game.Row, 0));
}

void GameEventLocalStore::RemoveGoneRows()
{
    std::vector<std::string> keys;
    for (int64_t const row : _goneRows)
        keys.insert(keys.end(), {RowOf(row), ResultsRowOf(row)});
    if (!keys.empty() && !_appData.Remove(keys))
        _goneRows.clear();
}

}
