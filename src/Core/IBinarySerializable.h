#pragma once

#include <string>
#include <string_view>

namespace Lark {

// An object with its own binary format.
class IBinarySerializable {
public:
    virtual ~IBinarySerializable() = default;
    virtual std::string Serialize() const = 0;
    virtual void Deserialize(std::string_view data) = 0; // Empty data changes nothing.
};

}
