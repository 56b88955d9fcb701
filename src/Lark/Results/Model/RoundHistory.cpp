/*
 * Arranges a golfer's rounds for the history and decides what deleting one of them means.
 * GetEventId carries the deletion rules: GetDeletion asks it whether a round belongs to an event,
 * and IsDeletedWith compares the ids of two rounds to find those that go together. None of it
 * keeps state between calls.
 */
#include "Lark/Results/Model/RoundHistory.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"

#include <algorithm>
#include <map>

namespace Lark::Results::RoundHistory {

namespace TournamentUtils = Game::TournamentUtils;

Sections Split(Rounds const& rounds, DateTime now)
{
    Sections sections;
    // Keyed by the first of the month in descending order, so the loop below meets the newest
    // month first.
    std::map<DateTime, Rounds, std::greater<>> months;
    for (auto const& round : rounds) {
        if (!round || round->Name.empty() || round->StartTime.Year() <= 1970)
            continue;
        auto const start = TimezoneUtils::ToZone(round->StartTime, round->ClubTimezone);
        if (!round->GameCompleted && round->StartTime > now)
            sections.Upcoming.push_back(round);
        else
            months[DateTime(start.Year(), start.Month(), 1)].push_back(round);
    }
    std::ranges::stable_sort(sections.Upcoming, {}, &LegacyRoundObject::StartTime);
    for (auto& [firstDay, ofMonth] : months)
        sections.Months.push_back({firstDay, std::move(ofMonth)});
    return sections;
}

int64_t GetEventId(LegacyRoundObject const& round)
{
    // The parent holds the type here. Its id wins if it is set: parent 0 and own 12 give 12.
    if (TournamentUtils::IsRvBTournament(round.Parent.TournamentType))
        return round.Parent.EventId > 0 ? round.Parent.EventId : round.EventId;
    return TournamentUtils::IsUserTournament(round.TournamentType) ? round.EventId : 0;
}

Deletion GetDeletion(LegacyRoundObject const& round, int64_t userId)
{
    if (TournamentUtils::IsBusinessTournament(round.TournamentType))
        return Deletion::Refused;
    bool const isOwn = round.CreatorId == userId;
    bool const isOfEvent = GetEventId(round) != 0;
    // Tested before the event cases, so that a played round is never offered as an event to delete
    // or leave.
    if ((isOfEvent || !isOwn) && (round.GameCompleted || !round.Score.empty()))
        return Deletion::FromHistory;
    if (isOfEvent)
        return isOwn ? Deletion::OfOwnEvent : Deletion::LeavesEvent;
    // A round made from the game lists the golfer too.
    bool const isWithOthers = std::ranges::any_of(
        round.WithPlayers, [userId](auto const& player) { return !player.IsTemporary && player.ProfileId != userId; });
    return isOwn && isWithOthers ? Deletion::ForAllOrHandedOn : Deletion::OfRound;
}

bool IsDeletedWith(LegacyRoundObject const& round, LegacyRoundObject const& deleted, int64_t userId)
{
    auto const deletion = GetDeletion(deleted, userId);
    // Rounds outside events all have event id 0, so comparing those ids would match every one of
    // them. Here only the same round goes.
    if (deletion != Deletion::OfOwnEvent && deletion != Deletion::LeavesEvent)
        return round.RoundId == deleted.RoundId;
    bool const isPlayed = GetDeletion(round, userId) == Deletion::FromHistory;
    return GetEventId(round) == GetEventId(deleted) && !(deletion == Deletion::LeavesEvent && isPlayed);
}

}
