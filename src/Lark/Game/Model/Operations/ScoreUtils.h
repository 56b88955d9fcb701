#pragma once

#include <string>
#include <string_view>

#include "Stage/Color.h"

namespace Lark::Game {
class EventRound;
}

// How scores are shown.
namespace Lark::Game::ScoreUtils {

// In place of a number: a hole without a score, and one without a result.
inline constexpr int HoleNotPlayed = 65536;
inline constexpr int HoleNoResult = 65537;

// Gross and net result of a hole. Combined and net results are counted to par: "+1", "E".
std::string GetScore(bool validResult, bool usePoints, bool combinedResults, int score);
std::string GetNetScore(bool validResult, bool usePoints, bool hasNetScores, int netScore);

std::string ToScoreString(int score); // Strokes; "-" for 0, nothing below.
Stage::Color ToParStringToColor(std::string_view toPar); // Red under par, else black.

// The last holes of each group that the others don't see, until the round is over.
int CountHiddenHoles(EventRound const& round);

}
