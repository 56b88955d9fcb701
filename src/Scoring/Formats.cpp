/*
 * Turns a format id into a way of scoring. A table pairs each id with the ball its teams play, a
 * function that scores one ball, a function that settles the board, and what is counted.
 * ScoreRound finds the row for a slot and runs the steps in a fixed order over one Contest, which
 * they share. TeamSizeOf derives team sizes from the same table, so a new row affects both.
 */
#include "Scoring/Formats.h"

#include <algorithm>

#include "Scoring/Balls.h"
#include "Scoring/Contest.h"
#include "Scoring/MatchPlay.h"
#include "Scoring/Ranking.h"

namespace Lark::Scoring {

// Both lookups take the first row with an id, so ids have to stay unique; the order of the rows is
// otherwise free.
static constexpr Format Formats[]{
    // Everybody for themselves.
    {2, OneBall::No, ScoreStrokes, RankBalls}, // Stroke play
    {3, OneBall::No, ScorePoints, RankBalls, Counting::Points}, // Stableford
    {LivesFormat, OneBall::No, ScoreStrokesWithLives, RankBalls},
    {9, OneBall::No, ScoreDoubledPoints, RankBalls, Counting::Points}, // Duplicate
    {SkinsFormat, OneBall::No, ScoreStrokes, RankSkins},
    // Teams whose players have a ball each.
    {4, OneBall::No, ScoreStrokes, RankBetterBalls}, // Better ball
    {5, OneBall::No, ScoreStrokes, RankBestBalls}, // Best ball
    {7, OneBall::No, ScorePoints, RankBestBalls, Counting::Points}, // Best ball, Stableford
    {LowScratchAndNetFormat, OneBall::No, ScoreStrokes, RankLowScratchAndNet},
    {15, OneBall::No, ScorePoints, RankBetterBalls, Counting::Points}, // Better ball, Stableford
    {20, OneBall::No, ScorePoints, RankIrishRumble, Counting::Points}, // Irish rumble
    {21, OneBall::No, ScoreStrokes, RankParIsYourFriend, Counting::Points}, // Par is your friend
    {22, OneBall::No, ScoreStrokes, RankCollege}, // College
    // Teams with one ball.
    {8, OneBall::Scramble, ScoreStrokes, RankBalls}, // Scramble
    {11, OneBall::Scramble, ScoreStrokes, RankBalls}, // Scramble for two
    {12, OneBall::Scramble, ScoreDoubledPoints, RankBalls, Counting::Points}, // Duplicate scramble
    {16, OneBall::Greensome, ScorePoints, RankBalls, Counting::Points}, // Greensome, Stableford
    {17, OneBall::Greensome, ScoreStrokes, RankBalls}, // Greensome
    {18, OneBall::Foursome, ScorePoints, RankBalls, Counting::Points}, // Foursome, Stableford
    {19, OneBall::Foursome, ScoreStrokes, RankBalls}, // Foursome
    // Matches.
    {SinglesFormat, OneBall::No, ScoreStrokes, PlayMatches, Counting::Matches},
    {24, OneBall::No, ScoreStrokes, PlayMatches, Counting::Matches}, // Better ball
    {25, OneBall::Scramble, ScoreStrokes, PlayMatches, Counting::Matches}, // Scramble
    {27, OneBall::Greensome, ScoreStrokes, PlayMatches, Counting::Matches}, // Greensome
    {28, OneBall::Foursome, ScoreStrokes, PlayMatches, Counting::Matches}, // Foursome
};

Board ScoreRound(Game const& game, size_t slot)
{
    Board board;
    auto const format = std::ranges::find(Formats, game.Formats[slot].FormatId, &Format::Id);
    // A FormatId of 0, the default, is in no row, so a slot that was not set ends here before
    // balls are made.
    if (format == std::end(Formats))
        return board;

    Contest contest{game, *format, game.Formats[slot], slot, board};
    board.Kind.HasPoints = format->Counts == Counting::Points;
    // Points and lives have net scores even with handicaps off; plain stroke play has them only
    // with UseHandicaps.
    board.Kind.HasNetScores = board.Kind.HasPoints || contest.Settings.UseHandicaps || format->Id == LivesFormat;

    // Each step builds on the one before: balls, the strokes they receive, their scores, then the
    // board.
    MakeBalls(contest);
    for (Ball& ball : contest.GetBalls())
        GiveStrokes(contest, ball, ball.PlayingHandicap);
    if (format->Counts == Counting::Matches && contest.Settings.UseMatchHandicaps)
        GiveMatchStrokes(contest);
    for (Ball& ball : contest.GetBalls())
        format->ScoreBall(contest, ball);
    format->ScoreBoard(contest);
    // Overrides the value worked out above, so it has to come after it.
    if (board.Kind.IsCombined)
        board.Kind.HasNetScores = false; // One row of the card tells all.
    RankCards(contest);
    return board;
}

int TeamSizeOf(int formatId)
{
    constexpr int ScrambleForTwo = 11;
    auto const format = std::ranges::find(Formats, formatId, &Format::Id);
    // RankBalls alone doesn't tell: stroke play (2) has no team ball and gives 1, while a scramble
    // (8) is ranked the same way but goes on.
    if (format == std::end(Formats) || formatId == SinglesFormat
        || (format->Team == OneBall::No && (format->ScoreBoard == RankBalls || format->ScoreBoard == RankSkins)))
        return 1;
    // Format 4 is for pairs by its ranking, 24 by its matches and 17 by its ball. Format 11
    // differs from 8 in its id only, so it is named. The rest, such as 5, gives 4.
    bool const isForPairs = format->Counts == Counting::Matches || format->ScoreBoard == RankBetterBalls
        || format->Team == OneBall::Greensome || format->Team == OneBall::Foursome || formatId == ScrambleForTwo;
    return isForPairs ? 2 : 4;
}

}
