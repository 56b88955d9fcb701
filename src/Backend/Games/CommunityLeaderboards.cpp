#include <algorithm>
#include <cmath>
#include <map>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Statistics/Tally.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

// How a golfer and their friends compare this year, by the figures of their statistics.
namespace Lark::Backend {

namespace {

struct Ranking {
    char const* Type;
    char const* Figure; // Of the statistics.
    bool IsLowBetter; // Such a figure is of a whole round: a golfer who has played only nine holes has none.
    double Factor; // From the figure to what is shown.
    int Decimals;
    char const* Unit;
    std::vector<char const*> Holes; // Together, these count the holes on which the figure rests.
    int FewestHoles = Figures::EnoughHoles;
};

Ranking const Rankings[] = {
    {"strokes", "StrokesPerRound", true, 1, 1, "", {"HolesPlayed"}},
    {"girs", "GIRRate", false, 100, 0, "%", {"GIRs", "NoGIRs"}},
    {"putts", "PuttsPerRound", true, 1, 1, "",
        {"HolesWithNoPutts", "HolesWith1Putt", "HolesWith2Putts", "HolesWith3Putts", "HolesWithOver3Putts"}},
    {"fairwaycenters", "FairwayHitRate", false, 100, 0, "%", {"FairwayEntries"},
        Figures::EnoughHoles / 2}, // Par 3s have none.
};
Ranking const RoundsTogether{"mostrounds", "", false, 1, 0, "", {}};

bool HasEnoughHoles(Ranking const& ranking, JsonObject const& statistics)
{
    int64_t holes = 0;
    for (char const* count : ranking.Holes)
        holes += Integer(statistics, count);
    return holes >= ranking.FewestHoles;
}

using Values = std::map<int64_t, double>; // By golfer.

// Golfers whose scores read the same share a place. The caller's own is never left out.
JsonObject Show(Ranking const& ranking, Values const& values, std::map<int64_t, JsonObject> const& users, size_t limit,
    int64_t callerId)
{
    double const precision = std::pow(10, ranking.Decimals);
    std::vector<std::pair<double, int64_t>> scores;
    for (auto const& [userId, value] : values)
        scores.emplace_back(std::round(value * ranking.Factor * precision) / precision, userId);
    std::ranges::stable_sort(
        scores, {}, [&](auto const& entry) { return ranking.IsLowBetter ? entry.first : -entry.first; });

    JsonArray entries;
    size_t position = 0;
    for (size_t index = 0; index < scores.size(); ++index) {
        auto const [score, userId] = scores[index];
        if (index == 0 || score != scores[index - 1].first)
            position = index + 1;
        if (index >= limit && userId != callerId)
            continue;
        entries.push_back(JsonObject{{"User", users.at(userId)}, {"Position", position},
            {"PositionString", fmt::format("{}.", position)}, {"Score", score},
            {"ScoreString", fmt::format("{:.{}f}{}", score, ranking.Decimals, ranking.Unit)}});
    }
    return {{"Type", ranking.Type}, {"Entries", std::move(entries)}};
}

Answer GetLeaderboards(Request& request)
{
    Database& db = request.Db;
    auto golfers = db.SelectInts("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = ?", request.UserId);
    golfers.push_back(request.UserId);
    std::string const year = ShowLocalTime(db, request.UserId).substr(0, 4);

    std::map<int64_t, JsonObject> users;
    std::map<Ranking const*, Values> figures;
    for (int64_t const userId : golfers) {
        users[userId] = ShowUser(request, userId);
        auto const rounds = ReadFinishedRounds(db, userId, {.FirstDay = year, .Without = Figures::FromRankings});
        auto const scored = Tally::FindScoredKind(rounds);
        bool const hasWholeRounds = scored.HoleCount == 18 && !scored.IsOnShortCourse;
        JsonObject const statistics = Tally::OfRounds(rounds);
        for (Ranking const& ranking : Rankings) {
            if (statistics.contains(ranking.Figure) && HasEnoughHoles(ranking, statistics)
                && (hasWholeRounds || !ranking.IsLowBetter))
                figures[&ranking][userId] = Real(statistics, ranking.Figure);
        }
    }
    Values together;
    for (Row const& row :
        db.Select("SELECT Other.UserId, count(*) AS Rounds FROM FinishedRounds AS Own JOIN PlayedRounds AS Other "
                  "USING (GameId, RoundId) WHERE Own.UserId = ?1 AND Other.UserId <> ?1 AND Own.ClubTime >= ?2 "
                  "AND Other.HolesPlayed > 0 GROUP BY Other.UserId",
            request.UserId, year)) {
        if (users.contains(row.Int("UserId")))
            together[row.Int("UserId")] = row.Real("Rounds");
    }

    size_t const limit = size_t(request.Limit(100, 100));
    JsonArray leaderboards;
    for (Ranking const& ranking : Rankings)
        leaderboards.push_back(Show(ranking, figures[&ranking], users, limit, request.UserId));
    leaderboards.push_back(Show(RoundsTogether, together, users, limit, request.UserId));
    return leaderboards;
}

void AddCalls(Api& api) { api.Add("GET", "2/user/{me}/community/leaderboards", Access::SignedIn, GetLeaderboards); }

}

extern Feature const CommunityLeaderboards{"CommunityLeaderboards", "", AddCalls, nullptr};

}
