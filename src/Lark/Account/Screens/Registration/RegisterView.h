#pragma once

#include <optional>
#include <string>

#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/Model/SessionData.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class InputFieldWrapper;

}

namespace Lark::Stage {

class Button;
class ScrollView;
class Toggle;

}

namespace Lark::Account {

// The first registration step: name, email and password, which it keeps until the account is created. Skipped when
// registering through an external provider.
class RegisterView final : public MainViewController::SubView {
public:
    struct Data {
        Api::SessionProvider SessionProvider; // Empty for a registration by e-mail.
        std::string FirstName;
        std::string LastName;
        std::string Password; // Never logged.
        std::string Email;
    };
    Data RegistrationData;

    // Continues with the data from the external provider.
    static void RegisterWith(Api::SessionProvider provider, MainViewController& host);

    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    void ClearFields();

    Task<> OnClick_Register();
    void OnClick_RegisterWithApple();
    void OnToggle_UpdateRegisterButtonState();

    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    Task<> CheckEmail();
    Task<> HandleError(ErrorPtr error);
    Task<> OnAppleLogin(std::optional<Api::AppleAuthCredential> credential);
    void UpdateContinueButtonState();
    void OnPasswordRepeated();

    Handle<Controls::InputFieldWrapper> _firstNameInput;
    Handle<Controls::InputFieldWrapper> _lastNameInput;
    Handle<Controls::InputFieldWrapper> _emailInput;
    Handle<Controls::InputFieldWrapper> _passwordInput;
    Handle<Controls::InputFieldWrapper> _passwordVerifyInput;
    Handle<Stage::Toggle> _tosToggle;
    Handle<Stage::Node> _tosText;
    Handle<Stage::Node> _tosWarning; // Replaces it when the user tries to continue without accepting the terms.
    Handle<Stage::Button> _nextButton;
    Handle<Stage::Node> _signInWithApple;
    Handle<Stage::ScrollView> _scrollRect;
    Stage::LatestLoad _request{this};
};

}
