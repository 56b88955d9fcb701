#include "Core/ErrorWrapper.h"

#include "Core/MemberTable.h"

namespace Lark {

template<>
struct ValueTypeOf<ErrorPtr> : PointerValueType<ErrorPtr, Error> {};

MemberTable const& Error::Members()
{
    static auto const table = MemberTable::Of<Error>({
        Field<&Error::Message>("Message"),
        Field<&Error::Code>("Code"),
        Field<&Error::SubCode>("SubCode"),
        Field<&Error::StatusCode>("StatusCode"),
        Field<&Error::Source>("Source"),
        Field<&Error::RequestId>("RequestId"),
        Field<&Error::Actor>("Actor"),
        Field<&Error::InternalError>("InternalError"),
        Field<&Error::Severity>("Severity"),
    });
    return table;
}

MemberTable const& ErrorWrapper::Members()
{
    static auto const table = MemberTable::Of<ErrorWrapper>({
        Field<&ErrorWrapper::Error>("Error"),
    });
    return table;
}

}
