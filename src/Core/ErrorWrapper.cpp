/*
 * Lists the fields of Error, and of the ErrorWrapper around it, in tables that are built on the
 * first call and shared by later ones.
 */
#include "Core/ErrorWrapper.h"

#include "Core/MemberTable.h"

namespace Lark {

// Stands before the tables, as a specialization must be declared ahead of its first use.
template<>
struct ValueTypeOf<ErrorPtr> : PointerValueType<ErrorPtr, Error> {};

MemberTable const& Error::Members()
{
    static auto const table = MemberTable::Of<Error>({
        Field<&Error::Message>(),
        Field<&Error::Code>(),
        Field<&Error::SubCode>(),
        Field<&Error::StatusCode>(),
        Field<&Error::Source>(),
        Field<&Error::RequestId>(),
        Field<&Error::Actor>(),
        Field<&Error::InternalError>(),
        Field<&Error::Severity>(),
    });
    return table;
}

MemberTable const& ErrorWrapper::Members()
{
    static auto const table = MemberTable::Of<ErrorWrapper>({
        Field<&ErrorWrapper::Error>(),
    });
    return table;
}

}
