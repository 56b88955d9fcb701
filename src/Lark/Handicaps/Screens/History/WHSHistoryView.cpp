#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "Core/Format.h"
#include "Core/Text.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/History/HandicapChart.h"
#include "Lark/Handicaps/Screens/History/ProviderDataView.h"
#include "Lark/Handicaps/Screens/History/WHSHistoryHeader.h"
#include "Lark/Handicaps/Screens/History/WHSHistoryPieGraph.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using HandicapHistory::Shown;
using Shell::Router;

// The index over time. Panning the chart chooses the round whose details show.
class WHSHistoryView final : public ProviderDataView {
public:
    static MemberTable const& Members();

private:
    static constexpr std::size_t LimitEntries = 100;
    static constexpr float SelectedOffset = 6; // The chosen round stands so many rounds from the left edge.
    static constexpr float LeftmostScroll = -5;
    static constexpr std::size_t RoundsInView = 8; // The one at the right edge included.

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void PopulateWHSHistory(HandicapHistory::Rounds rounds) override;
    void PopulateUI(WHSRound const& round);
    void OnPanGraph(float scroll);

    void OnClick_OpenRoundHistory();
    void OnClick_OpenScorecard();
    void OnClick_Info() { ShowInfo("WHSHistory_InfoTitle", "WHSHistory_InfoText"); }

    Handle<WHSHistoryHeader> _header;
    Handle<WHSHistoryPieGraph> _pieGraph;
    Handle<HandicapChart> _chart;
    Handle<Node> _curChartLine;
    Handle<Node> _curChartPoint;
    Handle<Node> _curChartPointGreen;
    Handle<Label> _date;
    Handle<Label> _club;
    Handle<Label> _course;
    Handle<Label> _lhi;
    Handle<Label> _before;
    Handle<Label> _hcp;
    Handle<Label> _after;
    Handle<Node> _positiveTrendIcon;
    Handle<Node> _negativeTrendIcon;
    Handle<Button> _scorecardButton;

    std::vector<WHSRound> _rounds; // Those in the chart.
    int _currentIndex = 0;
};

void WHSHistoryView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    _header->Setup();
    ProviderDataView::OnOpen(context, isPrevious);
}

void WHSHistoryView::PopulateWHSHistory(HandicapHistory::Rounds rounds)
{
    auto const charted = rounds.first(std::min(rounds.size(), LimitEntries));
    _rounds.assign(charted.begin(), charted.end());
    auto const lowest = Whs().Manager.SeasonLowest();
    _header->Setup();
    _pieGraph->Setup(rounds);
    _lhi->SetText(lowest ? Handicap::HcpToUserString(*lowest, "N1") : "-");
    _chart->Setup(charted, HandicapHistory::PageScale(charted), lowest);
    Layout::Rebuild(GetNode());
    int const count = int(charted.size());
    OnPanGraph(float(count - std::min(_currentIndex, count - 1)) - SelectedOffset);
}

void WHSHistoryView::OnPanGraph(float scroll)
{
    int const count = int(_rounds.size());
    _chart->SetScroll(std::clamp(scroll, LeftmostScroll, float(count) - SelectedOffset));
    _currentIndex = std::clamp(count - int(std::nearbyint(_chart->Scroll()) + SelectedOffset), 0, count - 1);
    auto const shown = std::span(_rounds).subspan(std::size_t(std::max(0, _currentIndex - 1)));
    _chart->SetScale(HandicapHistory::PageScale(shown.first(std::min<std::size_t>(shown.size(), RoundsInView))));
    auto const position = _chart->PositionOf(_currentIndex);
    _curChartLine->SetAnchoredX(position.X);
    _curChartPoint->SetAnchoredY(position.Y);
    PopulateUI(_rounds[std::size_t(_currentIndex)]);
}

void WHSHistoryView::PopulateUI(WHSRound const& round)
{
    bool const hasClub = !round.Club.Name.empty();
    auto const change = round.HCPNew && round.HCPOld ? Shown(round.HCPNew) - Shown(round.HCPOld) : 0;
    _curChartPointGreen->SetActive(round.IsUsedInCalculation);
    _date->SetText(Format::Date(round.TeeTime.Time, "dd.MM.yyyy"));
    _club->SetText(Texts::Outside(hasClub ? round.Club.Name : round.Course.Name));
    _course->SetText(hasClub ? Texts::Outside(round.Course.Name) : "");
    _before->SetText(round.HandicapBeforeRoundFormatted());
    _hcp->SetText(round.ScoreDifferentialFormatted());
    _after->SetText(round.HandicapAfterRoundFormatted());
    _positiveTrendIcon->SetActive(change < 0);
    _negativeTrendIcon->SetActive(change > 0);
    bool const hasCard = !round.HoleScores.empty() || round.IsPartial;
    _scorecardButton->SetInteractable(hasCard);
    _scorecardButton->GetComponent<CanvasGroup>()->SetAlpha(hasCard ? 1 : 0.4f);
}

void WHSHistoryView::OnClick_OpenRoundHistory() { Router::Next("/whs/roundhistory"); }

void WHSHistoryView::OnClick_OpenScorecard()
{
    auto const& id = _rounds[std::size_t(_currentIndex)].Id;
    if (Text::IsBlank(id))
        return ShowError(Error::WHSRoundNotFound(), "WHSHistoryView::OnClick_OpenScorecard");
    Router::Next("/whs/scorecard/" + id);
}

MemberTable const& WHSHistoryView::Members()
{
    static auto const table = MemberTable::Of<WHSHistoryView, ProviderDataView>({
        Field<&WHSHistoryView::_header>(),
        Field<&WHSHistoryView::_pieGraph>(),
        Field<&WHSHistoryView::_chart>(),
        Field<&WHSHistoryView::_curChartLine>(),
        Field<&WHSHistoryView::_curChartPoint>(),
        Field<&WHSHistoryView::_curChartPointGreen>(),
        Field<&WHSHistoryView::_date>(),
        Field<&WHSHistoryView::_club>(),
        Field<&WHSHistoryView::_course>(),
        Field<&WHSHistoryView::_lhi>(),
        Field<&WHSHistoryView::_before>(),
        Field<&WHSHistoryView::_hcp>(),
        Field<&WHSHistoryView::_after>(),
        Field<&WHSHistoryView::_positiveTrendIcon>(),
        Field<&WHSHistoryView::_negativeTrendIcon>(),
        Field<&WHSHistoryView::_scorecardButton>(),
        Handler<&WHSHistoryView::OnPanGraph>(),
        Handler<&WHSHistoryView::OnClick_OpenRoundHistory>(),
        Handler<&WHSHistoryView::OnClick_OpenScorecard>(),
        Handler<&WHSHistoryView::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSHistoryView>("WHSHistoryView");

}
