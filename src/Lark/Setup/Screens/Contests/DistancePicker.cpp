#include "Lark/Setup/Screens/Contests/DistancePicker.h"

#include <array>
#include <cmath>
#include <string>

#include "Lark/Base/Services.h"
#include "Lark/Controls/Input/Pickers/PickerWheel.h"
#include "Lark/Shell/CurrentUser.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::UserUnits;

namespace {

constexpr double InchesPerMeter = 39.37;

}

void DistancePicker::Open(std::string_view headline, PickerType pickerType, bool allowClear, double formerInches)
{
    _isMetric = Services::Need<Shell::CurrentUser>().Units.UseMetric();
    _hasFineUnit = pickerType == PickerType::CENTIMETERS;
    _headLine->SetText(headline);
    _clearButton->SetActive(allowClear);
    _mainUnit->SetText(_isMetric ? "m" : _hasFineUnit ? "ft" : "yds");
    _fineUnit->SetText(_isMetric ? "cm" : "in");
    _fineUnit->GetNode()->SetActive(_hasFineUnit);

    int const fineValues = _isMetric ? 10 : UserUnits::InchesPerFoot;
    std::array const counts{10, 10, 10, _hasFineUnit ? fineValues : 1, _hasFineUnit && _isMetric ? 10 : 1};
    for (size_t wheel = 0; wheel < counts.size(); ++wheel) {
        std::vector<std::string> values;
        for (int value = 0; value < counts[wheel]; ++value)
            values.push_back(std::to_string(value));
        _wheels.at(wheel)->GetNode()->SetActive(values.size() > 1);
        _wheels[wheel]->SetRows(values);
    }
    GoTo(formerInches);
    _formerInches = Inches();
}

void DistancePicker::GoTo(double inches)
{
    int const parts = !_hasFineUnit ? 1 : _isMetric ? 100 : UserUnits::InchesPerFoot; // Of the main unit.
    int const inchesPerUnit = UserUnits::InchesPerFoot * (_hasFineUnit ? 1 : UserUnits::FeetPerYard);
    int const value = int(std::lround(inches / (_isMetric ? InchesPerMeter : inchesPerUnit) * parts));
    int const whole = value / parts;
    int const fine = value % parts;
    std::array const digits{
        whole / 100, whole / 10 % 10, whole % 10, _isMetric ? fine / 10 : fine, _isMetric ? fine % 10 : 0};
    for (size_t wheel = 0; wheel < digits.size(); ++wheel)
        _wheels[wheel]->GoTo(digits[wheel]);
}

double DistancePicker::Inches() const
{
    auto const digit = [this](size_t wheel) { return _wheels[wheel]->Index(); };
    int const whole = 100 * digit(0) + 10 * digit(1) + digit(2);
    if (_isMetric)
        return (whole + digit(3) / 10.0 + digit(4) / 100.0) * InchesPerMeter;
    int const feet = _hasFineUnit ? whole : whole * UserUnits::FeetPerYard;
    return feet * UserUnits::InchesPerFoot + digit(3);
}

void DistancePicker::OnClick_SetValue()
{
    if (_formerInches > 0 && Inches() == _formerInches)
        return OnClick_Cancel();
    if (!StartClosing())
        return;
    OnValuePicked(Inches());
    Close();
}

void DistancePicker::OnClick_ClearValue()
{
    if (!StartClosing())
        return;
    OnValueCleared();
    Close();
}

void DistancePicker::OnClick_Cancel()
{
    if (!StartClosing())
        return;
    OnPickingCanceled();
    Close();
}

void DistancePicker::ClearRows()
{
    for (auto const& wheel : _wheels)
        wheel->Clear();
}

MemberTable const& DistancePicker::Members()
{
    static auto const table = MemberTable::Of<DistancePicker, PickerSheet>({
        Field<&DistancePicker::_headLine>(),
        Field<&DistancePicker::_mainUnit>(),
        Field<&DistancePicker::_fineUnit>(),
        Field<&DistancePicker::_clearButton>(),
        Field<&DistancePicker::_wheels>(),
        Handler<&DistancePicker::OnClick_SetValue>(),
        Handler<&DistancePicker::OnClick_ClearValue>(),
        Handler<&DistancePicker::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<DistancePicker>("DistancePicker");

}
