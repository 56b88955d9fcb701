/*
 * Describes countries and their states in two tables, each built at its first use; a country holds
 * a list of State, which therefore needs a table of its own, and the keys are independent of the
 * member names.
 */
#include "Lark/Courses/CountryObject.h"

#include "Core/MemberTable.h"

namespace Lark::Courses {

MemberTable const& State::Members()
{
    static auto const table = MemberTable::Of<State>({
        Field<&State::StateId>("StateId"),
        Field<&State::StateName>("StateName"),
        Field<&State::StateCode>("StateCode"),
    });
    return table;
}

MemberTable const& CountryObject::Members()
{
    static auto const table = MemberTable::Of<CountryObject>({
        Field<&CountryObject::CountryCode>("CountryCode"),
        Field<&CountryObject::CountryId>("CountryId"),
        Field<&CountryObject::CountryName>("CountryName"),
        Field<&CountryObject::SlopeRule>("SlopeRule"),
        Field<&CountryObject::States>("States"),
    });
    return table;
}

}
