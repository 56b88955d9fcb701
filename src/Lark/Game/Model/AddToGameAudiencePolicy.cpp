/*
 * Pairs each audience policy with its lowercase text name, in a table built on first use.
 */
#include "Lark/Game/Model/AddToGameAudiencePolicy.h"

#include "Core/EnumNames.h"

namespace Lark::Game {

EnumNames const& NamesOf(AddToGameAudiencePolicy)
{
    static EnumNames const names{
        {"everyone", AddToGameAudiencePolicy::everyone}, {"friends", AddToGameAudiencePolicy::friends}};
    return names;
}

}
