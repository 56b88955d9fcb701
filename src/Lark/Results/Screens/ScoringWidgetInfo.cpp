/*
 * Turns a scorecard into texts and flags, so that a screen only has to copy them. All is worked
 * out in the constructor, where later values rest on earlier ones: the position decides whether
 * its element shows, and the text to par decides its colour and place.
 */
#include "Lark/Results/Screens/ScoringWidgetInfo.h"

#include "Core/Text.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Results {

using Texts::ScriptLocalization::Get;
using namespace GameSession::ScorecardExtensions;

std::string ScoringWidgetInfo::ShowPosition(std::string_view position)
{
    auto shown = Text::ToUpper(position);
    std::erase(shown, '.');
    return shown;
}

bool ScoringWidgetInfo::IsRanked(std::string_view position)
{
    // A place needs a digit from 1 to 9: "T10" has one, while "WD", "-", "0" and an empty text
    // have none.
    return position.find_first_of("123456789") != std::string_view::npos;
}

ScoringWidgetInfo::ScoringWidgetInfo(
    Game::Scorecard const& scorecard, Game::EventRound const& round, bool isPrimaryGame, Game::GameEvent const& game)
{
    auto const& format = isPrimaryGame ? round.PrimaryConfig : round.SecondaryConfig;
    bool const hasPoints = scorecard.UsePoints;
    ScoreTitle = hasPoints                                             ? Get("Points")
        : Game::GameFormatSettings::ShowIndividualHandicaps(format.Id) ? Get("Score")
                                                                       : Get("TeamScore");
    // Where points count, the net total holds them and the strokes move to the second figure
    // below.
    ScoreValue = hasPoints ? TotalNetScore(scorecard) : TotalScore(scorecard);

    DisplayNetElement = format.UseHandicaps && scorecard.HasNetScores;
    if (DisplayNetElement) {
        NetTitle = hasPoints ? Get("Shots") : Get("NetScore");
        NetValue = hasPoints ? TotalScore(scorecard) : TotalNetScore(scorecard);
    }

    // With hidden holes the position stays empty, which also makes IsRanked false and so hides its
    // element.
    if (Game::ScoreUtils::CountHiddenHoles(round) <= 0)
        PositionValue = ShowPosition(scorecard.Position);
    bool const isTeamGame = Game::GameFormatSettings::IsTeamGame({format.Id});
    PositionComparisonValue =
        int(isTeamGame ? game.GetTeamsByRoundId(round.Id()).size() : game.GetPlayersByRoundId(round.Id()).size());
    // A place among one team would say nothing, hence more than one.
    DisplayPositionElement = isTeamGame && PositionComparisonValue > 1 && IsRanked(PositionValue);

    if (!Text::IsBlank(scorecard.ActiveToPar) && scorecard.ActiveToPar != "-") // As without a score or a result.
        ToParValue = scorecard.ActiveToPar;
    // Text that is no number counts as 0: "-3" is red, "E" and an empty text are not.
    ToParElementColor =
        Shell::ColorManager::GetColor(Text::ParseInt(ToParValue).value_or(0) < 0 ? "CHART_RED" : "BB_ACTIVE");
    // AfterNet needs the same handicaps and net scores as DisplayNetElement, so the difference is
    // not put beside a hidden figure.
    if (scorecard.HasNetScores && !ToParValue.empty())
        ToParElement =
            format.UseHandicaps && !hasPoints ? ToParElementLocation::AfterNet : ToParElementLocation::AfterScore;
}

}
