#include "Lark/Setup/Screens/Contests/ContestTexts.h"

#include "Core/EnumNames.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::ContestTexts {

std::string Name(Game::ContestType type) { return Texts::ScriptLocalization::Get(EnumText(type)); }

std::string_view Icon(Game::ContestType type)
{
    return type == Game::ContestType::LongestDrive    ? "arrow_upward"
        : type == Game::ContestType::StraightestDrive ? "straighten"
                                                      : "flag";
}

std::string Result(Game::Contest contest, double value)
{
    if (!contest.IsMeasured)
        return {};
    bool const isLong = contest.Type == Game::ContestType::LongestDrive;
    return Services::Need<Shell::CurrentUser>().Units.InchesToString(
        float(value), /*truncateDecimals=*/isLong, /*noYards=*/!isLong);
}

}
