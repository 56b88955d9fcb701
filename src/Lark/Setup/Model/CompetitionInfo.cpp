/*
 * Lists the members of the competition records for the record code: the competition as a player
 * sees it, the request for a round in it, and the answer with the id of the game. Each table is
 * built at its first call and shared afterwards.
 */
#include "Lark/Setup/Model/CompetitionInfo.h"

#include "Core/MemberTable.h"

namespace Lark::Setup {

MemberTable const& CompetitionInfo::UserParameters::Members()
{
    static auto const table = MemberTable::Of<UserParameters>({
        Field<&UserParameters::TeeboxId>(),
    });
    return table;
}

MemberTable const& CompetitionInfo::Members()
{
    // UserParams is a record of its own, described by the table above.
    static auto const table = MemberTable::Of<CompetitionInfo>({
        Field<&CompetitionInfo::Id>(),
        Field<&CompetitionInfo::AttemptsRemaining>(),
        Field<&CompetitionInfo::PrimaryGame>(),
        Field<&CompetitionInfo::SecondaryGame>(),
        Field<&CompetitionInfo::DefaultTeeboxId>(),
        Field<&CompetitionInfo::Name>(),
        Field<&CompetitionInfo::LogoImageUrl>(),
        Field<&CompetitionInfo::CoverImageUrl>(),
        Field<&CompetitionInfo::LeaderboardUrl>(),
        Field<&CompetitionInfo::EndTime>(),
        Field<&CompetitionInfo::UserParams>(),
    });
    return table;
}

MemberTable const& CompetitionRoundCreateRequest::Members()
{
    // The members of this request begin with a small letter, and without explicit names the fields
    // carry that spelling.
    static auto const table = MemberTable::Of<CompetitionRoundCreateRequest>({
        Field<&CompetitionRoundCreateRequest::competitionId>(),
        Field<&CompetitionRoundCreateRequest::courseId>(),
        Field<&CompetitionRoundCreateRequest::startTime>(),
    });
    return table;
}

MemberTable const& CompetitionRound::Members()
{
    static auto const table = MemberTable::Of<CompetitionRound>({
        Field<&CompetitionRound::GameId>(),
    });
    return table;
}

}
