#include "Lark/Results/Screens/RoundSummaryScorecard.h"

#include "Core/Format.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using Statistics::FairwayHitType;
using Statistics::GreenHitType;
using Texts::ScriptLocalization::Get;

namespace {

constexpr std::string_view HitIcon = "check";

std::string_view FairwayIcon(HoleScore const& score)
{
    switch (score.InitialStroke) {
    case FairwayHitType::Left:
        return "arrow_back";
    case FairwayHitType::Fairway:
        return HitIcon;
    case FairwayHitType::Right:
        return "arrow_forward";
    default:
        return {};
    }
}

std::string_view GreenIcon(HoleScore const& score)
{
    switch (score.GreenHit) {
    case GreenHitType::Left:
        return "arrow_back";
    case GreenHitType::Right:
        return "arrow_forward";
    case GreenHitType::Short:
        return "arrow_downward";
    case GreenHitType::Long:
        return "arrow_upward";
    case GreenHitType::Hit:
        return HitIcon;
    default:
        return {};
    }
}

// Adds rows of statistics to the grid of one nine.
class StatisticsRows {
public:
    StatisticsRows(ScorecardBuilder& grid, HoleScores const& scores, HolesType nine)
        : _grid(grid),
          _scores(nine == HolesType::Back9 ? HoleScoreExtensions::In(scores) : HoleScoreExtensions::Out(scores)),
          _firstHole(ScorecardRows::FirstHole(nine))
    {
    }

    void AddCounts(std::string const& title, int HoleScore::* count)
    {
        _grid.AddRow(title);
        int sum = 0;
        for (int number = _firstHole; number < _firstHole + 9; ++number) {
            int const value = Find(number).*count;
            _grid.AddCell(value < 0 ? "" : std::to_string(value));
            sum += std::max(value, 0);
        }
        _grid.AddCell(std::to_string(sum), /*isLast=*/true);
    }

    void AddFairways()
    {
        AddMarks(Get("Summary_Fairway"), FairwayIcon, HoleScoreExtensions::FairwayHitsTotal(_scores));
    }
    void AddGreens() { AddMarks(Get("Summary_GIR"), GreenIcon, int(_scores.size())); }

private:
    void AddMarks(std::string const& title, std::string_view (*iconOf)(HoleScore const&), int attempts)
    {
        _grid.AddRow(title);
        int hits = 0;
        for (int number = _firstHole; number < _firstHole + 9; ++number) {
            auto const cell = _grid.AddCell("");
            auto const icon = iconOf(Find(number));
            if (icon.empty())
                continue;
            hits += icon == HitIcon;
            auto const mark = Stage::PoolingSystem::Get<Stage::Label>("UI/Results/Cards/HitMark");
            mark->SetIcon(icon);
            mark->SetColor(Shell::ColorManager::GetColor(icon == HitIcon ? "CVGREEN" : "CV_TEXT_GRAY"));
            cell->SetSticker(mark->GetNode());
        }
        _grid.AddCell(Format::Text("{0}/{1}", hits, attempts), /*isLast=*/true);
    }

    HoleScore Find(int number) const
    {
        auto const found = std::ranges::find(_scores, number, &HoleScore::HoleNumber);
        return found == _scores.end() ? HoleScore() : **found;
    }

    ScorecardBuilder& _grid;
    HoleScores _scores; // The played ones.
    int _firstHole;
};

void BuildScorecard(ScorecardBuilder& grid, Scorecard const& card, HoleScores const& scores, HolesType nine)
{
    if (!ScorecardRows::Begin(grid, card.HolesType, nine))
        return;
    ScorecardRows::AddStrokePlay(grid, card, nine);

    StatisticsRows rows(grid, scores, nine);
    if (HoleScoreExtensions::HasStats(scores, /*userId=*/0)) {
        grid.AddRow("", ScorecardRowStyle::Divider());
        rows.AddCounts(Get("Putts"), &HoleScore::Putts);
        rows.AddFairways();
        rows.AddGreens();
    }
    auto const isExtended = [](auto const& score) {
        return std::max({score->Sands, score->Chips, score->Penalties}) >= 0;
    };
    if (std::ranges::any_of(scores, isExtended)) {
        rows.AddCounts(Get("Summary_Sands"), &HoleScore::Sands);
        rows.AddCounts(Get("Summary_Chips"), &HoleScore::Chips);
        rows.AddCounts(Get("Summary_PenaltiesShort"), &HoleScore::Penalties);
    }
}

std::string GetScore(Scorecard const& card)
{
    if (card.HasNetScores)
        return ScorecardExtensions::TotalScoreWithNet(card);
    return card.UsePoints ? ScorecardExtensions::TotalNetScore(card) : ScorecardExtensions::TotalScore(card);
}

}

void RoundSummaryScorecard::Refresh(
    Scorecard const& scorecard, HoleScores const& holeScores, Courses::GameCourse const& course, int64_t userId)
{
    BuildScorecard(*_frontScorecardBuilder, scorecard, holeScores, HolesType::Front9);
    BuildScorecard(*_backScorecardBuilder, scorecard, holeScores, HolesType::Back9);
    _scorecardCourseInfo->Setup({.Score = GetScore(scorecard),
        .Par = ScorecardExtensions::TotalPar(scorecard),
        .Teebox = course.GetTeeboxById(scorecard.TeeboxId),
        .UserId = userId,
        .IsTeamGame = scorecard.IsTeam});
}

MemberTable const& RoundSummaryScorecard::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryScorecard, RoundSummaryScorecardBase>({
        Field<&RoundSummaryScorecard::_scorecardCourseInfo>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundSummaryScorecard>("RoundSummaryScorecard");

}
