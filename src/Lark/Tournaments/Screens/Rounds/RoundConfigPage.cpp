/*
 * Gives each page type its name as text, so that the two can be matched; a new page type needs an
 * entry here.
 */
#include "Lark/Tournaments/Screens/Rounds/RoundConfigPage.h"

#include "Core/EnumNames.h"

namespace Lark::Tournaments {

EnumNames const& NamesOf(RoundConfigPage)
{
    using enum RoundConfigPage;
    static EnumNames const names{{"Date", Date}, {"Course", Course}, {"GameFormatList", GameFormatList},
        {"GameFormatSettings", GameFormatSettings}, {"GameFormats", GameFormats}, {"Contests", Contests},
        {"Summary", Summary}};
    return names;
}

}
