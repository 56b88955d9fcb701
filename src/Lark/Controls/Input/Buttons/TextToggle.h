#pragma once

#include <string>
#include <vector>

#include "Stage/Controls/Control.h"

namespace Lark::Controls {

// Switches the label on its node between two terms on each tap.
class TextToggle : public Stage::Control, public Stage::PointerClickHandler, public Stage::SubmitHandler {
public:
    static MemberTable const& Members();

    Stage::ControlEvent<bool> OnValueChanged;

    bool IsOn() const { return isOn; }
    void ToggleToState(bool state); // As if tapped, unless it has that state.

    void OnPointerClick(Stage::PointerEvent&) override { InternalToggle(); }
    void OnSubmit() override { InternalToggle(); }

protected:
    void OnStart() override { ShowText(); }

private:
    void InternalToggle();
    void ShowText();

    bool isOn = false;
    std::string trueText;
    std::string falseText;
};

// The label on its node shows the next one of several texts with every tap.
class MultiTextToggle : public Stage::Control, public Stage::PointerClickHandler, public Stage::SubmitHandler {
public:
    static MemberTable const& Members();

    Stage::ControlEvent<int> onValueChanged; // Index of the text.

    int SelectedIndex() const { return selectedIndex; }
    void SetValues(std::vector<std::string> texts);
    void SetValue(std::string const& value); // Doesn't raise the event. An unknown text is ignored.

    void OnPointerClick(Stage::PointerEvent&) override { SelectNext(); }
    void OnSubmit() override { SelectNext(); }

protected:
    void OnStart() override { ShowText(); }

private:
    void SelectNext();
    void ShowText();

    int selectedIndex = 0;
    std::vector<std::string> values;
    bool uppercaseFirst = true;
};

}
