#include "Lark/Storage/AppDBBLOBStore.h"

#include "Device/Clock.h"

namespace Lark::Storage {

namespace {

// A stamp is a Unix time in milliseconds times this, plus a counter for writes within one millisecond.
constexpr int StampsPerMillisecond = 1'000'000;

DateTime FormatModTime(int64_t stamp) { return DateTime::FromUnixMilliseconds(stamp / StampsPerMillisecond); }

// Answers the first error. Several writes wait for the disk together.
template<typename Items, typename Fn>
ErrorPtr WriteAll(AppDB& db, Items const& items, Fn const& write)
{
    bool const areTogether = items.size() > 1 && !db.Begin();
    ErrorPtr first;
    for (auto const& item : items) {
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

Result<std::string> AppDBBLOBStore::Get(std::string const& key) { return _appDB->Get(_keyType, key); }

Result<BLOBHeader> AppDBBLOBStore::GetHeader(std::string const& key)
{
    auto const header = _appDB->GetBLOBHeader(_keyType, key);
    return BLOBHeader{header.Size, FormatModTime(header.ModTime)};
}

ErrorPtr AppDBBLOBStore::Set(Pairs const& pairs)
{
    if (pairs.empty())
        return Error::InvalidParameters();
    return WriteAll(*_appDB, pairs,
        [this](auto const& pair) { return _appDB->Set(_keyType, pair.first, GenerateModTime(), pair.second); });
}

ErrorPtr AppDBBLOBStore::Touch(std::vector<std::string> const& keys)
{
    return WriteAll(*_appDB, keys, [this](auto const& key) { return _appDB->Touch(_keyType, key, GenerateModTime()); });
}

ErrorPtr AppDBBLOBStore::Remove(std::vector<std::string> const& keys)
{
    return WriteAll(*_appDB, keys, [this](auto const& key) { return _appDB->Delete(_keyType, key); });
}

ErrorPtr AppDBBLOBStore::Walk(Visitor const& visit)
{
    for (auto& row : _appDB->GetAll(_keyType))
        visit(row.Key, {row.Size, FormatModTime(row.ModTime)}, BLOB::FromBytes(std::move(row.Data)));
    return nullptr;
}

ErrorPtr AppDBBLOBStore::Clear() { return _appDB->DeleteAll(_keyType); }

int64_t AppDBBLOBStore::GenerateModTime()
{
    auto const now = Device::Clock::Get().UtcNow().UnixMilliseconds();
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
