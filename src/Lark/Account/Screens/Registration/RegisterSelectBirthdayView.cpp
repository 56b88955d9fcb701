/*
 * Runs the date of birth step around a DatePicker inside the view. Open listens to the picker and
 * starts it from the registration progress; a pick goes to OnDatePicked, which stores the date and
 * moves on to the gender step; Close stops listening. The date lives in the parent's
 * RegistrationProgress, so a later visit starts from it.
 */
#include "Lark/Account/Screens/Registration/RegisterSelectBirthdayView.h"

#include "Device/Clock.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Account/Screens/Registration/RegisterGenderView.h"
#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void RegisterSelectBirthdayView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    auto const now = Device::Clock::Get().LocalNow();
    // Gives 1 January of a year in the device's zone. The picker starts from day(2000) while
    // BirthDate is empty.
    auto const day = [](int year) { return TimezoneUtils::WithZone({year, 1, 1}, TimezoneUtils::DeviceZone()); };
    _datePicker->OnValuePicked.Add(this, &RegisterSelectBirthdayView::OnDatePicked);
    _datePicker->Open(Texts::ScriptLocalization::Get("RegisterFlow_DateOfBirth"), day(1900), now.Year(),
        parent->RegistrationProgress.BirthDate.value_or(day(2000)), /*isOverlay=*/false, now,
        Controls::ErrorTextType::None, /*blockFutureDatePicking=*/true);
    DisplayProgress();
}

void RegisterSelectBirthdayView::Close()
{
    SubView::Close();
    // Must name the same object and method as the Add in Open, or a reopened step would handle one
    // pick more than once.
    _datePicker->OnValuePicked.Remove(this, &RegisterSelectBirthdayView::OnDatePicked);
}

void RegisterSelectBirthdayView::OnPrevious(MainViewController* host) { host->SwitchView<RegisterHCPEntryView>(); }

void RegisterSelectBirthdayView::OnDatePicked(DateTime date)
{
    Parent()->RegistrationProgress.BirthDate = date;
    TrySwitchView<RegisterGenderView>();
}

MemberTable const& RegisterSelectBirthdayView::Members()
{
    static auto const table = MemberTable::Of<RegisterSelectBirthdayView, SubView>({
        Field<&RegisterSelectBirthdayView::_datePicker>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegisterSelectBirthdayView>("RegisterSelectBirthdayView");

}
