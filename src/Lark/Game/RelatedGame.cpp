/*
 * Pairs the members of several records (a related game, its rounds and courses, its links and a
 * player's round results) with text names, one table for each type. The names are written out as
 * strings, so renaming a member in C++ leaves its text name as it was until the string is changed
 * too. Beside the tables stand a few small readers, which work straight on the fields and don't
 * use the tables.
 */
#include "Lark/Game/RelatedGame.h"

#include <fmt/format.h>

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Setup/GameFormatSettings.h"

namespace Lark::Game {

std::string RelatedRound::GetRawFormatName(bool isPrimary) const
{
    // A round holds two games side by side, and the flag picks whose format is named. There is no
    // fallback from one to the other: with false, SecondaryGame is passed on as it stands.
    return Setup::GameFormatSettings::GetName(isPrimary ? PrimaryGame : SecondaryGame);
}

std::string RelatedGame::ToString() const
{
    // Rounds go in as a count only, so the text doesn't grow with them.
    return fmt::format("[RelatedGame: Id={}, Name={}, TournamentType={}, ConfigVersion={}, RoundCount={}]", Id, Name,
        TournamentType, ConfigVersion, Rounds.size());
}

// A blank text counts as no link.
bool Links::HasSite() const { return !Text::IsBlank(Site); }
bool Links::HasTour() const { return !Text::IsBlank(Tour); }

MemberTable const& RelatedCourse::Members()
{
    // Built on the first call and shared from then on. A local static is initialised once even
    // when threads race for it, and it outlives the call, so returning a reference is fine.
    static auto const table = MemberTable::Of<RelatedCourse>({
        Field<&RelatedCourse::Id>("Id"),
        Field<&RelatedCourse::Name>("Name"),
        Field<&RelatedCourse::ClubName>("ClubName"),
        Field<&RelatedCourse::Country>("Country"),
        Field<&RelatedCourse::CountryCode>("CountryCode"),
        Field<&RelatedCourse::City>("City"),
        Field<&RelatedCourse::CountryId>("CountryId"),
        Field<&RelatedCourse::StateId>("StateId"),
        Field<&RelatedCourse::ClubTimezone>("ClubTimezone"),
    });
    return table;
}

MemberTable const& RelatedRound::Members()
{
    static auto const table = MemberTable::Of<RelatedRound>({
        Field<&RelatedRound::Id>("Id"),
        Field<&RelatedRound::Order>("Order"),
        Field<&RelatedRound::State>("State"),
        Field<&RelatedRound::Course>("Course"),
        Field<&RelatedRound::StartTime>("StartTime"),
        Field<&RelatedRound::PrimaryGame>("PrimaryGame"),
        Field<&RelatedRound::SecondaryGame>("SecondaryGame"),
    });
    return table;
}

MemberTable const& RelatedGame::Members()
{
    static auto const table = MemberTable::Of<RelatedGame>({
        Field<&RelatedGame::Id>("Id"),
        Field<&RelatedGame::Name>("Name"),
        Field<&RelatedGame::TournamentType>("TournamentType"),
        Field<&RelatedGame::ConfigVersion>("ConfigVersion"),
        Field<&RelatedGame::Rounds>("Rounds"),
    });
    return table;
}

MemberTable const& Links::Members()
{
    static auto const table = MemberTable::Of<Links>({Field<&Links::Tour>("Tour"), Field<&Links::Site>("Site")});
    return table;
}

MemberTable const& PlayerRoundResult::Members()
{
    static auto const table = MemberTable::Of<PlayerRoundResult>({
        Field<&PlayerRoundResult::PlayerId>("PlayerId"),
        Field<&PlayerRoundResult::RoundId>("RoundId"),
        Field<&PlayerRoundResult::HolesPlayed>("HolesPlayed"),
        Field<&PlayerRoundResult::Strokes>("Strokes"),
        Field<&PlayerRoundResult::ToPar>("ToPar"),
        Field<&PlayerRoundResult::PrimaryResult>("PrimaryResult"),
        Field<&PlayerRoundResult::PrimaryToPar>("PrimaryToPar"),
        Field<&PlayerRoundResult::PrimaryTotal>("PrimaryTotal"),
        Field<&PlayerRoundResult::SecondaryResult>("SecondaryResult"),
        Field<&PlayerRoundResult::SecondaryToPar>("SecondaryToPar"),
        Field<&PlayerRoundResult::SecondaryTotal>("SecondaryTotal"),
    });
    return table;
}

}
