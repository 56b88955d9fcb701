#include <algorithm>
#include <vector>

#include "Scoring/Contest.h"

namespace Lark::Scoring {

namespace {

// What the players of a team have made of one hole so far.
struct TeamHole {
    std::vector<HoleResult const*> Counted;
    int Played = 0;
    int Awaited = 0;
};

void Gather(Contest const& contest, Team const& team, int hole, TeamHole& result)
{
    result.Counted.clear();
    result.Played = result.Awaited = 0;
    for (int const i : team.Players) {
        Ball const& ball = contest.Results.PlayerBalls[size_t(i)];
        result.Played += ball.IsPlayed(hole);
        result.Awaited += ball.IsAwaited(hole);
        if (ball.Holes[size_t(hole)].State == HoleState::Counted && !ball.IsDisqualified)
            result.Counted.push_back(&ball.Holes[size_t(hole)]);
    }
}

void Add(HoleResult& sum, HoleResult const& hole)
{
    auto const add = [](int& total, int score) {
        if (score != NoResult)
            total = total == NoScore || total == NoResult ? score : total + score;
        else if (total == NoScore)
            total = NoResult;
    };
    add(sum.Score, hole.Score);
    add(sum.Net, hole.Net);
    sum.ToPar += hole.ToPar;
    sum.Result += hole.Result;
}

// The hole of a team is the sum of its best results. It has none before so many balls are in.
HoleResult AddBest(Contest const& contest, TeamHole& hole, size_t count)
{
    HoleResult result;
    if (hole.Played == 0 || (hole.Counted.size() < count && hole.Awaited > 0))
        return result;
    if (hole.Counted.size() < count && !contest.Results.Kind.HasPoints) {
        result.State = HoleState::Invalid;
        result.Score = result.Net = NoResult;
        return result;
    }
    size_t const best = std::min(count, hole.Counted.size());
    std::ranges::partial_sort(hole.Counted, hole.Counted.begin() + ptrdiff_t(best), {},
        [](HoleResult const* ball) { return std::pair(ball->Result, ball->Score); });
    result.State = HoleState::Counted;
    for (size_t i = 0; i < best; ++i)
        Add(result, *hole.Counted[i]);
    // Players who are missing have made no points.
    result.Result += int(count - best) * GetPointsForPar(contest.Settings.Points);
    return result;
}

// `getCount` tells how many results count on the hole that is the n-th of the round (from 0).
template<typename Fn>
void RankTeams(Contest& contest, Fn&& getCount)
{
    RoundHoles const& holes = contest.Round.Holes;
    TeamHole hole;
    for (Team const& team : contest.Round.Teams) {
        Card& card = contest.Results.Cards.emplace_back(MakeCard(contest, team));
        for (int n = 0; n < holes.Count; ++n) {
            Gather(contest, team, holes.First + n, hole);
            size_t const count = std::min(size_t(getCount(n)), team.Players.size());
            card.Holes[size_t(holes.First + n)] = AddBest(contest, hole, count);
        }
    }
}

}

void RankBetterBalls(Contest& contest)
{
    RankTeams(contest, [](int) { return 1; });
}

void RankBestBalls(Contest& contest)
{
    int const count = std::max(contest.Settings.ResultsToSelect, 1);
    contest.Results.Kind.IsCombined = count > 1 && !contest.Results.Kind.HasPoints;
    RankTeams(contest, [count](int) { return count; });
}

// More and more results count: one on the first third of the holes, two on the second, three on the last third, and
// everybody's on the last hole.
void RankIrishRumble(Contest& contest)
{
    int const holes = contest.Round.Holes.Count;
    RankTeams(contest, [holes](int n) { return n == holes - 1 ? MaxHoles : 1 + n * 3 / holes; });
}

// One player's gross score and another player's net score, chosen so that their sum is lowest.
void RankLowScratchAndNet(Contest& contest)
{
    contest.Results.Kind.IsCombined = true;
    RoundHoles const& holes = contest.Round.Holes;
    TeamHole hole;
    for (Team const& team : contest.Round.Teams) {
        Card& card = contest.Results.Cards.emplace_back(MakeCard(contest, team));
        for (int i = holes.First; i < holes.First + holes.Count; ++i) {
            Gather(contest, team, i, hole);
            HoleResult& result = card.Holes[size_t(i)];
            if (hole.Played == 0 || (hole.Counted.size() < 2 && hole.Awaited > 0))
                continue;
            if (hole.Counted.size() < std::min(team.Players.size(), size_t(2))) {
                result.State = HoleState::Invalid;
                result.Score = result.Net = NoResult;
                continue;
            }
            // The partner of a gross score is the lowest net score, or the second lowest when that is the same player's.
            std::ranges::partial_sort(hole.Counted,
                hole.Counted.begin() + ptrdiff_t(std::min(hole.Counted.size(), size_t(2))), {}, &HoleResult::Result);
            bool isFirst = true;
            for (HoleResult const* gross : hole.Counted) {
                HoleResult const* net =
                    gross == hole.Counted[0] && hole.Counted.size() > 1 ? hole.Counted[1] : hole.Counted[0];
                int const sum = gross->ToPar + net->Result;
                if (!isFirst && sum >= result.Result)
                    continue;
                isFirst = false;
                result.Result = sum;
                result.Score = gross->Score + net->Net;
                result.ToPar = sum;
            }
            result.Net = result.Score;
            result.State = HoleState::Counted;
        }
    }
}

// Every player with a net par or better earns the team a point. Against par, a point is missing for everybody else.
void RankParIsYourFriend(Contest& contest)
{
    RoundHoles const& holes = contest.Round.Holes;
    TeamHole hole;
    for (Team const& team : contest.Round.Teams) {
        Card& card = contest.Results.Cards.emplace_back(MakeCard(contest, team));
        for (int i = holes.First; i < holes.First + holes.Count; ++i) {
            Gather(contest, team, i, hole);
            if (hole.Played == 0 || hole.Awaited > 0)
                continue;
            HoleResult& result = card.Holes[size_t(i)];
            result.Score = NoResult;
            for (HoleResult const* ball : hole.Counted)
                Add(result, *ball);
            int const points = int(std::ranges::count_if(hole.Counted, [](auto ball) { return ball->Result <= 0; }));
            result.Net = points;
            result.Result = int(team.Players.size()) - points;
            result.State = HoleState::Counted;
        }
    }
}

// The rounds of a team's players are added up, and the worst of them is left out. A team of two needs both.
void RankCollege(Contest& contest)
{
    contest.Results.Kind.IsCombined = true;
    RoundHoles const& holes = contest.Round.Holes;
    struct PlayedRound {
        Ball const* Player;
        int Result;
    };
    std::vector<PlayedRound> rounds;
    for (Team const& team : contest.Round.Teams) {
        Card& card = contest.Results.Cards.emplace_back(MakeCard(contest, team));
        rounds.clear();
        size_t awaited = 0;
        for (int const i : team.Players) {
            Ball const& ball = contest.Results.PlayerBalls[size_t(i)];
            int result = 0;
            bool isValid = !ball.IsOut;
            bool isStarted = false;
            for (HoleResult const& hole : ball.Holes) {
                isValid &= hole.State != HoleState::Invalid;
                isStarted |= hole.State == HoleState::Counted;
                result += hole.Result;
            }
            if (isValid && isStarted)
                rounds.push_back({&ball, result});
            else if (isValid)
                ++awaited;
        }
        size_t const count = team.Players.size() > 2 ? team.Players.size() - 1 : team.Players.size();
        std::ranges::stable_sort(rounds, {}, &PlayedRound::Result);
        if (rounds.size() > count)
            rounds.resize(count);
        bool const hasResult = rounds.size() + awaited >= count;
        // The team is as far as the last of those who count.
        if (hasResult || !rounds.empty())
            card.HolesPlayed = hasResult && rounds.size() < count ? 0 : holes.Count;
        for (PlayedRound const& round : rounds) {
            auto const played = std::ranges::count(round.Player->Holes, HoleState::Counted, &HoleResult::State);
            card.HolesPlayed = std::min(card.HolesPlayed, int(played));
        }
        for (int i = holes.First; i < holes.First + holes.Count; ++i) {
            HoleResult& result = card.Holes[size_t(i)];
            for (PlayedRound const& round : rounds) {
                if (round.Player->Holes[size_t(i)].State != HoleState::Counted)
                    continue;
                Add(result, round.Player->Holes[size_t(i)]);
                result.State = HoleState::Counted;
            }
            auto const hasPlayed = [&](int player) { return contest.Results.PlayerBalls[size_t(player)].IsPlayed(i); };
            if (!hasResult && std::ranges::any_of(team.Players, hasPlayed)) {
                result.State = HoleState::Invalid;
                result.Score = result.Net = NoResult;
            }
        }
    }
}

}
