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
    std::string AccessToken; // Opens the account: never logged, never shown.
    std::string UID;
    std::string Type;
    bool IsNewUser = false; // The account was made by this sign-in.

    bool IsValid() const;
    std::string ToString() const; // Without the token.

    static MemberTable const& Members();
};

// What an outside identity provider has told of somebody who wants to sign in.
struct SessionProvider {
    std::string Name; // "google" or "apple".
    std::vector<std::pair<std::string, std::string>> Config; // Sent as form fields. Empty values aren't.

    bool IsValid() const;
};

}
