/*
 * Declares a wheel picker for texts that answers through one of two callbacks, chosen by the setup
 * method called.
 */
#pragma once

#include "Lark/Controls/Input/Pickers/PickerBase.h"

namespace Lark::Controls {

// Picks a string, or its index:
//
//     AppCanvas::Instance()->OpenResourceToView<PickerString>("UI/Elements/PickerString")
//         ->SetupForOrder("Tee", names, [this](int index) { ... });
class PickerString : public PickerBase {
public:
    static MemberTable const& Members();

    // Without texts the picker closes.
    void SetupForValue(std::string_view title, std::vector<std::string> content,
        std::function<void(std::string const&)> valueCallback, std::string_view subtitle = {}, int startIndex = 0);
    // startOrder counts rows from 0; the wheel clamps it to the rows it has.
    void SetupForOrder(std::string_view title, std::vector<std::string> content, std::function<void(int)> indexCallback,
        std::string_view subtitle = {}, int startOrder = 0);

protected:
    void Answer() override;
    void ClearRows() override;

private:
    // In the order of the wheel's rows, so that its index finds the text.
    std::vector<std::string> _values;
    std::function<void(std::string const&)> _valueCallback;
    std::function<void(int)> _indexCallback;
};

}
