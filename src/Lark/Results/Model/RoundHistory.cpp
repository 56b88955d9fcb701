#include "Lark/Results/Model/RoundHistory.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"

#include <map>

namespace Lark::Results::RoundHistory {

bool IsUpcoming(LegacyRoundObject const& round, DateTime now)
{
    return !round.GameCompleted && round.StartTime.Date().WithOffset({}) > now.ToUtc().Date();
}

Sections Split(Rounds const& rounds, DateTime now)
{
    Sections sections;
    std::map<DateTime, Rounds, std::greater<>> months;
    for (auto const& round : rounds) {
        if (!round || round->Name.empty() || round->StartTime.Year() <= 1970)
            continue;
        if (IsUpcoming(*round, now))
            sections.Upcoming.push_back(round);
        else
            months[DateTime(round->StartTime.Year(), round->StartTime.Month(), 1)].push_back(round);
    }
    for (auto& [firstDay, ofMonth] : months)
        sections.Months.push_back({firstDay, std::move(ofMonth)});
    return sections;
}

bool IsOnlyHidden(LegacyRoundObject const& round, int64_t userId)
{
    bool const isOfEvent = Game::TournamentUtils::IsUserTournament(round.TournamentType)
        || Game::TournamentUtils::IsRvBTournament(round.Parent.TournamentType);
    return (isOfEvent || round.CreatorId != userId) && (round.GameCompleted || !round.Score.empty());
}

bool IsDeletedWith(LegacyRoundObject const& round, LegacyRoundObject const& deleted, int64_t userId)
{
    if (IsOnlyHidden(deleted, userId))
        return round.RoundId == deleted.RoundId;
    if (Game::TournamentUtils::IsUserTournament(deleted.TournamentType))
        return round.EventId == deleted.EventId;
    if (Game::TournamentUtils::IsRvBTournament(deleted.Parent.TournamentType) && deleted.Parent.EventId != 0)
        return round.Parent.EventId == deleted.Parent.EventId;
    return round.RoundId == deleted.RoundId;
}

}
