/*
 * Maps the calls of a store to one table of the database and holds refused writes in memory. Set
 * and Remove build a map of changes that Write applies. On an error the map joins the unsaved
 * changes, which Get consults before the table and a loop applies again after each pause until
 * they succeed. A later write that succeeds drops the unsaved entries of its keys.
 */
#include "Lark/Storage/AppDBBLOBStore.h"

#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Storage/Damage.h"

namespace Lark::Storage {

namespace {

// A stamp is a Unix time in milliseconds times this, plus a counter for writes within one millisecond.
constexpr int StampsPerMillisecond = 1'000'000;

// The division drops the counter: stamp 5'000'002 gives millisecond 5. The zero stamp of a missing
// key gives the start of Unix time.
DateTime FormatModTime(int64_t stamp) { return DateTime::FromUnixMilliseconds(stamp / StampsPerMillisecond); }

// Answers the first error. Several writes wait for the disk together.
template<typename Items, typename Fn>
ErrorPtr WriteAll(AppDB& db, Items const& items, Fn const& write)
{
    // A single item needs no transaction. If Begin fails, the items are written one by one and
    // there is nothing to commit.
    bool const areTogether = items.size() > 1 && !db.Begin();
    ErrorPtr first;
    for (auto const& item : items) {
        // The loop goes on after an error, so one refused item doesn't hold back the others.
        if (auto const error = write(item); error && !first)
            first = error;
    }
    auto const error = areTogether ? db.Commit() : nullptr;
    return first ? first : error;
}

}

AppDBBLOBStore::AppDBBLOBStore(std::shared_ptr<AppDB> appDB, AppDB::DBKeyType keyType)
    : _appDB(std::move(appDB)), _keyType(keyType)
{
}

Result<std::string> AppDBBLOBStore::Get(std::string const& key)
{
    auto const unsaved = _unsaved.find(key);
    // An unsaved removal reads as empty, though the table may still have the row.
    return unsaved == _unsaved.end() ? _appDB->Get(_keyType, key) : unsaved->second.value_or("");
}

Result<BLOBHeader> AppDBBLOBStore::GetHeader(std::string const& key)
{
    auto const header = _appDB->GetBLOBHeader(_keyType, key);
    return BLOBHeader{header.Size, FormatModTime(header.ModTime)};
}

ErrorPtr AppDBBLOBStore::Set(Pairs const& pairs)
{
    if (pairs.empty())
        return Error::InvalidParameters();
    Changes changes;
    // A key that occurs twice is written once, with its last value.
    for (auto const& [key, data] : pairs)
        changes[key] = data;
    return Write(std::move(changes));
}

ErrorPtr AppDBBLOBStore::Apply(Changes const& changes)
{
    auto const error = WriteAll(*_appDB, changes, [this](auto const& change) {
        auto const& [key, data] = change;
        return data ? _appDB->Set(_keyType, key, GenerateModTime(), *data) : _appDB->Delete(_keyType, key);
    });
    // Writes to a database in memory succeed too, so only LeaveMemory tells whether the values
    // have reached the disk.
    return error ? error : _appDB->LeaveMemory();
}

ErrorPtr AppDBBLOBStore::Write(Changes changes)
{
    auto error = Apply(changes);
    if (error) {
        if (_appDB->IsOpen())
            Keep(std::move(changes));
        return error;
    }
    for (auto const& [key, data] : changes)
        _unsaved.erase(key);
    return nullptr;
}

void AppDBBLOBStore::Keep(Changes changes)
{
    // merge leaves keys alone that `changes` already has, so the newer value wins. The other way
    // round, an old refused value would replace it.
    changes.merge(_unsaved);
    _unsaved = std::move(changes);
    TaskUtils::Forget(TryAgain());
}

// Ends with the store.
Task<> AppDBBLOBStore::TryAgain()
{
    constexpr int Pause = 5000; // Milliseconds.
    // One loop serves all refused changes. A further Keep only adds to the map that it works on.
    if (std::exchange(_isTryingAgain, true))
        co_return;
    while (!_unsaved.empty()) {
        co_await TaskUtils::SafeDelay(Pause);
        // Other writes or Clear may have emptied the map during the pause.
        auto const error = _unsaved.empty() ? nullptr : Apply(_unsaved);
        if (!error)
            _unsaved.clear();
        else if (error != Error::IOErrorDiskFull())
            ReportRefusal();
    }
    _isTryingAgain = false;
}

ErrorPtr AppDBBLOBStore::Touch(std::vector<std::string> const& keys)
{
    return WriteAll(*_appDB, keys, [this](auto const& key) { return _appDB->Touch(_keyType, key, GenerateModTime()); });
}

ErrorPtr AppDBBLOBStore::Remove(std::vector<std::string> const& keys)
{
    Changes changes;
    for (auto const& key : keys)
        changes[key] = std::nullopt;
    return Write(std::move(changes));
}

ErrorPtr AppDBBLOBStore::Walk(Visitor const& visit)
{
    for (auto& row : _appDB->GetAll(_keyType))
        visit(row.Key, {row.Size, FormatModTime(row.ModTime)}, BLOB::FromBytes(std::move(row.Data)));
    return nullptr;
}

ErrorPtr AppDBBLOBStore::Clear()
{
    // Comes first, or the loop would write old values back into the cleared table.
    _unsaved.clear();
    auto error = _appDB->DeleteAll(_keyType);
    if (!error || !_appDB->IsOpen())
        return error;
    Changes removals; // Nobody stays signed in because the disk was full.
    // Each row that is left becomes an unsaved removal: Get answers empty at once, and the loop
    // deletes the row later.
    for (auto const& key : _appDB->GetKeys(_keyType))
        removals[key] = std::nullopt;
    Keep(std::move(removals));
    return error;
}

int64_t AppDBBLOBStore::GenerateModTime()
{
    auto const now = Device::Clock::Get().UtcNow().UnixMilliseconds();
    // If the clock stands still or is set back, the last time stays and the counter rises: after
    // 1000 with counter 0, a write at 990 gets 1'000'000'001.
    if (now > _timestamp) {
        _timestamp = now;
        _timestampCounter = 0;
    } else if (_timestampCounter < StampsPerMillisecond) {
        ++_timestampCounter;
    } else {
        ++_timestamp;
        _timestampCounter = 0;
    }
    return _timestamp * StampsPerMillisecond + _timestampCounter;
}

}
