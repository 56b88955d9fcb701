/*
 * Answers who takes part in a competition by scanning its player list, and lists the fields of
 * both records in member tables. Nothing here sorts the list, so lookups go by user id and not by
 * position.
 */
#include "Lark/Game/Model/CompetitionConfig.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"

namespace Lark::Game {

bool CompetitionConfig::IsActive() const
{
    // An Id of 0 means no competition, so JOINED entries don't count then. An empty list gives
    // false, too.
    return Id > 0
        && std::ranges::any_of(Players, [](auto const& player) { return player.Status == CompetitionStatus::JOINED; });
}

CompetitionStatus CompetitionConfig::GetStatus(int64_t userId) const
{
    return UIdExtensions::FindById(Players, userId).Status;
}

bool CompetitionConfig::HasEligiblePlayers() const
{
    // Players who are JOINED or UNJOINED don't count, nor do entries with a user id below 1.
    return std::ranges::any_of(
        Players, [](auto const& player) { return player.UserId >= 1 && player.Status == CompetitionStatus::ELIGIBLE; });
}

void CompetitionConfig::SetPlayerStatus(int64_t userId, CompetitionStatus newStatus)
{
    // A repeated call changes the entry instead of adding a second one: user 7 set to ELIGIBLE and
    // then to JOINED leaves one entry.
    auto const player = std::ranges::find(Players, userId, &CompetitionPlayer::UserId);
    if (player != Players.end())
        player->Status = newStatus;
    else
        Players.push_back({userId, newStatus});
}

EnumNames const& NamesOf(CompetitionStatus)
{
    static EnumNames const names{
        {"UNELIGIBLE", CompetitionStatus::UNELIGIBLE},
        {"ELIGIBLE", CompetitionStatus::ELIGIBLE},
        {"JOINED", CompetitionStatus::JOINED},
        {"UNJOINED", CompetitionStatus::UNJOINED},
    };
    return names;
}

MemberTable const& CompetitionPlayer::Members()
{
    static auto const table = MemberTable::Of<CompetitionPlayer>({
        Field<&CompetitionPlayer::UserId>(),
        Field<&CompetitionPlayer::Status>().AsText(),
    });
    return table;
}

MemberTable const& CompetitionConfig::Members()
{
    static auto const table = MemberTable::Of<CompetitionConfig>({
        Field<&CompetitionConfig::Id>(),
        Field<&CompetitionConfig::ForceHandicapRound>(),
        Field<&CompetitionConfig::CompetitionType>(),
        Field<&CompetitionConfig::Players>(),
    });
    return table;
}

}
