#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Core/Record.h"

namespace Lark::Api {

// Who is signed in. All empty means nobody.
struct SessionData {
    int64_t UserId = 0;
    std::string AccessToken; // A secret: never logged or shown.
    std::string UID;
    std::string Type;
    bool IsNewUser = false; // The account was made by this sign-in.

    bool IsValid() const;
    std::string ToString() const; // Without the token.

    static MemberTable const& Members();
};

// The data from an external identity provider about a user who wants to sign in.
struct SessionProvider {
    std::string Name; // "google" or "apple".
    std::vector<std::pair<std::string, std::string>> Config; // Sent as form fields. Empty values aren't.

    bool IsValid() const;
};

}
