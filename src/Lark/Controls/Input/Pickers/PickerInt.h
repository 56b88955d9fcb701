#pragma once

#include <optional>

#include "Lark/Controls/Input/Pickers/PickerBase.h"

namespace Lark::Controls {

// Chooses a number:
//
//     AppCanvas::Instance()->OpenResourceToView<PickerInt>("UI/Elements/PickerInt")
//         ->Setup("Start hole", 1, 18, [this](int hole) { ... });
//
// If the picker is embedded in a larger template, its owner reads GetCurrentValue instead and closes it.
class PickerInt : public PickerBase {
public:
    static MemberTable const& Members();

    // The range is inclusive. A range with fewer than two numbers closes the picker.
    void Setup(std::string_view title, int from, int to, std::function<void(int)> callback = {},
        std::string_view subtitle = {}, int startIndex = 0, std::optional<int> startValue = {}, bool showTime = false);
    void Setup(std::string_view title, std::vector<int> content, std::function<void(int)> callback = {},
        std::string_view subtitle = {}, int startIndex = 0, std::optional<int> startValue = {});

    int GetCurrentValue() const; // 0 without numbers.

protected:
    void Answer() override;
    void ClearRows() override;

private:
    Handle<Stage::Node> _timeAbbreviation; // Shown beside numbers of minutes.
    std::vector<int> _values;
    std::function<void(int)> _callback;
};

}
