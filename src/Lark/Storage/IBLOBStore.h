#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Result.h"

namespace Lark::Storage {

struct BLOBHeader {
    int64_t Size = 0;
    DateTime ModTime;
};

// The bytes of one key, read when asked for.
class IBLOB {
public:
    virtual ~IBLOB() = default;
    virtual Result<std::string> Data() const = 0;
};

// Bytes that are in memory already, or the error that came in their place.
class BLOB final : public IBLOB {
public:
    explicit BLOB(Result<std::string> value) : _value(std::move(value)) {}
    static BLOB FromBytes(std::string data) { return BLOB(Result<std::string>(std::move(data))); }
    static BLOB FromError(ErrorPtr error) { return BLOB(Result<std::string>(std::move(error))); }

    Result<std::string> Data() const override { return _value; }

private:
    Result<std::string> _value;
};

// Keeps bytes under keys. A missing key reads as no bytes.
class IBLOBStore {
public:
    using Pairs = std::vector<std::pair<std::string, std::string>>;
    using Visitor = std::function<void(std::string const& key, BLOBHeader const& header, IBLOB const& blob)>;

    virtual ~IBLOBStore() = default;

    virtual Result<std::string> Get(std::string const& key) = 0;
    virtual Result<BLOBHeader> GetHeader(std::string const& key) = 0;
    // After an error each key holds its old or its new value.
    virtual ErrorPtr Set(Pairs const& pairs) = 0;
    virtual ErrorPtr Touch(std::vector<std::string> const& keys) = 0;
    virtual ErrorPtr Remove(std::vector<std::string> const& keys) = 0;
    virtual ErrorPtr Walk(Visitor const& visit) = 0;
    virtual std::vector<std::string> GetKeys(std::string const& prefix)
    {
        std::vector<std::string> keys;
        Walk([&](std::string const& key, BLOBHeader const&, IBLOB const&) {
            if (key.starts_with(prefix))
                keys.push_back(key);
        });
        return keys;
    }
    virtual ErrorPtr Clear() = 0;
};

}
