/*
 * Builds a stroke play card: the scores of each nine, the golfer's statistics below them, and a
 * summary with the total. Refresh first derives the hole scores that the rest works on.
 * BuildScorecard then fills one grid for each nine, and on a wide layout GetTotals adds a column
 * over all 18 holes. The rows of statistics come from GetStatisticsRows in both places, which
 * keeps that column in line with the grid.
 */
#include "Lark/Results/Screens/RoundSummaryScorecard.h"

#include "Core/Format.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Results/Model/DeviceRoundStats.h"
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
using Game::FairwayHitType;
using Game::GreenHitType;
using Texts::ScriptLocalization::Get;

namespace {

// More than a picture: GetSum counts a hole as hit by comparing with it, and AddStatisticsCell
// picks the color by it. A miss must never use this icon.
constexpr std::string_view HitIcon = "check";

// An arrow points to the side of the miss. Any other value gives an empty icon, and the cell then
// gets no mark.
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

// A row of statistics has a count for each hole, or a mark.
struct StatisticsRow {
    std::string Title; // Empty for the line above the rows.
    // A row sets Count or IconOf, not both. The divider has neither, so code that calls IconOf has
    // to rule it out first.
    int HoleScore::* Count = nullptr;
    std::string_view (*IconOf)(HoleScore const&) = nullptr;
};

// Those that the golfer has entered something for.
std::vector<StatisticsRow> GetStatisticsRows(HoleScores const& scores)
{
    std::vector<StatisticsRow> rows;
    if (HoleScoreExtensions::HasStats(scores, /*userId=*/0)) {
        rows = {{}, {Get("Putts"), &HoleScore::Putts}, {.Title = Get("Summary_Fairway"), .IconOf = FairwayIcon},
            {.Title = Get("Summary_GIR"), .IconOf = GreenIcon}};
    }
    // A negative number means nothing was entered, and 0 is an entry. With -1 sands, 0 chips and
    // -1 penalties the largest is 0, so the hole counts. One such hole brings in all three rows.
    auto const isExtended = [](auto const& score) {
        return std::max({score->Sands, score->Chips, score->Penalties}) >= 0;
    };
    if (std::ranges::any_of(scores, isExtended)) {
        rows.push_back({Get("Summary_Sands"), &HoleScore::Sands});
        rows.push_back({Get("Summary_Chips"), &HoleScore::Chips});
        rows.push_back({Get("Summary_PenaltiesShort"), &HoleScore::Penalties});
    }
    return rows;
}

// A full round takes the holes that IsPlayed returns; a nine takes those of Out or In.
HoleScores GetPlayed(HoleScores const& scores, HolesType holes)
{
    if (holes == HolesType::Full18)
        return HoleScoreExtensions::IsPlayed(scores);
    return holes == HolesType::Back9 ? HoleScoreExtensions::In(scores) : HoleScoreExtensions::Out(scores);
}

std::string GetSum(StatisticsRow const& row, HoleScores const& played)
{
    // The divider returns here, before its missing IconOf would be called.
    if (row.Title.empty())
        return {};
    int sum = 0;
    // Putts of 2, -1 and 1 add up to 3, as a hole without an entry adds nothing. A row of marks
    // adds 1 for each hit instead.
    for (auto const& score : played)
        sum += row.Count ? std::max((*score).*row.Count, 0) : row.IconOf(*score) == HitIcon;
    if (row.Count)
        return std::to_string(sum);
    // Marks are shown as hits out of attempts, such as "5/12". Fairways and greens have different
    // totals, and the row is recognized by its icon function.
    int const attempts = row.IconOf == FairwayIcon ? HoleScoreExtensions::FairwayHitsTotal(played)
                                                   : RoundSummaryScorecard::CountGreens(played);
    return Format::Text("{0}/{1}", sum, attempts);
}

void AddStatisticsCell(ScorecardBuilder& grid, StatisticsRow const& row, HoleScore const& score)
{
    // An entered 0 is written out, but a negative count leaves the cell blank. The cell is added
    // in any case, so the columns stay aligned.
    auto const cell = grid.AddCell(row.Count && score.*row.Count >= 0 ? std::to_string(score.*row.Count) : "");
    auto const icon = row.IconOf ? row.IconOf(score) : "";
    if (icon.empty())
        return;
    auto const mark = Stage::PoolingSystem::Get<Stage::Label>("UI/Results/Cards/HitMark");
    mark->SetIcon(icon);
    mark->SetColor(Shell::ColorManager::GetColor(icon == HitIcon ? "CVGREEN" : "CV_TEXT_GRAY"));
    cell->SetSticker(mark->GetNode());
}

void BuildScorecard(ScorecardBuilder& grid, Scorecard const& card, HoleScores const& scores, HolesType nine)
{
    if (!ScorecardRows::Begin(grid, card.HolesType, nine))
        return;
    ScorecardRows::AddStrokePlay(grid, card, nine);

    auto const played = GetPlayed(scores, nine);
    int const firstHole = ScorecardRows::FirstHole(nine);
    // The rows are chosen from all scores, not just this nine. Both grids therefore have the same
    // rows, even if statistics were entered on one nine only.
    for (auto const& row : GetStatisticsRows(scores)) {
        grid.AddRow(row.Title, row.Title.empty() ? ScorecardRowStyle::Divider() : ScorecardRowStyle::Plain());
        for (int number = firstHole; number < firstHole + 9; ++number) {
            // Scores are found by hole number rather than by position. A hole that wasn't played
            // gets a default HoleScore and still takes up its column.
            auto const found = std::ranges::find(played, number, &HoleScore::HoleNumber);
            AddStatisticsCell(grid, row, found == played.end() ? HoleScore() : **found);
        }
        grid.AddCell(GetSum(row, played), /*isLast=*/true);
    }
}

// One for each row of BuildScorecard.
std::vector<std::string> GetTotals(Scorecard const& card, HoleScores const& scores)
{
    using namespace ScorecardExtensions;
    // The order must follow the grid: heading, an empty entry, par, score, then net score if there
    // is one. A row added to the grid needs an entry here too, or the later totals move to the
    // wrong row.
    std::vector<std::string> totals{Get("Scorecard_Total"), "", std::to_string(TotalPar(card)), TotalScore(card)};
    if (card.HasNetScores)
        totals.push_back(TotalNetScore(card));
    for (auto const& row : GetStatisticsRows(scores))
        totals.push_back(GetSum(row, GetPlayed(scores, HolesType::Full18)));
    return totals;
}

// Net scores take precedence and are shown together with the gross total. Without them, a card
// that uses points takes its total from TotalNetScore.
std::string GetScore(Scorecard const& card)
{
    if (card.HasNetScores)
        return ScorecardExtensions::TotalScoreWithNet(card);
    return card.UsePoints ? ScorecardExtensions::TotalNetScore(card) : ScorecardExtensions::TotalScore(card);
}

}

