#pragma once

#include <string_view>
#include <vector>

#include "Lark/Controls/Input/Pickers/PickerBase.h"

namespace Lark::Setup {

// Picks a distance in the user's units, digit by digit, and answers in inches: UI/Elements/PickerDistance.
class DistancePicker final : public Controls::PickerSheet, public Controls::IPickable<double> {
public:
    enum class PickerType {
        CENTIMETERS = 0, // Metres and centimetres, or feet and inches.
        NOCENTIMETERS = 1, // Whole metres or yards.
    };

    static MemberTable const& Members();
    // The wheels begin with a former result. It stays as exact as it was unless another distance is chosen.
    void Open(std::string_view headline, PickerType pickerType, bool allowClear, double formerInches);
    void OnClick_Cancel();

private:
    void OnClick_SetValue();
    void OnClick_ClearValue();
    void GoTo(double inches);
    double Inches() const;
    void ClearRows() override;
    void ForgetListeners() override { RemoveListeners(); }

    Handle<Stage::Label> _headLine;
    Handle<Stage::Label> _mainUnit;
    Handle<Stage::Label> _fineUnit;
    Handle<Stage::Node> _clearButton;
    std::vector<Handle<Controls::PickerWheel>> _wheels; // Three for the main unit, two for the fine one.
    bool _isMetric = true;
    bool _hasFineUnit = true;
    double _formerInches = 0; // As the wheels showed them.
};

}
