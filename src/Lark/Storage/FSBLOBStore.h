#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Storage/IBLOBStore.h"

namespace Lark::Storage {

// Keeps each key as a file of that name in one folder. Keys are plain names: one with a slash is no key of this store.
// The folder is made again when something is written after it has gone.
class FSBLOBStore final : public IBLOBStore {
public:
    explicit FSBLOBStore(std::string dirPath);

    // Tells where the file of a key is, or would be.
    bool Has(std::string const& key, std::string& filePath) const;

    Result<std::string> Get(std::string const& key) override;
    Task<Result<std::string>> GetAsync(std::string key);
    // Unlike Get it fails for a missing key.
    Result<BLOBHeader> GetHeader(std::string const& key) override;
    ErrorPtr Set(Pairs const& pairs) override;
    Task<ErrorPtr> SetAsync(Pairs pairs);
    ErrorPtr Touch(std::vector<std::string> const& keys) override;
    ErrorPtr Remove(std::vector<std::string> const& keys) override;
    // The time in these headers is that of the last reading.
    ErrorPtr Walk(Visitor const& visit) override;
    ErrorPtr Clear() override;

private:
    std::string GetPathForKey(std::string const& key) const; // Empty when it is no key.

    std::string _absDirPath;
};

}
