/*
 * Describes the fields of ClubObject in a table built once, at the first call of Members, with no
 * field given a key of its own here.
 */
#include "Lark/Courses/Model/ClubObject.h"

#include "Core/MemberTable.h"

namespace Lark::Courses {

MemberTable const& ClubObject::Members()
{
    static auto const table = MemberTable::Of<ClubObject>({
        Field<&ClubObject::ClubId>(),
        Field<&ClubObject::ClubName>(),
        Field<&ClubObject::Url>(),
        Field<&ClubObject::City>(),
        Field<&ClubObject::Country>(),
        Field<&ClubObject::CountryId>(),
        Field<&ClubObject::CountryCode>(),
        Field<&ClubObject::Timezone>(),
        Field<&ClubObject::Courses>(),
    });
    return table;
}

}
