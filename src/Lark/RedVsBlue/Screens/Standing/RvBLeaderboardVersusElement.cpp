/*
 * Fills the head-to-head line of a Red-vs-Blue event: team names, scores, projected scores, a
 * status title and the marks of the leading side. Setup writes all of it in one pass, leaving the
 * title and projections to SetRoundStatus and the arrows, fills and colours to SetLeader. No state
 * is kept besides what the labels and nodes show, so a new Setup simply overwrites the former one.
 * Clear takes the same path with empty inputs.
 */
#include "Lark/RedVsBlue/Screens/Standing/RvBLeaderboardVersusElement.h"

#include <algorithm>

#include "Lark/Game/Model/SuperGameEvent.h"
#include "Lark/GameSession/Model/RvBResults.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using GameSession::RvBRoundResult;
using GameSession::RvBSuperEventResults;
using Texts::ScriptLocalization::Get;

void RvBLeaderboardVersusElement::Setup(Game::SuperGameEvent const& superGame, RvBSuperEventResults const& results,
    int64_t roundId, Shell::GameLeaderboardStyle const& style)
{
    // Side 0 is the left, red one and side 1 the right, blue one. The size is tested before the
    // name, so an event with fewer teams shows a dash instead of reading past the end of
    // SuperTeams.
    auto const nameOf = [&](size_t side) {
        bool const hasName = side < superGame.SuperTeams.size() && !superGame.SuperTeams[side]->Name().empty();
        return hasName ? Texts::Outside(superGame.SuperTeams[side]->Name()) : "-";
    };
    auto const left = results.GetLeftResult();
    auto const right = results.GetRightResult();
    _leftTeamNameText->SetText(nameOf(0));
    _rightTeamNameText->SetText(nameOf(1));
    _leftTeamScoreText->SetText(results.IsValid() ? left.GetScoreString() : "-");
    _rightTeamScoreText->SetText(results.IsValid() ? right.GetScoreString() : "-");
    SetRoundStatus(results, roundId);
    // The lead is left minus right: 6.5 to 4 gives 2.5 for the left, 4 to 6.5 gives -2.5 for the
    // right.
    SetLeader(left.Score - right.Score, results.IsFinished, style);
}

void RvBLeaderboardVersusElement::Clear()
{
    Setup(Game::SuperGameEvent(), {}, /*roundId=*/0, Shell::ColorManager::GetGameLeaderboardStyle(nullptr));
}

void RvBLeaderboardVersusElement::SetRoundStatus(RvBSuperEventResults const& results, int64_t roundId)
{
    auto const& rounds = results.RoundResults;
    // An id that no result carries gives end(), which the third branch below tests before it reads
    // the round.
    auto const round = std::ranges::find(rounds, roundId, &RvBRoundResult::RoundId);
    // The order of the branches matters: the event's own state goes before that of the round, so a
    // finished event reads as final even when the viewed round is finished too.
    if (!results.IsStarted()) {
        _roundStatusTitle->SetText(Get("RVB_Leaderboards_Projected"));
        SetProjection("-", "-");
    } else if (results.IsFinished) {
        _roundStatusTitle->SetText(Get("RVB_Leaderboards_Final"));
        SetProjection("", "");
    } else if (round != rounds.end() && round->IsFinished) {
        // The round's number is its place in RoundResults counted from 1, so a finished round at
        // index 2 is announced as number 3.
        _roundStatusTitle->SetText(
            Get("RVB_Leaderboards_RoundFinished", "Round {0} finished", int(round - rounds.begin()) + 1));
        SetProjection("", "");
    } else {
        _roundStatusTitle->SetText(Get("RVB_Leaderboards_Projected"));
        SetProjection(
            results.GetLeftResult().GetProjectedScoreString(), results.GetRightResult().GetProjectedScoreString());
    }
}

void RvBLeaderboardVersusElement::SetProjection(std::string const& left, std::string const& right)
{
    _leftTeamProjectedScoreText->SetText(left);
    _rightTeamProjectedScoreText->SetText(right);
}

void RvBLeaderboardVersusElement::SetLeader(double lead, bool isFinal, Shell::GameLeaderboardStyle const& style)
{
    // A lead makes a winner only once the event is finished: a lead of 1 during play shows the
    // left arrow, but no fill and no change of the name's colour.
    bool const leftHasWon = isFinal && lead > 0;
    bool const rightHasWon = isFinal && lead < 0;
    _leftSideArrow->SetActive(lead > 0);
    _rightSideArrow->SetActive(lead < 0);
    _leftSideFill->SetActive(leftHasWon);
    _rightSideFill->SetActive(rightHasWon);
    _leftTeamNameText->SetColor(leftHasWon ? style.TitleTextColor : style.RedTeamColor);
    _rightTeamNameText->SetColor(rightHasWon ? style.TitleTextColor : style.BlueTeamColor);
    // A tie has neither arrow nor fill, so the border colour alone tells it, with one colour
    // during play and another at the end.
    if (lead == 0)
        _playerScoreIndicator->SetBorderColor(isFinal ? style.FinalTieColor : style.TieColor);
    else
        _playerScoreIndicator->SetBorderColor(lead > 0 ? style.RedTeamColor : style.BlueTeamColor);
}

MemberTable const& RvBLeaderboardVersusElement::Members()
{
    static auto const table = MemberTable::Of<RvBLeaderboardVersusElement>({
        Field<&RvBLeaderboardVersusElement::_playerScoreIndicator>(),
        Field<&RvBLeaderboardVersusElement::_leftSideArrow>(),
        Field<&RvBLeaderboardVersusElement::_rightSideArrow>(),
        Field<&RvBLeaderboardVersusElement::_leftSideFill>(),
        Field<&RvBLeaderboardVersusElement::_rightSideFill>(),
        Field<&RvBLeaderboardVersusElement::_leftTeamNameText>(),
        Field<&RvBLeaderboardVersusElement::_rightTeamNameText>(),
        Field<&RvBLeaderboardVersusElement::_leftTeamScoreText>(),
        Field<&RvBLeaderboardVersusElement::_rightTeamScoreText>(),
        Field<&RvBLeaderboardVersusElement::_leftTeamProjectedScoreText>(),
        Field<&RvBLeaderboardVersusElement::_rightTeamProjectedScoreText>(),
        Field<&RvBLeaderboardVersusElement::_roundStatusTitle>(),
    });
    return table;
}

// The initialiser is there for its side effect, which adds the type to ComponentType under this
// name.
static auto const Registered = Stage::ComponentType::Add<RvBLeaderboardVersusElement>("RvBLeaderboardVersusElement");

}
