/*
 * Builds Timezone's member table on the first call and shares it afterwards.
 */
#include "Lark/Base/Timezone.h"

#include "Core/MemberTable.h"

namespace Lark {

MemberTable const& Timezone::Members()
{
    static auto const table = MemberTable::Of<Timezone>({Field<&Timezone::Name>(), Field<&Timezone::Offset>()});
    return table;
}

}
