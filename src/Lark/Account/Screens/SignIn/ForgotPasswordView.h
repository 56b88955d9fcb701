/*
 * Declares the page that asks for a reset link. Its controller opens it, SetEmail may then fill in
 * an address, and the click handlers either send the request or go back to the login.
 */
#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class InputFieldWrapper;

}

namespace Lark::Stage {

class Button;

}

namespace Lark::Account {

// Requests an email with a link to reset the password.
class ForgotPasswordView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnBackKey() override { OnClick_Previous(); }

    void SetEmail(std::string const& email); // After Open, which empties the field.

    void OnClick_Previous();
    Task<> OnClick_ResetPassword();

    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    // Takes the address by value, since the coroutine still needs it after waiting, when the field
    // may hold another text.
    Task<> ResetPassword(std::string email);

    Handle<Controls::InputFieldWrapper> _emailInput;
    Handle<Stage::Button> _sendButton;
    Stage::LatestLoad _confirmation{this};
};

}
