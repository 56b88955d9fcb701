/*
 * Turns numbers into the texts and colours that show scores. GetScore and GetNetScore catch the
 * two placeholders before they format anything, so 65536 comes out as a blank and not as a number.
 */
#include "Lark/Game/Model/Operations/ScoreUtils.h"

#include <fmt/format.h>

#include "Core/Text.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"

namespace Lark::Game::ScoreUtils {

// 3 gives "+3", -2 gives "-2" and 0 gives "E".
static std::string ToPar(int score) { return score ? fmt::format("{:+}", score) : "E"; }

std::string GetScore(bool validResult, bool usePoints, bool combinedResults, int score)
{
    if (score == HoleNotPlayed)
        return " ";
    // With points a 0 is a dash, while a valid combined result of 0 without points goes on and
    // becomes "E".
    if (score == HoleNoResult || (score == 0 && usePoints) || !validResult)
        return "-";
    return combinedResults ? ToPar(score) : std::to_string(score);
}

std::string GetNetScore(bool validResult, bool usePoints, bool hasNetScores, int netScore)
{
    if (netScore == HoleNotPlayed)
        return " ";
    if (netScore == HoleNoResult)
        return usePoints ? "0" : "-";
    // With points the number is shown even if the result isn't valid.
    if (!validResult && !usePoints)
        return "-";
    return hasNetScores ? std::to_string(netScore) : ToPar(netScore);
}

std::string ToScoreString(int score)
{
    if (score < 0)
        return {};
    return score ? std::to_string(score) : "-";
}

Stage::Color ToParStringToColor(std::string_view toPar)
{
    // Text that isn't a number, such as "E", counts as 0 and so is black.
    return Text::ParseInt(toPar).value_or(0) < 0 ? Stage::Color{1, 0, 0.122f, 1} : Stage::Color::Black();
}

int CountHiddenHoles(EventRound const& round)
{
    return round.IsCompleted == true || GameTimeUtils::IsForgotten(round) ? 0 : round.GenericConfig.HideFinalHoles;
}

}
