/*
 * Puts a match on a shareable page: the same match goes to the list element and to the card with
 * the holes, and the labels take course, tee and date from the game and round of the board. Game
 * and round must be set, as both are used without a check.
 */
#include "Lark/Results/Screens/Share/ShareScorecardMatchPlay.h"

#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Results/Screens/Leaderboard/MatchplayElements.h"
#include "Lark/Results/Screens/RoundSummaryMatchPlayScorecard.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using Texts::Outside;

void ShareScorecardMatchPlay::SetData(BoardContext const& board, Game::MatchplayData const& match)
{
    _matchPlayList->SetData(board, match);
    _scoreCard->Refresh(board.Game.get(), match);

    // The round may have no course. The labels are then emptied, so that no text of a former match
    // stays.
    auto const course = board.Game->GetCourseByRoundId(board.Round->Id());
    _club->SetText(course ? Outside(course->ClubName) : "");
    _course->SetText(course ? Outside(course->Name) : "");
    // The tee is that of the match, looked up in the course of the round.
    _teeboxName->SetText(course ? Outside(Courses::TeeName(course->GetTeeboxById(match.TeeboxId).Name)) : "");
    _date->SetText(Texts::Globalization::ToLocalizedDate(
        Game::GameTimeUtils::GetAdjustedTimeForRound(*board.Game, board.Round), "d"));
}

MemberTable const& ShareScorecardMatchPlay::Members()
{
    static auto const table = MemberTable::Of<ShareScorecardMatchPlay>({
        Field<&ShareScorecardMatchPlay::_matchPlayList>(),
        Field<&ShareScorecardMatchPlay::_scoreCard>(),
        Field<&ShareScorecardMatchPlay::_club>(),
        Field<&ShareScorecardMatchPlay::_course>(),
        Field<&ShareScorecardMatchPlay::_teeboxName>(),
        Field<&ShareScorecardMatchPlay::_date>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ShareScorecardMatchPlay>("ShareScorecardMatchPlay");

}
