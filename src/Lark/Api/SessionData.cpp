/*
 * Tells whether a session record can be used, describes it for people, and lists its fields by
 * name.
 */
#include "Lark/Api/SessionData.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Api {

// Both parts are needed: UserId 7 with a blank token is invalid, and so is a good token with
// UserId 0.
bool SessionData::IsValid() const { return UserId != 0 && !Text::IsBlank(AccessToken); }

// Leaves out the access token, so text made from this doesn't contain it.
std::string SessionData::ToString() const
{
    return "SessionData [UserId: " + std::to_string(UserId) + ", UID: " + UID + ", Type: " + Type
        + ", IsNewUser: " + (IsNewUser ? "True" : "False") + "]";
}

MemberTable const& SessionData::Members()
{
    static auto const table = MemberTable::Of<SessionData>({
        Field<&SessionData::UserId>("UserId"),
        Field<&SessionData::AccessToken>("AccessToken"),
        Field<&SessionData::UID>("UID"),
        Field<&SessionData::Type>("Type"),
        Field<&SessionData::IsNewUser>("IsNewUser"),
    });
    return table;
}

bool SessionProvider::IsValid() const { return !Text::IsBlank(Name) && !Config.empty(); }

}
