#pragma once

#include <cstdint>
#include <string>

#include "Core/Record.h"

namespace Lark::Handicaps {

// A user's account at a federation, or at a provider of sign-ins such as "apple" and "google".
struct LinkedAccount {
    struct ExtraData {
        std::string Token;

        static MemberTable const& Members();
    };

    int64_t UserId = 0;
    std::string Provider; // As the server spells it.
    std::string ProviderUserId;
    ExtraData Data;

    std::string ToString() const; // Without the token.

    static MemberTable const& Members();
};

}
