/*
 * Offers texts on a wheel and answers with the chosen text or its index, depending on which setup
 * was used. Both setups fill the wheel in the same way and differ in the callback they store;
 * releasing the picker drops texts and callbacks.
 */
#include "Lark/Controls/Input/Pickers/PickerString.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void PickerString::SetupForValue(std::string_view title, std::vector<std::string> content,
    std::function<void(std::string const&)> valueCallback, std::string_view subtitle, int startIndex)
{
    _values = std::move(content);
    if (SetupWheel(title, subtitle, _values, startIndex))
        _valueCallback = std::move(valueCallback);
}

void PickerString::SetupForOrder(std::string_view title, std::vector<std::string> content,
    std::function<void(int)> indexCallback, std::string_view subtitle, int startOrder)
{
    _values = std::move(content);
    if (SetupWheel(title, subtitle, _values, startOrder))
        _indexCallback = std::move(indexCallback);
}

void PickerString::Answer()
{
    auto const index = Index();
    // The bounds check guards the lookup in _values; the index callback needs no lookup and gets
    // the row as it is.
    if (_valueCallback && std::size_t(index) < _values.size())
        _valueCallback(_values[std::size_t(index)]);
    if (_indexCallback)
        _indexCallback(index);
}

void PickerString::ClearRows()
{
    PickerBase::ClearRows();
    _values.clear();
    // Both go, or a pooled picker set up the other way next would answer twice.
    _valueCallback = {};
    _indexCallback = {};
}

MemberTable const& PickerString::Members()
{
    static auto const table = MemberTable::Of<PickerString, PickerBase>({});
    return table;
}

static ComponentType const Registered = ComponentType::Add<PickerString>("PickerString");

}
