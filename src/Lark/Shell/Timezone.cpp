#include "Lark/Shell/Timezone.h"

#include "Core/MemberTable.h"

namespace Lark::Shell {

MemberTable const& Timezone::Members()
{
    static auto const table =
        MemberTable::Of<Timezone>({Field<&Timezone::Name>("Name"), Field<&Timezone::Offset>("Offset")});
    return table;
}

}
