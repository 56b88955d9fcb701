#include "Lark/Statistics/Screens/Filter/StatsDateSelection.h"

#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

void StatsDateSelection::OnCreate() { _picker->OnValueChanged.Add(this, &StatsDateSelection::OnDateChanged); }

void StatsDateSelection::Open(std::string_view titleTerm, DateTime preset, std::function<void(DateTime)> onValueChanged,
    std::function<void()> onCancel)
{
    GetNode()->SetActive(true);
    _title->SetTerm(titleTerm);
    _picker->Open(/*headline=*/{}, DateTime(1900, 1, 1), ServerTime::ThisYear(), preset, /*isOverlay=*/false);
    _onValueChanged = std::move(onValueChanged);
    _onCancel = std::move(onCancel);
    OnDateChanged(preset);
}

void StatsDateSelection::OnDateChanged(DateTime date)
{
    if (_onValueChanged)
        _onValueChanged(DateTime(date.Year(), date.Month(), date.Day()));
}

void StatsDateSelection::OnClick_PickerDone()
{
    OnDateChanged(_picker->GetDate());
    Close();
}

void StatsDateSelection::OnClick_PickerCancel()
{
    Close();
    _onCancel();
}

void StatsDateSelection::Close()
{
    _onValueChanged = {};
    GetNode()->SetActive(false);
}

bool StatsDateSelection::IsOpen() const { return GetNode()->IsSelfActive(); }

MemberTable const& StatsDateSelection::Members()
{
    static auto const table = MemberTable::Of<StatsDateSelection>({
        Field<&StatsDateSelection::_title>(),
        Field<&StatsDateSelection::_picker>(),
        Handler<&StatsDateSelection::OnClick_PickerCancel>(),
        Handler<&StatsDateSelection::OnClick_PickerDone>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsDateSelection>("StatsDateSelection");

}
