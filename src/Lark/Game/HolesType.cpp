/*
 * Maps hole selections to their text names through one table, built on first use.
 */
#include "Lark/Game/HolesType.h"

#include "Core/EnumNames.h"

namespace Lark::Game {

EnumNames const& NamesOf(HolesType)
{
    static EnumNames const names{
        {"Front9", HolesType::Front9}, {"Full18", HolesType::Full18}, {"Back9", HolesType::Back9}};
    return names;
}

}
