#pragma once

#include "Core/DateTime.h"
#include "Lark/Controls/Input/Pickers/PickerBase.h"

namespace Lark::Controls {

// Picks a time of day. Open it like DatePicker, from "UI/Elements/PickerTime". If it is embedded in a larger template,
// its owner reads GetCurrentTimeSpan instead and closes it.
class TimePicker : public PickerSheet, public IPickable<TimeSpan> {
public:
    static MemberTable const& Members();

    void Open(std::string_view headline, int initialHours, int initialMinutes, bool allowClear = false);
    TimeSpan GetCurrentTimeSpan() const;

    void OnClick_SetValue();
    void OnClick_Cancel();
    void OnClick_ClearValue();

protected:
    void ClearRows() override;
    void ForgetListeners() override { RemoveListeners(); }

private:
    Handle<Stage::Label> _headLine;
    Handle<Stage::Node> _clearButton;
    Handle<PickerWheel> _hoursWheel;
    Handle<PickerWheel> _minutesWheel;
};

}
