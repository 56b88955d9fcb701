/*
 * Picks hours and minutes on two wheels and reports the outcome through events. Open fills the
 * wheels with 00 to 23 and 00 to 59, so a row's index is the hour or minute itself. Each button
 * passes StartClosing, raises its event and then closes, which clears the wheels in the end.
 */
#include "Lark/Controls/Input/Pickers/TimePicker.h"

#include <fmt/format.h>

#include "Lark/Controls/Input/Pickers/PickerWheel.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void TimePicker::Open(std::string_view headline, int initialHours, int initialMinutes, bool allowClear)
{
    SceneNodeExtensions::SetActiveIfNeeded(_clearButton, allowClear);
    if (_headLine)
        _headLine->SetText(headline);
    auto const fill = [](Handle<PickerWheel> const& wheel, int count, int index) {
        std::vector<std::string> rows;
        for (int i = 0; i < count; ++i)
            rows.push_back(fmt::format("{:02}", i));
        if (!wheel)
            return;
        wheel->SetRows(rows);
        // SetRows leaves the wheel on 0. GoTo clamps, so an hour of 30 would show 23.
        wheel->GoTo(index);
    };
    fill(_hoursWheel, 24, initialHours);
    fill(_minutesWheel, 60, initialMinutes);
}

// A cleared wheel has index 0, so the time must be read before the picker is released.
TimeSpan TimePicker::GetCurrentTimeSpan() const { return TimeSpan(_hoursWheel->Index(), _minutesWheel->Index(), 0); }

void TimePicker::OnClick_SetValue()
{
    if (!StartClosing())
        return;
    // StartClosing has already been passed, so a click made from a listener can't report a second
    // time.
    OnValuePicked(GetCurrentTimeSpan());
    Close();
}

void TimePicker::OnClick_Cancel()
{
    if (!StartClosing())
        return;
    OnPickingCanceled();
    Close();
}

void TimePicker::OnClick_ClearValue()
{
    if (!StartClosing())
        return;
    OnValueCleared();
    Close();
}

void TimePicker::ClearRows()
{
    for (auto const& wheel : {_hoursWheel, _minutesWheel}) {
        if (wheel)
            wheel->Clear();
    }
}

MemberTable const& TimePicker::Members()
{
    static auto const table = MemberTable::Of<TimePicker, PickerSheet>({
        Field<&TimePicker::_headLine>().Optional(),
        Field<&TimePicker::_clearButton>().Optional(),
        Field<&TimePicker::_hoursWheel>(),
        Field<&TimePicker::_minutesWheel>(),
        Handler<&TimePicker::OnClick_SetValue>(),
        Handler<&TimePicker::OnClick_Cancel>(),
        Handler<&TimePicker::OnClick_ClearValue>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<TimePicker>("TimePicker");

}
