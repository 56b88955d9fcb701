/*
 * Decides whether session data is usable, and describes a session as text for diagnosis.
 */
#include "Lark/Api/Model/SessionData.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Api {

// Needs both parts: a user without a token, or with one of blanks only, isn't signed in.
bool SessionData::IsValid() const { return UserId != 0 && !Text::IsBlank(AccessToken); }

std::string SessionData::ToString() const
{
    return "SessionData [UserId: " + std::to_string(UserId) + ", UID: " + UID + ", Type: " + Type
        + ", IsNewUser: " + (IsNewUser ? "True" : "False") + "]";
}

MemberTable const& SessionData::Members()
{
    static auto const table = MemberTable::Of<SessionData>({
        Field<&SessionData::UserId>(),
        Field<&SessionData::AccessToken>(),
        Field<&SessionData::UID>(),
        Field<&SessionData::Type>(),
        Field<&SessionData::IsNewUser>(),
    });
    return table;
}

// Only the presence of entries is checked, not whether their values are filled.
bool SessionProvider::IsValid() const { return !Text::IsBlank(Name) && !Config.empty(); }

}
