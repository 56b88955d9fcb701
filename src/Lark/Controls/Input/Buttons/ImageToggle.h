#pragma once

#include <optional>
#include <string>

#include "Stage/Controls/Control.h"

namespace Lark::Controls {

// Switches between two images on each tap, or between two icons if the node has a label.
class ImageToggle : public Stage::Control, public Stage::PointerClickHandler, public Stage::SubmitHandler {
public:
    static MemberTable const& Members();

    Stage::ControlEvent<bool> OnValueChanged;

    bool IsOn() const { return isOn; }
    void SetIsOn(bool value); // Doesn't raise the event.

    void OnPointerClick(Stage::PointerEvent&) override { InternalToggle(); }
    void OnSubmit() override { InternalToggle(); }

protected:
    void OnStart() override { UpdateSprite(); }

private:
    void InternalToggle();
    void UpdateSprite();

    bool isOn = false;
    bool ZeroAlphaOnFalse = false;
    Stage::Color EnabledImageColor; // Defaults to that of the picture.
    std::string trueSprite;
    std::string falseSprite;
    std::optional<Stage::Color> _originalColor;
};

}
