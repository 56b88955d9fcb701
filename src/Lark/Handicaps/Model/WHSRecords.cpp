/*
 * Turns the numbers of federation records into text for the screens, and lists the fields of each
 * record in a table. Two small helpers decide how a missing number looks, one for the member's
 * handicap data and one for rounds. The larger records are made of the smaller ones, which have
 * their own tables.
 */
#include "Lark/Handicaps/Model/WHSRecords.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Handicaps/Model/Handicap.h"

namespace Lark::Handicaps {

namespace {

// Tests whether there is a value, not whether it is zero: a handicap of 0 is formatted and doesn't
// become a dash.
std::string TextOrDash(std::optional<float> hcp) { return hcp ? Handicap::HcpToUserString(*hcp, "N1") : "-"; }
std::string TextOrZero(std::optional<float> hcp) { return Handicap::HcpToUserString(hcp.value_or(0), "N1"); }

}

std::string WHSHandicapData::CurrentHcp() const { return TextOrDash(Hcp); }
std::string WHSHandicapData::SeasonLowestHcp() const { return TextOrDash(HcpLowest); }
// Formats the value and parses the text again, so that calculations use the same number the golfer
// reads. Hcp is checked first, or the dash would go to the parser.
float WHSHandicapData::CurrentHcpAsFloat() const { return Hcp ? Handicap::FromUserString(CurrentHcp()).Value : 0; }

// An id of nothing but spaces counts as missing. The name plays no part.
bool WHSClub::IsValid() const { return !Text::IsBlank(Id); }

std::string WHSRound::HandicapBeforeRoundFormatted() const { return TextOrZero(HCPOld); }
// Goes through the formatter for playing handicaps, not through TextOrZero like the other three.
std::string WHSRound::PlayingHandicapFormatted() const { return Handicap::PlayingHcpToString(PlayingHcp.value_or(0)); }
std::string WHSRound::HandicapAfterRoundFormatted() const { return TextOrZero(HCPNew); }
// ScoreDifferential is a plain float, which converts to an optional that has a value. The fallback
// to 0 in TextOrZero is therefore not used here.
std::string WHSRound::ScoreDifferentialFormatted() const { return TextOrZero(ScoreDifferential); }

MemberTable const& WHSMembershipData::Members()
{
    // Built on the first call and shared by later ones. The language runs this initialisation
    // once, even if several threads arrive together.
    static auto const table = MemberTable::Of<WHSMembershipData>({
        Field<&WHSMembershipData::Name>(),
        Field<&WHSMembershipData::Gender>(),
        Field<&WHSMembershipData::Birthday>(),
        Field<&WHSMembershipData::HomeClubId>(),
        Field<&WHSMembershipData::HomeClubName>(),
        Field<&WHSMembershipData::MemberId>(),
    });
    return table;
}

MemberTable const& WHSHandicapData::Members()
{
    static auto const table = MemberTable::Of<WHSHandicapData>({
        Field<&WHSHandicapData::Hcp>(),
        Field<&WHSHandicapData::HcpLowest>(),
    });
    return table;
}

MemberTable const& WHSHoleScore::Members()
{
    static auto const table = MemberTable::Of<WHSHoleScore>({
        Field<&WHSHoleScore::HoleNumber>(),
        Field<&WHSHoleScore::Points>(),
        Field<&WHSHoleScore::Hcp>(),
        Field<&WHSHoleScore::Par>(),
        Field<&WHSHoleScore::Strokes>(),
    });
    return table;
}

MemberTable const& WHSAdjustment::Members()
{
    static auto const table = MemberTable::Of<WHSAdjustment>({
        Field<&WHSAdjustment::Adjustment>(),
    });
    return table;
}

MemberTable const& WHSClub::Members()
{
    static auto const table = MemberTable::Of<WHSClub>({
        Field<&WHSClub::Id>(),
        Field<&WHSClub::Name>(),
    });
    return table;
}

MemberTable const& WHSCourse::Members()
{
    static auto const table = MemberTable::Of<WHSCourse>({
        Field<&WHSCourse::Name>(),
    });
    return table;
}

MemberTable const& WHSTeeBox::Members()
{
    static auto const table = MemberTable::Of<WHSTeeBox>({
        Field<&WHSTeeBox::Name>(),
        Field<&WHSTeeBox::Rating>(),
        Field<&WHSTeeBox::Slope>(),
    });
    return table;
}

MemberTable const& WHSTeeTime::Members()
{
    static auto const table = MemberTable::Of<WHSTeeTime>({
        Field<&WHSTeeTime::Time>(),
    });
    return table;
}

MemberTable const& WHSRound::Members()
{
    // Holds just the members listed here, so a new field of the struct needs a row too. Club,
    // Course, TeeTime, TeeBox and the elements of HoleScores and Adjustments are records with
    // tables above.
    static auto const table = MemberTable::Of<WHSRound>({
        Field<&WHSRound::IsUsedInCalculation>(),
        Field<&WHSRound::Points>(),
        Field<&WHSRound::Score>(),
        Field<&WHSRound::Pcc>(),
        Field<&WHSRound::Id>(),
        Field<&WHSRound::HolesPlayed>(),
        Field<&WHSRound::HoleScores>(),
        Field<&WHSRound::Club>(),
        Field<&WHSRound::Course>(),
        Field<&WHSRound::Adjustments>(),
        Field<&WHSRound::PlayingHcp>(),
        Field<&WHSRound::HCPOld>(),
        Field<&WHSRound::HCPNew>(),
        Field<&WHSRound::ScoreDifferential>(),
        Field<&WHSRound::TeeTime>(),
        Field<&WHSRound::TeeBox>(),
        Field<&WHSRound::IsPartial>(),
    });
    return table;
}

}
