/*
 * Describes the fields of ClubObject in a table built once, at the first call of Members, with a
 * key spelled out for each field; a new field takes part only once it is listed here.
 */
#include "Lark/Courses/ClubObject.h"

#include "Core/MemberTable.h"

namespace Lark::Courses {

MemberTable const& ClubObject::Members()
{
    static auto const table = MemberTable::Of<ClubObject>({
        Field<&ClubObject::ClubId>("ClubId"),
        Field<&ClubObject::ClubName>("ClubName"),
        Field<&ClubObject::Url>("Url"),
        Field<&ClubObject::City>("City"),
        Field<&ClubObject::Country>("Country"),
        Field<&ClubObject::CountryId>("CountryId"),
        Field<&ClubObject::CountryCode>("CountryCode"),
        Field<&ClubObject::Timezone>("Timezone"),
        Field<&ClubObject::Courses>("Courses"),
    });
    return table;
}

}
