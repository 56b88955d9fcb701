/*
 * Declares a step that shows a date picker and writes the picked date to the registration's shared
 * progress.
 */
#pragma once

#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Controls {

class DatePicker;

}

namespace Lark::Account {

// The registration step that asks for the date of birth.
class RegisterSelectBirthdayView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void Close() override;
    void OnPrevious(MainViewController* host) override;

    static MemberTable const& Members();

private:
    void OnDatePicked(DateTime date);

    // Its OnValuePicked is tied to OnDatePicked between Open and Close.
    Handle<Controls::DatePicker> _datePicker;
};

}
