#include "RoundsPage.h"

#include "Core/Format.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/PoolingSystem.h"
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
    _rows.clear();
    std::string month;
    for (auto const& round : _rounds) {
        if (round.Day < _firstDay || (_tabs->ActiveTabIndex() == 1 && round.Holes != 9))
            continue;
        auto const its = Format::Date(round.Day, "MMMM yyyy");
        if (std::exchange(month, its) != its)
            _rows.push_back({.Month = its});
        _rows.push_back({.Shown = &round});
    }
    _list->LazyRebuild();
}

Node* RoundsPage::GetListItem(int index, int, Node* obj)
{
    auto const& [round, month] = _rows[std::size_t(index)];
    auto const row = obj ? obj : PoolingSystem::Get(round ? "Controls/ListRow" : "Controls/SectionPlate");
    if (round)
        row->GetComponent<UIListObject>()->SetData(round->Course, Format::Date(round->Day, "d MMMM"), {}, false);
    else
        row->GetComponent<TextElement>()->Setup(month);
    return row;
}

void RoundsPage::OnClick_Filter() { _filter->Open(); }

void RoundsPage::OnClick_From()
{
    auto const picker = Shell::AppCanvas::Instance()->OpenResourceToView<DatePicker>("UI/Elements/PickerDate");
    picker->OnValuePicked.Add(this, &RoundsPage::OnDatePicked);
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
        Field<&RoundsPage::_filter>(),
        Field<&RoundsPage::_from>(),
        Handler<&RoundsPage::OnClick_Filter>(),
        Handler<&RoundsPage::OnClick_From>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RoundsPage>("RoundsPage");

}
