#include <algorithm>
#include <cmath>
#include <map>

#include <fmt/format.h>

#include "Backend/Games/PlayedRounds.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

// How a golfer and their friends compare over their latest rounds.
namespace Lark::Backend {

namespace {

constexpr int64_t Year = 365 * int64_t(86400);
constexpr int RoundsThatCount = 20;

struct Mean {
    double Sum = 0;
    int Count = 0;

    void Add(double value)
    {
        Sum += value;
        ++Count;
    }
};

using Means = std::map<int64_t, Mean>; // By golfer.

struct Ranking {
    char const* Type;
    bool IsLowBetter;
    double Factor; // From the mean of a hole to what is shown.
    int Decimals;
    char const* Unit;
    Means Golfers;
};

struct Figures {
    Ranking Strokes{"strokes", true, 18, 1, "", {}};
    Ranking Greens{"girs", false, 100, 0, "%", {}};
    Ranking Putts{"putts", true, 18, 1, "", {}};
    Ranking Fairways{"fairwaycenters", false, 100, 0, "%", {}};
    Ranking Together{"mostrounds", false, 1, 0, "", {}};

    void Add(int64_t userId, PlayedHole const& hole)
    {
        if (!hole.HasResult())
            return;
        Strokes.Golfers[userId].Add(hole.Strokes);
        if (auto const isHit = hole.IsGreenInRegulation())
            Greens.Golfers[userId].Add(*isHit);
        if (hole.Putts != NotEntered)
            Putts.Golfers[userId].Add(hole.Putts);
        if (hole.Tee != TeeShot::NotEntered)
            Fairways.Golfers[userId].Add(hole.Tee == TeeShot::Fairway);
    }
};

// Golfers whose scores read the same share a place.
JsonObject Show(Ranking const& ranking, std::map<int64_t, JsonObject> const& users, size_t limit)
{
    double const precision = std::pow(10, ranking.Decimals);
    std::vector<std::pair<double, int64_t>> scores;
    for (auto const& [userId, mean] : ranking.Golfers)
        scores.emplace_back(std::round(mean.Sum / mean.Count * ranking.Factor * precision) / precision, userId);
    std::ranges::stable_sort(
        scores, {}, [&](auto const& entry) { return ranking.IsLowBetter ? entry.first : -entry.first; });

    JsonArray entries;
    size_t position = 0;
    for (size_t index = 0; index < std::min(limit, scores.size()); ++index) {
        auto const [score, userId] = scores[index];
        if (index == 0 || score != scores[index - 1].first)
            position = index + 1;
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
    int64_t const from = UnixNow() - Year;

    Figures figures;
    std::map<int64_t, JsonObject> users;
    for (int64_t const userId : golfers) {
        users[userId] = ShowUser(request, userId);
        for (PlayedRound const& round : ReadFinishedRounds(db, userId, {.From = from, .Most = RoundsThatCount})) {
            for (PlayedHole const& hole : round.Holes)
                figures.Add(userId, hole);
        }
    }
    for (Row const& row :
        db.Select("SELECT Other.UserId, count(*) AS Rounds FROM FinishedRounds AS Own JOIN PlayedRounds AS Other "
                  "USING (GameId, RoundId) WHERE Own.UserId = ?1 AND Other.UserId <> ?1 AND Own.StartTime >= ?2 "
                  "GROUP BY Other.UserId",
            request.UserId, from)) {
        if (users.contains(row.Int("UserId")))
            figures.Together.Golfers[row.Int("UserId")].Add(row.Real("Rounds"));
    }

    JsonArray leaderboards;
    for (Ranking const* ranking :
        {&figures.Strokes, &figures.Greens, &figures.Putts, &figures.Fairways, &figures.Together})
        leaderboards.push_back(Show(*ranking, users, size_t(request.Limit(100, 100))));
    return leaderboards;
}

void AddCalls(Api& api) { api.Add("GET", "2/user/{me}/community/leaderboards", Access::SignedIn, GetLeaderboards); }

}

extern Feature const CommunityLeaderboards{"CommunityLeaderboards", "", AddCalls, nullptr};

}
