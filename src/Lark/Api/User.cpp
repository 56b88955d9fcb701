/*
 * Answers simple questions about a user's name and privileges, and gives the user record and its
 * nested records their tables of named members. Each table is a local static: it is built on the
 * first call to its Members and shared from then on.
 */
#include "Lark/Api/User.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Api {

// The trim takes away the joining space when one of the names is empty.
std::string User::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

// Names must match exactly, upper and lower case included.
bool User::HasPrivilege(std::string_view name) const
{
    return std::find(Privileges.begin(), Privileges.end(), name) != Privileges.end();
}

// Either privilege is enough, so the answer doesn't tell which of the two the user has.
bool User::IsBanned() const { return HasPrivilege(PrivilegeName::Banned) || HasPrivilege(PrivilegeName::BannedShadow); }

MemberTable const& UserAssets::Members()
{
    static auto const table = MemberTable::Of<UserAssets>({
        Field<&UserAssets::Avatar>("Avatar"),
        Field<&UserAssets::Cover>("Cover"),
    });
    return table;
}

MemberTable const& UserClub::Members()
{
    static auto const table = MemberTable::Of<UserClub>({
        Field<&UserClub::Id>("Id"),
        Field<&UserClub::Name>("Name"),
    });
    return table;
}

MemberTable const& UserViewer::Members()
{
    static auto const table = MemberTable::Of<UserViewer>({
        Field<&UserViewer::Id>("Id"),
        Field<&UserViewer::HasBlocked>("HasBlocked"),
        Field<&UserViewer::IsFriend>("IsFriend"),
        Field<&UserViewer::IsFavorite>("IsFavorite"),
    });
    return table;
}

// A new field needs an entry here, or code that goes by the table won't know it. The compiler
// checks the member pointer but not the quoted name beside it, so a slip in the text goes
// unnoticed.
MemberTable const& User::Members()
{
    static auto const table = MemberTable::Of<User>({
        Field<&User::Id>("Id"),
        Field<&User::FirstName>("FirstName"),
        Field<&User::LastName>("LastName"),
        Field<&User::Gender>("Gender"),
        Field<&User::Assets>("Assets"),
        Field<&User::HomeClub>("HomeClub"),
        Field<&User::Country>("Country"),
        Field<&User::Privileges>("Privileges"),
        Field<&User::Hcp>("Hcp"),
        Field<&User::Status>("Status"),
        Field<&User::Viewer>("Viewer"),
        Field<&User::IsTemporary>("IsTemporary"),
        Field<&User::IsInactive>("IsInactive"),
        Field<&User::IsDeleted>("IsDeleted"),
    });
    return table;
}

}
