#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Storage/AppDB.h"
#include "Lark/Storage/IBLOBStore.h"

namespace Lark::Storage {

// Keeps its bytes in one table of the database. Every write gets a stamp of its own, later than the one before. What the
// disk has refused, because it is full or for another reason, is kept in memory, and written as soon as that works.
class AppDBBLOBStore final : public IBLOBStore, public Trackable {
public:
    AppDBBLOBStore(std::shared_ptr<AppDB> appDB, AppDB::DBKeyType keyType);

    Result<std::string> Get(std::string const& key) override;
    Result<BLOBHeader> GetHeader(std::string const& key) override;
    ErrorPtr Set(Pairs const& pairs) override;
    ErrorPtr Touch(std::vector<std::string> const& keys) override;
    ErrorPtr Remove(std::vector<std::string> const& keys) override;
    ErrorPtr Walk(Visitor const& visit) override;
    std::vector<std::string> GetKeys(std::string const& prefix) override { return _appDB->GetKeys(_keyType, prefix); }
    ErrorPtr Clear() override;

private:
    using Changes = std::map<std::string, std::optional<std::string>>; // None removes the key.

    ErrorPtr Apply(Changes const& changes);
    ErrorPtr Write(Changes changes);
    void Keep(Changes changes);
    Task<> TryAgain();
    int64_t GenerateModTime();

    std::shared_ptr<AppDB> _appDB;
    AppDB::DBKeyType _keyType;
    int64_t _timestamp = 0; // Unix milliseconds of the last stamp.
    int _timestampCounter = 0;
    Changes _unsaved;
    bool _isTryingAgain = false;
};

}
