#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/PrivilegeObject.h"

namespace Lark::Api {

// One user's privileges by name. Of equal names the last one counts.
class UserPrivilegeSet {
public:
    UserPrivilegeSet() = default;
    explicit UserPrivilegeSet(std::vector<PrivilegeObject> const& privileges);

    PrivilegeObject const* Lookup(std::string_view name) const; // Or null.

private:
    std::map<std::string, PrivilegeObject, std::less<>> _data;
};

namespace PrivilegesAPI {

bool Has(std::vector<PrivilegeObject> const& privileges, std::string_view name);
PrivilegeObject const* Get(
    std::vector<PrivilegeObject> const& privileges, std::string_view name); // The first one, or none.

// Kept until the user goes. When the server can't be asked the set is empty, and the next call asks again.
Task<Result<UserPrivilegeSet>> FetchUserPrivilegeSet(int64_t userId, bool force);

void ResetAll();

}

}
