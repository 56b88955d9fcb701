/*
 * Lists the members of a game format's configuration for the record code, under explicit names, so
 * a member can be renamed in C++ without changing the name in the table.
 * GameFormatSettings::GetDefaultConfig fills such a record from the defaults of a format.
 */
#include "Lark/Setup/GameFormatConfig.h"

#include "Core/MemberTable.h"

namespace Lark::Setup {

MemberTable const& GameFormatConfig::Members()
{
    // The names follow this record and not GameFormatDefaults, which spells some differently:
    // SkinsWagerValue here is SkinsValue there, and NumOfResultsToSelect is
    // NumberOfResultsToSelect.
    static auto const table = MemberTable::Of<GameFormatConfig>({
        Field<&GameFormatConfig::Id>("Id"),
        Field<&GameFormatConfig::UseHandicaps>("UseHandicaps"),
        Field<&GameFormatConfig::UsePlayingHandicaps>("UsePlayingHandicaps"),
        Field<&GameFormatConfig::HandicapPercentage>("HandicapPercentage"),
        Field<&GameFormatConfig::TieBreakRule>("TieBreakRule"),
        Field<&GameFormatConfig::RudevLivesFor9>("RudevLivesFor9"),
        Field<&GameFormatConfig::RudevLivesFor18>("RudevLivesFor18"),
        Field<&GameFormatConfig::SkinsWagerValue>("SkinsWagerValue"),
        Field<&GameFormatConfig::SkinsUseCarryOver>("SkinsUseCarryOver"),
        Field<&GameFormatConfig::ShowTiedPositions>("ShowTiedPositions"),
        Field<&GameFormatConfig::UseLowestSlope>("UseLowestSlope"),
        Field<&GameFormatConfig::RudevLives>("RudevLives"),
        Field<&GameFormatConfig::UseCustomHcpPercentages>("UseCustomHcpPercentages"),
        Field<&GameFormatConfig::CustomHcpPercentages>("CustomHcpPercentages"),
        Field<&GameFormatConfig::UseMatchplayHandicaps>("UseMatchplayHandicaps"),
        Field<&GameFormatConfig::NumOfResultsToSelect>("NumOfResultsToSelect"),
        Field<&GameFormatConfig::StablefordType>("StablefordType"),
    });
    return table;
}

}
