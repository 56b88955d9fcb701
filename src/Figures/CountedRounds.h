#pragma once

// Which rounds count in which figure of a golfer. docs/games.md shows the table.
namespace Lark::Figures {

// What can keep a round from counting, as a sum. Those of a tournament count like others.
enum RoundKind { TeamBall = 1, Simulator = 2, Private = 4 };

// The kinds that a figure leaves out. Others never see a golfer's private rounds, whatever these count in.
inline constexpr int FromHistory = 0;
inline constexpr int FromStatistics = TeamBall;
inline constexpr int FromDuels = TeamBall | Private;
inline constexpr int FromAchievements = Simulator;
inline constexpr int FromChallenges = Simulator | Private;
inline constexpr int FromRankings = TeamBall | Simulator | Private;

// A golfer who has played fewer isn't ranked: a single hole can have one putt.
inline constexpr int EnoughHoles = 18;

}
