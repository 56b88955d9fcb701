/*
 * Declares the screen with the old password, the new one and its repetition, whose edits steer one
 * button.
 */
#pragma once

#include "Core/Task.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Controls {

class InputFieldWrapper;

}

namespace Lark::Stage {

class Button;
// A scoped enum has a known size without its values, so the handler below can take it by value.
enum class EndEditReason;

}

namespace Lark::Account {

// Changes the password of the signed-in user.
class ChangePasswordView final : public Shell::ViewBase {
public:
    void OnClick_Previous();
    Task<> OnChangePasswordButtonClicked();

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

private:
    void Clear();
    void OnValueChanged();
    void OnPasswordRepeated(std::string text, Stage::EndEditReason reason);
    // Does not check the length itself; OnChangePasswordButtonClicked does so before calling it.
    Task<> ChangePassword();

    Handle<Controls::InputFieldWrapper> oldPasswordObject;
    Handle<Controls::InputFieldWrapper> newPasswordObject;
    Handle<Controls::InputFieldWrapper> confirmPasswordObject;
    Handle<Stage::Button> actionButtonObject;
};

}