void RoundSummaryScorecard::Refresh(
    Scorecard const& scorecard, HoleScores const& scores, Courses::GameCourse const& course, int64_t userId)
{
    auto const holeScores = WithShotsByPar(scores, course);
    BuildScorecard(*_frontScorecardBuilder, scorecard, holeScores, HolesType::Front9);
    BuildScorecard(*_backScorecardBuilder, scorecard, holeScores, HolesType::Back9);
    // The totals cover both nines but are attached to the back one, so they need a full round and
    // a wide layout.
    if (IsWide() && scorecard.HolesType == HolesType::Full18)
        _backScorecardBuilder->AppendSums(GetTotals(scorecard, holeScores));
    AfterRefresh();
    _scorecardCourseInfo->Setup({.Score = GetScore(scorecard),
        .Par = ScorecardExtensions::TotalPar(scorecard),
        .Teebox = course.GetTeeboxById(scorecard.TeeboxId),
        .UserId = userId,
        .IsTeamGame = scorecard.IsTeam});
}

// The attempts behind the greens in regulation. A played hole counts if it has strokes or
// statistics, and HasStats is asked about a list of just that hole, so that one hole's entries
// don't count for another.
int RoundSummaryScorecard::CountGreens(HoleScores const& scores)
{
    return int(std::ranges::count_if(HoleScoreExtensions::IsPlayed(scores),
        [](auto const& hole) { return hole->Strokes > 0 || HoleScoreExtensions::HasStats({hole}, /*userId=*/0); }));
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
