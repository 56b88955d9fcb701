/*
 * Lists the members of the server's summaries in tables and adds a few small questions about them.
 * Each table is built at the first call of its Members function and shared from then on. A field
 * added to a struct needs its own entry in the table, since nothing collects the fields by itself.
 */
#include "Lark/Game/Model/RelatedGame.h"

#include <fmt/format.h>

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"

namespace Lark::Game {

std::string RelatedRound::GetRawFormatName(bool isPrimary) const
{
    return GameFormatSettings::GetName(isPrimary ? PrimaryGame : SecondaryGame);
}

// Gives the number of rounds instead of the rounds themselves, for example "[RelatedGame: Id=7,
// Name=Cup, TournamentType=rvb, ConfigVersion=2, RoundCount=3]". The arguments must stay in the
// order of the placeholders.
std::string RelatedGame::ToString() const
{
    return fmt::format("[RelatedGame: Id={}, Name={}, TournamentType={}, ConfigVersion={}, RoundCount={}]", Id, Name,
        TournamentType, ConfigVersion, Rounds.size());
}

// A blank text counts as no page, just like an empty one.
bool Links::HasSite() const { return !Text::IsBlank(Site); }
bool Links::HasTour() const { return !Text::IsBlank(Tour); }

MemberTable const& RelatedCourse::Members()
{
    static auto const table = MemberTable::Of<RelatedCourse>({
        Field<&RelatedCourse::Id>(),
        Field<&RelatedCourse::Name>(),
        Field<&RelatedCourse::ClubName>(),
        Field<&RelatedCourse::Country>(),
        Field<&RelatedCourse::CountryCode>(),
        Field<&RelatedCourse::City>(),
        Field<&RelatedCourse::CountryId>(),
        Field<&RelatedCourse::StateId>(),
        Field<&RelatedCourse::ClubTimezone>(),
    });
    return table;
}

// Course is a record with a table of its own, so a change to its fields belongs in
// RelatedCourse::Members.
MemberTable const& RelatedRound::Members()
{
    static auto const table = MemberTable::Of<RelatedRound>({
        Field<&RelatedRound::Id>(),
        Field<&RelatedRound::Order>(),
        Field<&RelatedRound::State>(),
        Field<&RelatedRound::Course>(),
        Field<&RelatedRound::StartTime>(),
        Field<&RelatedRound::PrimaryGame>(),
        Field<&RelatedRound::SecondaryGame>(),
    });
    return table;
}

MemberTable const& RelatedGame::Members()
{
    static auto const table = MemberTable::Of<RelatedGame>({
        Field<&RelatedGame::Id>(),
        Field<&RelatedGame::Name>(),
        Field<&RelatedGame::TournamentType>(),
        Field<&RelatedGame::ConfigVersion>(),
        Field<&RelatedGame::Rounds>(),
    });
    return table;
}

MemberTable const& Links::Members()
{
    static auto const table = MemberTable::Of<Links>({Field<&Links::Tour>(), Field<&Links::Site>()});
    return table;
}

// Apart from the ids, just HolesPlayed and Strokes are numbers. The other results are texts as the
// server has formed them, so they can't be added up or compared by size.
MemberTable const& PlayerRoundResult::Members()
{
    static auto const table = MemberTable::Of<PlayerRoundResult>({
        Field<&PlayerRoundResult::PlayerId>(),
        Field<&PlayerRoundResult::RoundId>(),
        Field<&PlayerRoundResult::HolesPlayed>(),
        Field<&PlayerRoundResult::Strokes>(),
        Field<&PlayerRoundResult::ToPar>(),
        Field<&PlayerRoundResult::PrimaryResult>(),
        Field<&PlayerRoundResult::PrimaryToPar>(),
        Field<&PlayerRoundResult::PrimaryTotal>(),
        Field<&PlayerRoundResult::SecondaryResult>(),
        Field<&PlayerRoundResult::SecondaryToPar>(),
        Field<&PlayerRoundResult::SecondaryTotal>(),
    });
    return table;
}

}
