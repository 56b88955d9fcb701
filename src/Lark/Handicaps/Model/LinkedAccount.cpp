/*
 * Builds a one-line text for a linked account and lists the fields of the account and of its
 * nested extra data in two tables.
 */
#include "Lark/Handicaps/Model/LinkedAccount.h"

#include "Core/MemberTable.h"

namespace Lark::Handicaps {

std::string LinkedAccount::ToString() const
{
    // User 7 with id "x1" at "apple" gives "apple | 7 | x1".
    return Provider + " | " + std::to_string(UserId) + " | " + ProviderUserId;
}

MemberTable const& LinkedAccount::ExtraData::Members()
{
    static auto const table = MemberTable::Of<ExtraData>({
        Field<&ExtraData::Token>(),
    });
    return table;
}

MemberTable const& LinkedAccount::Members()
{
    static auto const table = MemberTable::Of<LinkedAccount>({
        Field<&LinkedAccount::UserId>(),
        Field<&LinkedAccount::Provider>(),
        Field<&LinkedAccount::ProviderUserId>(),
        Field<&LinkedAccount::Data>(),
    });
    return table;
}

}
