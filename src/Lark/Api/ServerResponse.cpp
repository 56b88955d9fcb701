#include "Lark/Api/ServerResponse.h"

#include "Core/MemberTable.h"

namespace Lark::Api {

MemberTable const& PageInfo::Members()
{
    static auto const table = MemberTable::Of<PageInfo>({
        Field<&PageInfo::Next>("Next"),
        Field<&PageInfo::Previous>("Previous"),
        Field<&PageInfo::FocusId>("FocusId"),
    });
    return table;
}

MemberTable const& ServerError::Members()
{
    static auto const table = MemberTable::Of<ServerError>({
        Field<&ServerError::Type>("Type"),
        Field<&ServerError::Title>("Title"),
        Field<&ServerError::Detail>("Detail"),
        Field<&ServerError::TypeData>("TypeData"),
        Field<&ServerError::FieldErrors>("FieldErrors"),
    });
    return table;
}

MemberTable const& Paging::Members()
{
    static auto const table = MemberTable::Of<Paging>({
        Field<&Paging::Cursor>("Cursor"),
        Field<&Paging::PageSize>("PageSize"),
        Field<&Paging::NextUrl>("NextUrl"),
        Field<&Paging::PreviousUrl>("PreviousUrl"),
        Field<&Paging::TotalCount>("TotalCount"),
    });
    return table;
}

MemberTable const& Detail::MakeCoreTable(ValueType const& data)
{
    return *new MemberTable(MemberTable::Of<ServerResponse>({
        Field<&ServerResponse::Success>("Success"),
        Field<&ServerResponse::Timestamp>("Timestamp"),
        Field<&ServerResponse::ErrorMessage>("ErrorMessage"),
        Field<&ServerResponse::ErrorCode>("ErrorCode"),
        Member::OfField(
            Member::Sort::Field, &OwnerTag<ServerResponse>, "Data", &data, FieldOffset(&ServerResponse::Data)),
        Field<&ServerResponse::Paging>("Paging"),
        Field<&ServerResponse::TotalCount>("TotalCount"),
    }));
}

MemberTable const& Detail::MakeGatewayTable(ValueType const& data)
{
    return *new MemberTable(MemberTable::Of<ServerResponsePG>({
        Member::OfField(
            Member::Sort::Field, &OwnerTag<ServerResponsePG>, "Data", &data, FieldOffset(&ServerResponsePG::Data)),
        Field<&ServerResponsePG::Paging>("Paging"),
        Field<&ServerResponsePG::Error>("Error"),
    }));
}

}
