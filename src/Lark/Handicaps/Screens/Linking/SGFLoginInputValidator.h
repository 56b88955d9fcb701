#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Stage {
class InputField;
}

namespace Lark::Handicaps {

// Beside a single field for a whole Swedish golf id. It puts the dash in, and closes the keyboard once an id that was
// typed from its beginning is complete.
class SGFLoginInputValidator final : public Stage::Component {
public:
    static MemberTable const& Members();

    bool IsValid() const;

private:
    void OnCreate() override;
    void OnSelectionChanged(bool isSelected);
    void OnValueChanged(std::string input);

    Handle<Stage::InputField> _inputField;
    bool _autoHideKeyboard = false;
};

}
