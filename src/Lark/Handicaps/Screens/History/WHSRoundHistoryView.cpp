#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/History/ProviderDataView.h"
#include "Lark/Handicaps/Screens/History/WHSHistoryHorizontal.h"
#include "Lark/Handicaps/Screens/History/WHSStatRow.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Display/OrientationChecker.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::Orientation;

// All rounds that the federation has. Turning the phone, or a button, lays the full table over them.
class WHSRoundHistoryView final : public ProviderDataView {
public:
    static MemberTable const& Members();

private:
    void OnClose(bool isRoutingBack) override;
    void PopulateWHSHistory(HandicapHistory::Rounds rounds) override;
    void OnCreate() override;
    void OnOrientationChanged(Orientation orientation);
    void OpenLandscape(float degrees);
    void CloseLandscape();
    bool HasLandscape() const { return _landscape && _landscape->IsActiveAndEnabled(); }

    void OnClick_OpenHorizontal() { OpenLandscape(-90); }
    void OnClick_Info() { ShowInfo("WHSRoundHistory_InfoTitle", "WHSRoundHistory_InfoText"); }

    Handle<Controls::ItemList> _list;
    Handle<WHSStatRow> _rowElement;
    Handle<Node> _divider;
    Handle<Label> _result;
    Handle<Shell::OrientationChecker> _orientationChecker;
    Handle<WHSHistoryHorizontal> _landscape;
};

void WHSRoundHistoryView::OnCreate()
{
    ProviderDataView::OnCreate();
    _orientationChecker->OnOrientationChange.Add(this, &WHSRoundHistoryView::OnOrientationChanged);
}

void WHSRoundHistoryView::OnClose(bool isRoutingBack)
{
    ProviderDataView::OnClose(isRoutingBack);
    CloseLandscape();
}

void WHSRoundHistoryView::PopulateWHSHistory(HandicapHistory::Rounds rounds)
{
    _result->SetTerm(Whs().UsePoints() ? "WHSHistory_Points" : "EBHCPStatsRowTitle_Result");
    _list->Show(WHSStatRow::MakeRows(rounds, _divider,
        [this](auto& rows, WHSRound const& round, int number) { rows.Add(_rowElement, round, number); }));
}

void WHSRoundHistoryView::OnOrientationChanged(Orientation orientation)
{
    if (!ShouldUpdate())
        return;
    if (orientation == Orientation::LandscapeLeft || orientation == Orientation::LandscapeRight)
        OpenLandscape(orientation == Orientation::LandscapeLeft ? -90 : 90);
    else if (orientation == Orientation::Portrait)
        CloseLandscape();
}

void WHSRoundHistoryView::OpenLandscape(float degrees)
{
    if (!HasLandscape())
        _landscape = Handle<WHSHistoryHorizontal>(WHSHistoryHorizontal::Open());
    _landscape->RotateView(degrees);
}

void WHSRoundHistoryView::CloseLandscape()
{
    if (HasLandscape())
        _landscape->CloseOverlay();
}

MemberTable const& WHSRoundHistoryView::Members()
{
    static auto const table = MemberTable::Of<WHSRoundHistoryView, ProviderDataView>({
        Field<&WHSRoundHistoryView::_list>(),
        Field<&WHSRoundHistoryView::_rowElement>(),
        Field<&WHSRoundHistoryView::_divider>(),
        Field<&WHSRoundHistoryView::_result>(),
        Field<&WHSRoundHistoryView::_orientationChecker>(),
        Handler<&WHSRoundHistoryView::OnClick_OpenHorizontal>(),
        Handler<&WHSRoundHistoryView::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSRoundHistoryView>("WHSRoundHistoryView");

}
