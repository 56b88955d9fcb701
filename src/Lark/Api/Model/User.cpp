/*
 * Answers questions about the short user record and binds it, with its nested parts, to member
 * tables. Privileges are plain names here, so a check is a search for a text; UserObject holds
 * whole privilege records instead.
 */
#include "Lark/Api/Model/User.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Api {

// Trimmed because either name may be empty, which would leave a space at one end.
std::string User::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

bool User::HasPrivilege(std::string_view name) const
{
    // The comparison is exact, so pass a PrivilegeName constant. An empty list simply gives false.
    return std::find(Privileges.begin(), Privileges.end(), name) != Privileges.end();
}

// Either kind of ban is enough; callers that must tell them apart have to use HasPrivilege.
bool User::IsBanned() const { return HasPrivilege(PrivilegeName::Banned) || HasPrivilege(PrivilegeName::BannedShadow); }

MemberTable const& UserAssets::Members()
{
    static auto const table = MemberTable::Of<UserAssets>({
        Field<&UserAssets::Avatar>(),
        Field<&UserAssets::Cover>(),
    });
    return table;
}

MemberTable const& UserClub::Members()
{
    static auto const table = MemberTable::Of<UserClub>({
        Field<&UserClub::Id>(),
        Field<&UserClub::Name>(),
    });
    return table;
}

MemberTable const& UserViewer::Members()
{
    static auto const table = MemberTable::Of<UserViewer>({
        Field<&UserViewer::Id>(),
        Field<&UserViewer::HasBlocked>(),
        Field<&UserViewer::IsFriend>(),
        Field<&UserViewer::IsFavorite>(),
    });
    return table;
}

MemberTable const& User::Members()
{
    // The audience policy is marked to go as text, unlike Gender, the other enum here.
    static auto const table = MemberTable::Of<User>({
        Field<&User::Id>(),
        Field<&User::FirstName>(),
        Field<&User::LastName>(),
        Field<&User::Gender>(),
        Field<&User::Assets>(),
        Field<&User::HomeClub>(),
        Field<&User::Country>(),
        Field<&User::Privileges>(),
        Field<&User::Hcp>(),
        Field<&User::Status>(),
        Field<&User::AddToGameAudiencePolicy>().AsText(),
        Field<&User::Viewer>(),
        Field<&User::IsTemporary>(),
        Field<&User::IsInactive>(),
        Field<&User::IsDeleted>(),
    });
    return table;
}

}
