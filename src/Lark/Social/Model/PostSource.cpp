#include "Lark/Social/Model/PostSource.h"

#include "Core/EnumNames.h"

namespace Lark::Social {

EnumNames const& NamesOf(PostSource)
{
    using enum PostSource;
    static EnumNames const names{{"None", None}, {"RoundFeed", RoundFeed}, {"SocialFeed", SocialFeed},
        {"UserFeed", UserFeed}, {"Post", Post}, {"Chat", Chat}};
    return names;
}

}
