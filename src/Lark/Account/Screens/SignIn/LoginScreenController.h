/*
 * Declares the page for signing in with typed credentials or with Apple. The public handlers are
 * bound by name through the member table, and the private coroutines do the work behind them. The
 * handles are filled from the template before the page is used.
 */
#pragma once

#include <optional>
#include <string>

#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Lark/Api/AppleService.h"

namespace Lark::Controls {

class InputFieldWrapper;
class ToastMessage;

}

namespace Lark::Stage {

class Button;

}

namespace Lark::Account {

// The login with e-mail and password.
class LoginScreenController final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    void OnClick_Previous() { OnPrevious(Parent()); }
    void OnClick_Register();
    void OnClick_ForgotPassword();
    Task<> OnClick_Login();
    void OnClick_AppleLogin();

    void SetAccount(std::string const& email);
    // Empties both fields, so that no password stays behind on a page that is kept for later use.
    void ClearFields();

    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    // These are keys of texts, not texts: ShowErrorToast passes them on to the toast.
    static constexpr char InvalidCredentialsKey[] = "LoginView_Incorrect_Credentials";
    static constexpr char GenericErrorKey[] = "LoginView_Generic_Error";
    static constexpr char InactiveAccountKey[] = "LoginView_Inactive_Account";

    // Expects that OnClick_Login has turned away blank input.
    Task<> Login();
    void HandleError(ErrorPtr const& error);
    Task<> OnAppleLogin(std::optional<Api::AppleAuthCredential> credential);
    void UpdateLoginButtonState();
    void OnPasswordEntered();
    void ShowErrorToast(char const* localizationKey);

    Handle<Controls::InputFieldWrapper> _username;
    Handle<Controls::InputFieldWrapper> _password;
    Handle<Controls::ToastMessage> _errorToast;
    Handle<Stage::Button> _loginButton;
    Handle<Stage::Node> _signInWithApple;
};

}
