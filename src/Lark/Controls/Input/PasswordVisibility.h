#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class InputField;
class TextField;
class Toggle;

}

namespace Lark::Controls {

// The eye of a password field.
class InputFieldPasswordToggle : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnClick_TogglePasswordVisibility();

protected:
    void OnEnable() override { ShowIcon(); } // The form hides the password whenever it opens.

private:
    void ShowIcon();

    Handle<Stage::InputField> _inputField;
    Handle<Stage::Node> _visibleIcon; // While the password can be read.
    Handle<Stage::Node> _hiddenIcon;
};

// The same for a plain field, as a toggle that is on while the password can be read.
class PasswordVisibilityToggle : public Stage::Component {
public:
    static MemberTable const& Members();

    void UpdatePasswordVisibility();

protected:
    void OnEnable() override;

private:
    Handle<Stage::TextField> _input;
    Handle<Stage::Toggle> _toggle;
};

}
