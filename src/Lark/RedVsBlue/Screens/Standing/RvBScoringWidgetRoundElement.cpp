/*
 * Fills one row of the fold-out with a round's title, its format and the scores of both sides. A
 * round that hasn't started shows grey text and dashes in place of scores.
 */
#include "Lark/RedVsBlue/Screens/Standing/RvBScoringWidgetRoundElement.h"

#include "Lark/GameSession/Model/RvBResults.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

void RvBScoringWidgetRoundElement::Setup(GameSession::RvBRoundResult const& result, int roundNumber,
    Shell::GameLeaderboardStyle const& style, int64_t gameFormatId)
{
    auto const left = result.GetLeftResult();
    auto const right = result.GetRightResult();
    // The start is derived from the points: a projected score above 0 on either side is enough, so
    // 1 and 0 shows both scores, while 0 and 0 leaves the row grey. IsFinished covers a round that
    // ended without projected points.
    bool const isStarted = left.ProjectedScore > 0 || right.ProjectedScore > 0 || result.IsFinished;
    auto const grey = Shell::ColorManager::GetColor("TEXT_LIGHT_GRAY");
    _roundText->SetText(Tournaments::EventScreens::RoundTitle(roundNumber));
    _roundText->SetColor(isStarted ? Shell::ColorManager::GetColor("CV_TEXT_DARK_GRAY") : grey);
    // The format comes from the caller, which looks it up in the super event by the round's id.
    _gameFormatText->SetText(Tournaments::EventScreens::FormatTitle(gameFormatId));
    _leftSideScoreText->SetText(isStarted ? left.GetScoreString() : "-");
    _leftSideScoreText->SetColor(isStarted ? style.RedTeamColor : grey);
    _rightSideScoreText->SetText(isStarted ? right.GetScoreString() : "-");
    _rightSideScoreText->SetColor(isStarted ? style.BlueTeamColor : grey);
}

MemberTable const& RvBScoringWidgetRoundElement::Members()
{
    static auto const table = MemberTable::Of<RvBScoringWidgetRoundElement>({
        Field<&RvBScoringWidgetRoundElement::_leftSideScoreText>(),
        Field<&RvBScoringWidgetRoundElement::_rightSideScoreText>(),
        Field<&RvBScoringWidgetRoundElement::_gameFormatText>(),
        Field<&RvBScoringWidgetRoundElement::_roundText>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBScoringWidgetRoundElement>("RvBScoringWidgetRoundElement");

}
