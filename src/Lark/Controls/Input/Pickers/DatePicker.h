#pragma once

#include <optional>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Controls/Input/Pickers/PickerBase.h"

namespace Lark::Controls {

enum class ErrorTextType { None = 0, Rounds = 1 };
EnumNames const& NamesOf(ErrorTextType);

// Chooses a date with a wheel each for its day, month and year:
//
//     auto const picker = AppCanvas::Instance()->OpenResourceToView<DatePicker>("UI/Elements/PickerDate");
//     picker->OnValuePicked.Add(this, &GameSetup::OnDatePicked);
//     picker->Open("Date of the round", DateTime(2020, 1, 1), 2030, now);
//
// It can also be embedded in a screen. It then stays after a choice, with empty wheels until it is opened again.
class DatePicker : public PickerSheet, public IPickable<DateTime> {
public:
    static MemberTable const& Members();

    // The years go from that of the start time to the last one. A date outside of the two times is refused with a
    // popup; with blockFutureDatePicking the wheels turn back to today by themselves when they rest beyond the end.
    void Open(std::string_view headline, DateTime pickerStartTime, int pickerEndYear,
        std::optional<DateTime> datePreset = {}, bool isOverlay = true, std::optional<DateTime> endTime = {},
        ErrorTextType errorTextType = ErrorTextType::None, bool blockFutureDatePicking = false);

    DateTime GetDate() const; // On the wheels, at midnight on the device's clock.

    void PickerValueSet();
    void CloseView();
    void ClearView();

protected:
    void OnCreate() override;
    void ClearRows() override;
    void ForgetListeners() override { RemoveListeners(); }

private:
    void OnWheelTurned();
    void CheckAndSetValidDay();
    void Refuse(std::string const& reason, DateTime limit, std::string_view title, std::string_view text) const;

    Handle<Stage::Label> _headLine;
    Handle<PickerWheel> _dayWheel;
    Handle<PickerWheel> _monthWheel;
    Handle<PickerWheel> _yearWheel;

    DateTime _startTime;
    std::optional<DateTime> _endTime;
    bool _isOverlay = false;
    bool _blockFutureDatePicking = false;
    ErrorTextType _errorTextType = ErrorTextType::None;
};

}
