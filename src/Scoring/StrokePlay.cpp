#include "Scoring/Contest.h"

namespace Lark::Scoring {

// Every stroke counts, less those received. A ball picked up has no score for the hole.
void ScoreStrokes(Contest const& contest, Ball& ball)
{
    RoundHoles const& holes = contest.Round.Holes;
    for (int i = holes.First; i < holes.First + holes.Count; ++i) {
        HoleResult& hole = ball.Holes[size_t(i)];
        if (!ball.IsPlayed(i))
            continue;
        int const strokes = ball.Scores->Strokes[size_t(i)];
        if (strokes == PickedUp) {
            hole.State = HoleState::Invalid;
            hole.Score = hole.Net = NoResult;
            continue;
        }
        hole.State = HoleState::Counted;
        hole.Score = strokes;
        hole.Net = strokes - ball.Received[size_t(i)];
        hole.ToPar = strokes - contest.GetPar(i);
        hole.Result = hole.Net - contest.GetPar(i);
    }
}

// A life turns a hole above net par into net par, but not the last hole that the player's group plays. Lives are spent
// in playing order; one marked on a hole that needs none is spent all the same.
void ScoreStrokesWithLives(Contest const& contest, Ball& ball)
{
    ScoreStrokes(contest, ball);
    if (ball.Scores->Erased == 0)
        return;

    RoundHoles const& holes = contest.Round.Holes;
    int lives = contest.Settings.Lives;
    for (int played = 0; played < holes.Count - 1 && lives > 0; ++played) {
        int const i = holes.InPlayingOrder(ball.StartHole, played);
        HoleResult& hole = ball.Holes[size_t(i)];
        if (!(ball.Scores->Erased & (1u << i)))
            continue;
        --lives;
        hole.IsErased = true;
        if (hole.State == HoleState::Invalid || hole.Result > 0) {
            hole.State = HoleState::Counted;
            hole.Net = contest.GetPar(i);
            hole.Result = 0;
        }
    }
}

}
