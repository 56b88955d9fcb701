/*
 * Fills three wheels with days, months and years, and turns their row numbers back into a date.
 * Open has to come first: it sets the limits and the first year, from which the year's row is
 * counted. Turning a wheel reports the date at once, unchecked, while a wheel's choice corrects
 * the days on offer. Confirming checks the limits before it reports the picked date, and then
 * closes an overlay or empties an embedded picker.
 */
#include "Lark/Controls/Input/Pickers/DatePicker.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Device/Clock.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Controls/Input/Pickers/PickerWheel.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using Texts::ScriptLocalization::Get;

EnumNames const& NamesOf(ErrorTextType)
{
    static EnumNames const names{{"None", ErrorTextType::None}, {"Rounds", ErrorTextType::Rounds}};
    return names;
}

void DatePicker::OnCreate()
{
    for (auto const& wheel : {_dayWheel, _monthWheel, _yearWheel}) {
        if (!wheel)
            continue;
        // Listeners hear of each new row through the first event; the wheels are only corrected on
        // the second.
        wheel->OnIndexChanged.Add(this, &DatePicker::OnWheelTurned);
        wheel->OnChosen.Add(this, &DatePicker::CheckAndSetValidDay);
    }
}

void DatePicker::Open(std::string_view headline, DateTime pickerStartTime, int pickerEndYear,
    std::optional<DateTime> datePreset, bool isOverlay, std::optional<DateTime> endTime, ErrorTextType errorTextType,
    bool blockFutureDatePicking)
{
    _isOverlay = isOverlay;
    _errorTextType = errorTextType;
    _blockFutureDatePicking = blockFutureDatePicking;
    _startTime = pickerStartTime;
    _endTime = endTime;
    if (_headLine)
        _headLine->SetText(headline);

    auto const localization = Services::Get<Shell::LocalizationService>();
    // Without the service, the month names are those of the invariant culture.
    auto const months = (localization ? localization->LanguageCulture() : Culture::Invariant()).ShortMonths;
    std::vector<std::string> days;
    // All 31 days are filled in once. Shorter months later hide the last rows instead of building
    // new ones.
    for (int day = 1; day <= 31; ++day)
        days.push_back(std::to_string(day));
    std::vector<std::string> years;
    for (int year = _startTime.Year(); year <= pickerEndYear; ++year)
        years.push_back(std::to_string(year));
    _dayWheel->SetRows(days);
    _monthWheel->SetRows({months.begin(), months.end()});
    _yearWheel->SetRows(years);

    // A preset before the start is raised to it, so the year's row can't be negative: with a start
    // in 2020, a preset from 2018 gives row 0.
    auto const date = std::max(datePreset.value_or(_startTime), _startTime);
    _yearWheel->GoTo(date.Year() - _startTime.Year());
    _monthWheel->GoTo(date.Month() - 1);
    _dayWheel->GoTo(date.Day() - 1);
    // The wheels must be in place by now, as the number of days follows from their month and year.
    CheckAndSetValidDay();
}

// Rows count from 0: with a start in 2020, year row 3, month row 1 and day row 30 mean 31 February
// 2023, which becomes the 28th. Without years, before Open or after ClearRows, the result is a
// default DateTime.
DateTime DatePicker::GetDate() const
{
    if (_yearWheel->RowCount() == 0)
        return {};
    auto const year = _startTime.Year() + _yearWheel->Index();
    auto const month = _monthWheel->Index() + 1;
    // While the other wheels turn, the day may not exist yet.
    auto const day = std::min(_dayWheel->Index() + 1, DateTime::DaysInMonth(year, month));
    return TimezoneUtils::WithZone(DateTime(year, month, day), TimezoneUtils::DeviceZone());
}

void DatePicker::OnWheelTurned() { OnValueChanged(GetDate()); }

void DatePicker::CheckAndSetValidDay()
{
    auto const date = GetDate();
    if (_blockFutureDatePicking && _endTime && date > *_endTime) {
        auto const today = Device::Clock::Get().LocalNow();
        _yearWheel->TurnTo(today.Year() - _startTime.Year());
        _monthWheel->TurnTo(today.Month() - 1);
        // The rows for today's month are shown before the day is turned to, since the 31st may be
        // hidden after a stay in February.
        _dayWheel->SetShownRows(DateTime::DaysInMonth(today.Year(), today.Month()));
        _dayWheel->TurnTo(today.Day() - 1);
    }
    // Shows as many days as the chosen month has, so 29 for February 2024.
    _dayWheel->SetShownRows(DateTime::DaysInMonth(GetDate().Year(), GetDate().Month()));
}

void DatePicker::Refuse(std::string const& reason, DateTime limit, std::string_view title, std::string_view text) const
{
    // The reason is the stem of two text keys, such as "Popup_RoundDateInPast_Title" and
    // "Popup_RoundDateInPast_Text". The limit is passed for the {0} in the text, as in 1.1.2020.
    Shell::PopupManager::Error(
        Get(reason + "_Title", title), Get(reason + "_Text", text, Format::Date(limit, "d.M.yyyy")));
}

// A date equal to a limit passes. A refused one leaves the picker open with its wheels as they
// are, and nothing is reported.
void DatePicker::PickerValueSet()
{
    auto const date = GetDate();
    bool const isForRounds = _errorTextType == ErrorTextType::Rounds;
    if (date < _startTime) {
        Refuse(isForRounds ? "Popup_RoundDateInPast" : "Popup_GenericDateTooFarPast", _startTime,
            "Date too far in the past", "Invalid date selected, please pick one after {0}.");
        return;
    }
    if (_endTime && date > *_endTime) {
        Refuse(isForRounds ? "Popup_RoundDateTooFarFuture" : "Popup_GenericDateTooFarFuture", *_endTime,
            "Date too far in the future", "Invalid date selected, please pick one before {0}.");
        return;
    }
    // If StartClosing returns false, neither the listeners nor the wheels are touched.
    if (_isOverlay && !StartClosing())
        return;
    // Reported before the view is cleared, so a listener can still read the wheels.
    OnValuePicked(date);
    ClearView();
}

void DatePicker::CloseView()
{
    // An embedded picker doesn't close, so it skips this step and goes on to report the
    // cancellation.
    if (_isOverlay && !StartClosing())
        return;
    OnPickingCanceled();
    ClearView();
}

// Reports nothing by itself; PickerValueSet and CloseView tell the listeners first.
void DatePicker::ClearView()
{
    if (_isOverlay)
        Close();
    else
        ClearRows();
}

void DatePicker::ClearRows()
{
    for (auto const& wheel : {_dayWheel, _monthWheel, _yearWheel}) {
        if (wheel)
            wheel->Clear();
    }
}

// Only the headline may be left out, which is why Open tests it. The three wheels have to be
// there, as Open uses them directly.
MemberTable const& DatePicker::Members()
{
    static auto const table = MemberTable::Of<DatePicker, PickerSheet>({
        Field<&DatePicker::_headLine>().Optional(),
        Field<&DatePicker::_dayWheel>(),
        Field<&DatePicker::_monthWheel>(),
        Field<&DatePicker::_yearWheel>(),
        Handler<&DatePicker::PickerValueSet>(),
        Handler<&DatePicker::CloseView>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<DatePicker>("DatePicker");

}
