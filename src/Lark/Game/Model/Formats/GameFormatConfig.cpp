/*
 * Compares two configurations of a format and lists the fields by which a configuration is read
 * and written as a record. The comparison asks GameFormatSettings for the format's defaults to
 * learn which optional settings matter for it.
 */
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

#include "Core/MemberTable.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"

namespace Lark::Game {

std::string GameFormatConfig::GetRawFormatName() const { return GameFormatSettings::GetName(Id); }

static bool HasEqualOwnSettings(GameFormatConfig const& left, GameFormatConfig const& right)
{
    // Both sides have the same Id here, as Equals has checked it before, so the left one's
    // defaults serve for both.
    auto const offered = GameFormatSettings::GetDefaultSettings(left.Id);
    // A setting that the defaults don't give passes whatever the two sides hold. A skins wager
    // left over from another format thus makes no difference to a stroke play format without one.
    return (!offered.NumberOfResultsToSelect || left.NumOfResultsToSelect == right.NumOfResultsToSelect)
        && (!offered.RudevLivesFor9 || left.RudevLivesFor9 == right.RudevLivesFor9)
        && (!offered.RudevLivesFor18 || left.RudevLivesFor18 == right.RudevLivesFor18)
        && (!offered.SkinsValue || left.SkinsWagerValue == right.SkinsWagerValue)
        && (!offered.UseSkinsCarryover || left.SkinsUseCarryOver == right.SkinsUseCarryOver)
        && (!offered.UseMatchPlayHandicaps || left.UseMatchplayHandicaps == right.UseMatchplayHandicaps);
}

bool GameFormatConfig::Equals(GameFormatConfig const* other) const
{
    if (!other || Id != other->Id || UseHandicaps != other->UseHandicaps)
        return false;
    // Without handicaps their details have no effect: 80 and 100 percent are equal while
    // UseHandicaps is false, and differ once it is true.
    bool const hasEqualHandicaps = !UseHandicaps
        || (UsePlayingHandicaps == other->UsePlayingHandicaps && HandicapPercentage == other->HandicapPercentage);
    // StablefordType is compared for all formats, and as an optional: an absent type is not equal
    // to "regular".
    return hasEqualHandicaps && HasEqualOwnSettings(*this, *other) && StablefordType == other->StablefordType;
}

MemberTable const& GameFormatConfig::Members()
{
    static auto const table = MemberTable::Of<GameFormatConfig>({
        Field<&GameFormatConfig::Id>(),
        Field<&GameFormatConfig::UseHandicaps>(),
        Field<&GameFormatConfig::UsePlayingHandicaps>(),
        Field<&GameFormatConfig::HandicapPercentage>(),
        Field<&GameFormatConfig::TieBreakRule>(),
        Field<&GameFormatConfig::RudevLivesFor9>(),
        Field<&GameFormatConfig::RudevLivesFor18>(),
        Field<&GameFormatConfig::SkinsWagerValue>(),
        Field<&GameFormatConfig::SkinsUseCarryOver>(),
        Field<&GameFormatConfig::ShowTiedPositions>(),
        Field<&GameFormatConfig::UseLowestSlope>(),
        Field<&GameFormatConfig::RudevLives>(),
        Field<&GameFormatConfig::UseCustomHcpPercentages>(),
        Field<&GameFormatConfig::CustomHcpPercentages>(),
        Field<&GameFormatConfig::UseMatchplayHandicaps>(),
        Field<&GameFormatConfig::NumOfResultsToSelect>(),
        Field<&GameFormatConfig::StablefordType>(),
    });
    return table;
}

}
