/*
 * Gives the text names of two enums. The argument only selects the overload and its value is
 * ignored, so any value of the type will do.
 */
#include "Lark/Api/Model/UserConfig.h"

#include "Core/EnumNames.h"

namespace Lark::Api {

EnumNames const& NamesOf(Gender)
{
    static EnumNames const names{
        {"unknown", Gender::unknown}, {"male", Gender::male}, {"female", Gender::female}, {"other", Gender::other}};
    return names;
}

EnumNames const& NamesOf(AddToGameAudiencePolicy)
{
    static EnumNames const names{
        {"everyone", AddToGameAudiencePolicy::everyone}, {"friends", AddToGameAudiencePolicy::friends}};
    return names;
}

}
