/*
 * Describes countries and their states in two tables, each built once at its first use; States
 * holds State records, whose fields come from the first table, and no field is given its own key.
 */
#include "Lark/Courses/Model/CountryObject.h"

#include "Core/MemberTable.h"

namespace Lark::Courses {

MemberTable const& State::Members()
{
    static auto const table = MemberTable::Of<State>({
        Field<&State::StateId>(),
        Field<&State::StateName>(),
        Field<&State::StateCode>(),
    });
    return table;
}

MemberTable const& CountryObject::Members()
{
    static auto const table = MemberTable::Of<CountryObject>({
        Field<&CountryObject::CountryCode>(),
        Field<&CountryObject::CountryId>(),
        Field<&CountryObject::CountryName>(),
        Field<&CountryObject::SlopeRule>(),
        Field<&CountryObject::States>(),
    });
    return table;
}

}
