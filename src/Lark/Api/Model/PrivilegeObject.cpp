/*
 * Binds the members of a privilege to their names in the server's data.
 */
#include "Lark/Api/Model/PrivilegeObject.h"

#include "Core/MemberTable.h"

namespace Lark::Api {

MemberTable const& PrivilegeObject::Members()
{
    // The names are spelled out, so renaming a member in C++ doesn't change the data format.
    static auto const table = MemberTable::Of<PrivilegeObject>({
        Field<&PrivilegeObject::Name>("name"),
        Field<&PrivilegeObject::ValidFrom>("validFrom"),
        Field<&PrivilegeObject::ValidTo>("validTo"),
        Field<&PrivilegeObject::Notes>("notes"),
        Field<&PrivilegeObject::Status>("status"),
        Field<&PrivilegeObject::Store>("store"),
        Field<&PrivilegeObject::StoreProduct>("storeProduct"),
    });
    return table;
}

}
