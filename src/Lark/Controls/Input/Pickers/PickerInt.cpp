/*
 * Turns a range or list of numbers into wheel rows and translates the chosen row back into its
 * number. _values runs parallel to the rows, so the wheel's index finds the number for the
 * callback. Releasing the picker empties both, ready for the next Setup.
 */
#include "Lark/Controls/Input/Pickers/PickerInt.h"

#include <algorithm>
#include <numeric>

#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void PickerInt::Setup(std::string_view title, int from, int to, std::function<void(int)> callback,
    std::string_view subtitle, int startIndex, std::optional<int> startValue, bool showTime)
{
    std::vector<int> numbers(std::size_t(from < to ? to - from + 1 : 0));
    std::iota(numbers.begin(), numbers.end(), from);
    Setup(title, std::move(numbers), std::move(callback), subtitle, startIndex, startValue);
    // After the other Setup, which hides it.
    SceneNodeExtensions::SetActiveIfNeeded(_timeAbbreviation, showTime);
}

void PickerInt::Setup(std::string_view title, std::vector<int> content, std::function<void(int)> callback,
    std::string_view subtitle, int startIndex, std::optional<int> startValue)
{
    _values = std::move(content);
    // A start value overrules startIndex: in 5, 10, 15 the value 10 gives row 1, and the missing
    // 12 gives row 0.
    if (startValue) {
        auto const found = std::ranges::find(_values, *startValue);
        startIndex = found == _values.end() ? 0 : int(found - _values.begin());
    }
    std::vector<std::string> rows;
    for (auto const value : _values)
        rows.push_back(std::to_string(value));
    SceneNodeExtensions::SetActiveIfNeeded(_timeAbbreviation, false);
    // Kept only on success, since a picker that closed itself has already been cleared and must
    // not hold a callback in the pool.
    if (SetupWheel(title, subtitle, rows, startIndex))
        _callback = std::move(callback);
}

int PickerInt::GetCurrentValue() const
{
    // A negative index becomes huge as size_t, so one comparison covers both ends.
    auto const index = std::size_t(Index());
    return index < _values.size() ? _values[index] : 0;
}

void PickerInt::Answer()
{
    if (_callback)
        _callback(GetCurrentValue());
}

void PickerInt::ClearRows()
{
    PickerBase::ClearRows();
    _values.clear();
    _callback = {};
}

MemberTable const& PickerInt::Members()
{
    static auto const table = MemberTable::Of<PickerInt, PickerBase>({
        Field<&PickerInt::_timeAbbreviation>().Optional(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PickerInt>("PickerInt");

}
