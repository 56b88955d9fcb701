#include "Lark/Base/Gender.h"

#include "Core/EnumNames.h"

namespace Lark {

EnumNames const& NamesOf(Gender)
{
    static EnumNames const names{
        {"unknown", Gender::unknown}, {"male", Gender::male}, {"female", Gender::female}, {"other", Gender::other}};
    return names;
}

}
