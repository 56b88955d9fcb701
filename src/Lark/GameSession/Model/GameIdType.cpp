/*
 * Pairs each kind of game id with its text; the unnamed parameter only selects the overload.
 */
#include "Lark/GameSession/Model/GameIdType.h"

#include "Core/EnumNames.h"

namespace Lark::GameSession {

EnumNames const& NamesOf(GameIdType)
{
    static EnumNames const names{
        {"Event", GameIdType::Event}, {"Round", GameIdType::Round}, {"Code", GameIdType::Code}};
    return names;
}

}
