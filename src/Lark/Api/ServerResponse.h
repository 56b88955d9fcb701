#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/ValueType.h"

namespace Lark::Api {

// A page's position in its list.
struct PageInfo {
    std::string Next; // The cursor of the following page.
    std::string Previous;
    std::string FocusId; // The item that the list is centred on.

    static MemberTable const& Members();
};

// One page of a list.
template<typename T>
struct Page {
    T Data{};
    PageInfo Paging;
    int TotalCount = 0;
};

// Points to what the caller expects as "Data", so that one envelope serves all types.
struct DataSlot {
    void* Value = nullptr;
};

// The envelope of every response of the core API.
struct ServerResponse {
    bool Success = false;
    int64_t Timestamp = 0; // Unix seconds.
    std::string ErrorMessage;
    int ErrorCode = 0;
    DataSlot Data;
    PageInfo Paging;
    int TotalCount = 0;
};

// The details of a failed gateway call. They don't reach the user.
struct ServerError {
    std::string Type;
    std::string Title;
    std::string Detail;
    std::map<std::string, std::string> TypeData;
    std::vector<std::map<std::string, std::string>> FieldErrors;

    std::string ToString() const { return "N/A"; }

    static MemberTable const& Members();
};

struct Paging {
    std::string Cursor;
    int PageSize = 0;
    std::string NextUrl;
    std::string PreviousUrl;
    int TotalCount = 0;

    static MemberTable const& Members();
};

// The envelope of every response of the gateway. Any error in it means that the call failed.
struct ServerResponsePG {
    DataSlot Data;
    std::optional<Api::Paging> Paging;
    std::optional<ServerError> Error;
};

// How both envelopes are read when their data is of one type.
struct EnvelopeTypes {
    ObjectType Core;
    ObjectType Gateway;
};

namespace Detail {

// Made once for each type of data, and kept.
MemberTable const& MakeCoreTable(ValueType const& data);
MemberTable const& MakeGatewayTable(ValueType const& data);

template<typename T>
inline constexpr HolderType SlotOf{
    {ValueKind::Pointer}, TypeOf<T>,
    [](void const* slot) -> void const* { return static_cast<DataSlot const*>(slot)->Value; },
    [](void* slot) -> void* { return static_cast<DataSlot*>(slot)->Value; }, [](void*) {}, // Null leaves the default.
};

template<typename T>
MemberTable const& CoreTable()
{
    static auto const& table = MakeCoreTable(SlotOf<T>);
    return table;
}
template<typename T>
MemberTable const& GatewayTable()
{
    static auto const& table = MakeGatewayTable(SlotOf<T>);
    return table;
}

}

template<typename T>
inline constexpr EnvelopeTypes EnvelopesOf{
    {{ValueKind::Object}, &Detail::CoreTable<T>}, {{ValueKind::Object}, &Detail::GatewayTable<T>}};

}
