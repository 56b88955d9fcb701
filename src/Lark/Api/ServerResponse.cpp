#include "Lark/Api/ServerResponse.h"

#include "Core/MemberTable.h"

namespace Lark::Api {

MemberTable const& PageInfo::Members()
{
    static auto const table = MemberTable::Of<PageInfo>({
        Field<&PageInfo::Next>(),
        Field<&PageInfo::Previous>(),
        Field<&PageInfo::FocusId>(),
    });
    return table;
}

MemberTable const& ServerError::Members()
{
    static auto const table = MemberTable::Of<ServerError>({
        Field<&ServerError::Type>(),
        Field<&ServerError::Title>(),
        Field<&ServerError::Detail>(),
        Field<&ServerError::TypeData>(),
        Field<&ServerError::FieldErrors>(),
    });
    return table;
}

MemberTable const& Paging::Members()
{
    static auto const table = MemberTable::Of<Paging>({
        Field<&Paging::Cursor>(),
        Field<&Paging::PageSize>(),
        Field<&Paging::NextUrl>(),
        Field<&Paging::PreviousUrl>(),
        Field<&Paging::TotalCount>(),
    });
    return table;
}

MemberTable const& Detail::MakeCoreTable(ValueType const& data)
{
    return *new MemberTable(MemberTable::Of<ServerResponse>({
        Field<&ServerResponse::Success>(),
        Field<&ServerResponse::Timestamp>(),
        Field<&ServerResponse::ErrorMessage>(),
        Field<&ServerResponse::ErrorCode>(),
        Member::OfField(
            Member::Sort::Field, &OwnerTag<ServerResponse>, "Data", &data, FieldOffset(&ServerResponse::Data)),
        Field<&ServerResponse::Paging>(),
        Field<&ServerResponse::TotalCount>(),
    }));
}

MemberTable const& Detail::MakeGatewayTable(ValueType const& data)
{
    return *new MemberTable(MemberTable::Of<ServerResponsePG>({
        Member::OfField(
            Member::Sort::Field, &OwnerTag<ServerResponsePG>, "Data", &data, FieldOffset(&ServerResponsePG::Data)),
        Field<&ServerResponsePG::Paging>(),
        Field<&ServerResponsePG::Error>(),
    }));
}

}
