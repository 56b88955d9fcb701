#pragma once

#include <span>

#include "Scoring/Board.h"
#include "Scoring/Game.h"

namespace Lark::Scoring {

struct Contest;

// A format is two rules: what a ball makes of its holes, and what the balls of a round make of the board.
using BallRule = void (*)(Contest const&, Ball&);
using BoardRule = void (*)(Contest&);

enum class OneBall { No, Scramble, Greensome, Foursome };
enum class Counting { Strokes, Points, Matches };

struct Format {
    int Id;
    OneBall Team; // What kind of ball a team plays together.
    BallRule ScoreBall;
    BoardRule ScoreBoard;
    Counting Counts = Counting::Strokes;
};

// A format while it is being scored.
struct Contest {
    Game const& Round;
    Format const& Rules;
    FormatSettings const& Settings;
    size_t Slot; // 0 = primary format, 1 = side game.
    Board& Results;

    int GetPar(int hole) const { return Round.Course[size_t(hole)].Par; }
    std::span<Ball> GetBalls() const { return Rules.Team == OneBall::No ? Results.PlayerBalls : Results.TeamBalls; }
};

// StrokePlay.cpp
void ScoreStrokes(Contest const& contest, Ball& ball);
void ScoreStrokesWithLives(Contest const& contest, Ball& ball);

// Stableford.cpp
void ScorePoints(Contest const& contest, Ball& ball);
void ScoreDoubledPoints(Contest const& contest, Ball& ball);
int GetPointsForPar(StablefordTable table);

// Cards.cpp
Card MakeCard(Contest const& contest, Player const& player, Ball const& ball);
Card MakeCard(Contest const& contest, Team const& team);
void RankBalls(Contest& contest); // Everybody against everybody, one card for each ball.

// TeamPlay.cpp
void RankBetterBalls(Contest& contest);
void RankBestBalls(Contest& contest);
void RankIrishRumble(Contest& contest);
void RankLowScratchAndNet(Contest& contest);
void RankParIsYourFriend(Contest& contest);
void RankCollege(Contest& contest);

// Skins.cpp
void RankSkins(Contest& contest);

// MatchPlay.cpp
void PlayMatches(Contest& contest);

}
