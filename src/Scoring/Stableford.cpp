#include <algorithm>

#include "Scoring/Contest.h"

namespace Lark::Scoring {

// The points for a hole played in so many strokes more than net par.
static int GetPoints(StablefordTable table, int netToPar)
{
    // From three under to two over net par: albatross, eagle, birdie, par, bogey, double bogey.
    static constexpr int Modified[]{8, 5, 2, 0, -1, -3};
    static constexpr int Modified2[]{16, 8, 4, 2, 1, 0};
    static constexpr int Modified3[]{8, 5, 3, 1, 0, -1};
    int const column = std::clamp(netToPar, -3, 2) + 3;
    switch (table) {
    case StablefordTable::Modified:
        return Modified[column];
    case StablefordTable::Modified2:
        return Modified2[column];
    case StablefordTable::Modified3:
        return Modified3[column];
    case StablefordTable::Regular:
        break;
    }
    return std::max(2 - netToPar, 0);
}

int GetPointsForPar(StablefordTable table) { return GetPoints(table, 0); }

static void ScoreHole(Contest const& contest, Ball& ball, int i)
{
    if (!ball.IsPlayed(i))
        return;
    HoleResult& hole = ball.Holes[size_t(i)];
    int const strokes = ball.Scores->Strokes[size_t(i)];
    int const par = contest.GetPar(i);
    // A ball picked up has what the worst score would have.
    int const netToPar = strokes == PickedUp ? MaxHoles : strokes - ball.Received[size_t(i)] - par;
    hole.State = HoleState::Counted;
    hole.Score = strokes == PickedUp ? NoResult : strokes;
    hole.ToPar = strokes == PickedUp ? 0 : strokes - par;
    hole.Net = GetPoints(contest.Settings.Points, netToPar) * ball.Multipliers[size_t(i)];
    hole.Result = GetPointsForPar(contest.Settings.Points) - hole.Net;
}

void ScorePoints(Contest const& contest, Ball& ball)
{
    RoundHoles const& holes = contest.Round.Holes;
    ball.Multipliers.fill(1);
    for (int i = holes.First; i < holes.First + holes.Count; ++i)
        ScoreHole(contest, ball, i);
}

// The multiplier rule: the hole after a net birdie or better counts double, every other hole once.
void ScoreDoubledPoints(Contest const& contest, Ball& ball)
{
    RoundHoles const& holes = contest.Round.Holes;
    ball.Multipliers.fill(1);
    for (int played = 0; played < holes.Count; ++played) {
        int const i = holes.InPlayingOrder(ball.StartHole, played);
        ScoreHole(contest, ball, i);
        int const strokes = ball.Scores->Strokes[size_t(i)];
        bool const isBirdie = strokes > 0 && strokes - ball.Received[size_t(i)] < contest.GetPar(i);
        if (isBirdie && played + 1 < holes.Count)
            ball.Multipliers[size_t(holes.InPlayingOrder(ball.StartHole, played + 1))] = 2;
    }
}

}
