/*
 * Shows rounds by month, filtered by the active tab and by a first day. Setup keeps the rounds; a
 * change of tab or a picked day then calls ShowRounds, which builds the rows anew from all that
 * was kept.
 */
#include "RoundsPage.h"

#include "Core/Format.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Controls;
using namespace Stage;

void RoundsPage::Setup(std::vector<Round> rounds)
{
    _rounds = std::move(rounds);
    _tabs->Init([this](int, int) { ShowRounds(); });
    ShowRounds();
}

void RoundsPage::ShowRounds()
{
    RowList rows;
    for (auto const& round : _rounds) {
        // Until a day is picked, _firstDay has its default, which lies before the rounds. The tab
        // with index 1 lets only rounds of 9 holes through.
        if (round.Day < _firstDay || (_tabs->ActiveTabIndex() == 1 && round.Holes != 9))
            continue;
        rows.AddHeader(Format::Date(round.Day, "MMMM yyyy"));
        // The round is captured as a copy, since the row may be filled when the loop is over or
        // _rounds has been replaced.
        rows.AddWith(_rowTemplate, [round](UIListObject& row) {
            row.SetData(round.Course, Format::Date(round.Day, "d MMMM"), /*callback=*/{}, /*selected=*/false);
        });
    }
    _list->Show(std::move(rows));
}

void RoundsPage::OnClick_Filter() { _filter->Open(); }

void RoundsPage::OnClick_From()
{
    auto const picker = Shell::AppCanvas::Instance()->OpenResourceToView<DatePicker>("UI/Elements/PickerDate");
    picker->OnValuePicked.Add(this, &RoundsPage::OnDatePicked);
    // There must be at least one round. The last is the earliest, and the picker starts at its
    // day.
    picker->Open("Rounds since", DateTime(2020, 1, 1), 2030, _rounds.back().Day);
}

void RoundsPage::OnDatePicked(DateTime day)
{
    _firstDay = day;
    _from->SetText(Format::Date(day, "d MMMM yyyy"));
    ShowRounds();
}

MemberTable const& RoundsPage::Members()
{
    static auto const table = MemberTable::Of<RoundsPage>({
        Field<&RoundsPage::_tabs>(),
        Field<&RoundsPage::_list>(),
        Field<&RoundsPage::_rowTemplate>(),
        Field<&RoundsPage::_filter>(),
        Field<&RoundsPage::_from>(),
        Handler<&RoundsPage::OnClick_Filter>(),
        Handler<&RoundsPage::OnClick_From>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RoundsPage>("RoundsPage");

}
