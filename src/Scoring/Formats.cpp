#include "Scoring/Formats.h"

#include <algorithm>

#include "Scoring/Balls.h"
#include "Scoring/Contest.h"
#include "Scoring/MatchPlay.h"
#include "Scoring/Ranking.h"

namespace Lark::Scoring {

static constexpr Format Formats[]{
    // Everybody for themselves.
    {2, OneBall::No, ScoreStrokes, RankBalls},
    {3, OneBall::No, ScorePoints, RankBalls, true},
    {LivesFormat, OneBall::No, ScoreStrokesWithLives, RankBalls},
    {9, OneBall::No, ScoreDoubledPoints, RankBalls, true},
    {SkinsFormat, OneBall::No, ScoreStrokes, RankSkins},
    // Teams whose players have a ball each.
    {4, OneBall::No, ScoreStrokes, RankBetterBalls},
    {5, OneBall::No, ScoreStrokes, RankBestBalls},
    {7, OneBall::No, ScorePoints, RankBestBalls, true},
    {LowScratchAndNetFormat, OneBall::No, ScoreStrokes, RankLowScratchAndNet},
    {15, OneBall::No, ScorePoints, RankBetterBalls, true},
    {20, OneBall::No, ScorePoints, RankIrishRumble, true},
    {21, OneBall::No, ScoreStrokes, RankParIsYourFriend, true},
    {22, OneBall::No, ScoreStrokes, RankCollege},
    // Teams with one ball.
    {8, OneBall::Scramble, ScoreStrokes, RankBalls},
    {11, OneBall::Scramble, ScoreStrokes, RankBalls},
    {12, OneBall::Scramble, ScoreDoubledPoints, RankBalls, true},
    {16, OneBall::Greensome, ScorePoints, RankBalls, true},
    {17, OneBall::Greensome, ScoreStrokes, RankBalls},
    {18, OneBall::Foursome, ScorePoints, RankBalls, true},
    {19, OneBall::Foursome, ScoreStrokes, RankBalls},
    // Matches.
    {SinglesFormat, OneBall::No, ScoreStrokes, PlayMatches, false, true},
    {24, OneBall::No, ScoreStrokes, PlayMatches, false, true},
    {25, OneBall::Scramble, ScoreStrokes, PlayMatches, false, true},
    {27, OneBall::Greensome, ScoreStrokes, PlayMatches, false, true},
    {28, OneBall::Foursome, ScoreStrokes, PlayMatches, false, true},
};

Board ScoreRound(Game const& game, size_t slot)
{
    Board board;
    auto const format = std::ranges::find(Formats, game.Formats[slot].FormatId, &Format::Id);
    if (format == std::end(Formats))
        return board;

    Contest contest{game, *format, game.Formats[slot], slot, board};
    board.Kind.HasPoints = format->HasPoints;
    board.Kind.HasNetScores = format->HasPoints || contest.Settings.UseHandicaps || format->Id == LivesFormat;

    MakeBalls(contest);
    for (Ball& ball : contest.GetBalls())
        GiveStrokes(contest, ball, ball.PlayingHandicap);
    if (format->AreMatches && contest.Settings.UseMatchHandicaps)
        GiveMatchStrokes(contest);
    for (Ball& ball : contest.GetBalls())
        format->ScoreBall(contest, ball);
    format->ScoreBoard(contest);
    if (board.Kind.IsCombined)
        board.Kind.HasNetScores = false; // One row of the card tells all.
    RankCards(contest);
    return board;
}

}
