/*
 * Signs the user in with a typed email and password, or with Apple. The typed way goes from the
 * button or the enter key through OnClick_Login to Login, and any error to HandleError, which
 * picks the toast and logs. The Apple way starts in OnClick_AppleLogin, whose callback runs
 * OnAppleLogin; that one may lead on to the registration. Both ways empty the fields after a
 * success.
 */
#include "Lark/Account/Screens/SignIn/LoginScreenController.h"

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Account/Screens/PasswordRules.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Lark/Account/Screens/SignIn/FBForgotPasswordOverlay.h"
#include "Lark/Account/Screens/SignIn/ForgotPasswordView.h"
#include "Lark/Account/Screens/SignIn/NoConnection.h"
#include "Lark/Account/Screens/SignIn/SocialSignIn.h"
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;
using Controls::ValidationTriggerType;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

void LoginScreenController::OnCreate()
{
    SubView::OnCreate();
    for (auto const& field : {_username, _password}) {
        // Fails when this page says so, without a message.
        field->AddValidationFunction([](auto const&) { return false; }, {}, ValidationTriggerType::Custom);
        field->OnValidated = [this] { UpdateLoginButtonState(); };
    }
    // Enter in the password field acts as a click on the button, so both take the same path.
    _password->OnEntered = [this] { OnPasswordEntered(); };
}

void LoginScreenController::Open(MainViewController* parent, bool)
{
    // The page opens the same way whether it is reached forwards or backwards. The fields keep
    // their texts, so the button has to be worked out anew below.
    SubView::Open(parent, /*previous=*/false);
    SceneNodeExtensions::SetActiveIfNeeded(_signInWithApple, SocialSignIn::IsAppleSupported());
    UpdateLoginButtonState();
}

void LoginScreenController::UpdateLoginButtonState()
{
    // Tests for empty, not for blank: two spaces in each field enable the button, and
    // OnClick_Login then refuses them with the toast for wrong credentials.
    _loginButton->SetInteractable(!_password->Text().empty() && !_username->Text().empty());
}

void LoginScreenController::OnPrevious(MainViewController* host)
{
    // Set before the switch, because the page that opens uses the direction and then puts it back
    // to Left.
    SlideAnimationDirection = Controls::Direction::Right;
    host->SwitchToPreviousView();
}

void LoginScreenController::OnClick_Register() { TrySwitchView<RegisterView>(); }
void LoginScreenController::OnClick_ForgotPassword()
{
    auto const email = _username->Text();
    _password->Clear(); // A new one will be typed.
    TrySwitchView<ForgotPasswordView>();
    // Has to follow the switch, since the Open of that page empties its field and would wipe an
    // address set earlier.
    if (Parent())
        Parent()->GetSubView<ForgotPasswordView>()->SetEmail(email);
}

void LoginScreenController::OnPasswordEntered() { _loginButton->Click(); }

Task<> LoginScreenController::OnClick_Login()
{
    if (Text::IsBlank(_username->Text()) || Text::IsBlank(_password->Text()))
        ShowErrorToast(InvalidCredentialsKey);
    else
        co_await Login();
}

Task<> LoginScreenController::Login()
{
    // Lives to the end of the coroutine, so input stays locked while the user's record is loaded
    // too, not just during the login.
    LoadingIndicator::Scope const loading({.PreventInput = true});
    auto const result = co_await Services::Need<Api::ISession>().Login(_username->Text(), _password->Text());
    if (result.Error()) {
        HandleError(result.Error());
    } else {
        // The result of the refresh is dropped on purpose: the login itself has succeeded, and the
        // welcome screen opens even if there is no user yet, with Gender::male in its place.
        auto& currentUser = Services::Need<Shell::CurrentUser>();
        (void)co_await currentUser.Refresh();
        auto const user = currentUser.User();
        Account::WelcomeScreen::Open(user ? user->Gender : Gender::male, /*showOnboarding=*/false);
        ClearFields();
    }
}

// Sorts the error into three cases: the account is refused, the connection is missing, or anything
// else. The first marks the fields and replaces the error that is logged; the other two log the
// one that came in.
void LoginScreenController::HandleError(ErrorPtr const& error)
{
    auto const isRefused = [&](ErrorPtr const& reason) { return error->CompareTo(reason); };
    auto reported = error;
    if (isRefused(Error::InactiveUser()) || isRefused(Error::InvalidCredentials())) {
        bool const isInactive = isRefused(Error::InactiveUser());
        // Triggers the validation function from OnCreate that fails each time, so both fields
        // count as invalid although neither is empty.
        _username->ValidateInput(ValidationTriggerType::Custom);
        _password->ValidateInput(ValidationTriggerType::Custom);
        ShowErrorToast(isInactive ? InactiveAccountKey : InvalidCredentialsKey);
        // The overlay comes on top of the toast, and just for wrong credentials: an inactive
        // account would not be helped by a new password.
        if (!isInactive && PasswordRules::IsLegacy(_username->Text()))
            FBForgotPasswordOverlay::Open(Parent());
        // A fresh error that names this page as its source, so the log tells where the refusal was
        // met.
        reported =
            (isInactive ? Error::InactiveUser() : Error::InvalidCredentials())->SetSource("LoginScreenController");
    } else if (!TryShowNoConnection(error)) {
        // Reached when TryShowNoConnection returned false, so the user sees one message and not
        // two.
        ShowErrorToast(GenericErrorKey);
    }
    Analytics::LogError(reported, {{"event_action", "LoginScreenController"}});
}

void LoginScreenController::ShowErrorToast(char const* localizationKey)
{
    _errorToast->Show(localizationKey);
    _password->SetFailedColor();
    _username->SetFailedColor();
}

void LoginScreenController::SetAccount(std::string const& email) { _username->SetText(email); }

void LoginScreenController::ClearFields()
{
    _password->Clear();
    _username->Clear();
}

void LoginScreenController::OnClick_AppleLogin()
{
    Services::Need<Api::AppleService>().Auth.Login(
        [this](auto const& credential) { TaskUtils::Forget(OnAppleLogin(credential)); });
}

Task<> LoginScreenController::OnAppleLogin(std::optional<Api::AppleAuthCredential> credential)
{
    // No credential means that the Apple dialog ended without a sign-in. There is nothing to send,
    // so at most a missing connection is shown.
    if (!credential) {
        SocialSignIn::TryShowNoAppleConnection();
        co_return;
    }
    auto const provider = SocialSignIn::ToProvider(*credential);
    LoadingIndicator::Scope const loading;
    auto const result = co_await Services::Need<Api::ISession>().Login(provider);
    // The order matters. If the page has been closed in the meantime, the error is just logged:
    // the test for IsOpen comes first, so no refusal is shown and no registration starts. On an
    // open page a refusal that was shown ends the matter, then a credential with enough data leads
    // to the registration, and what is left gets a popup.
    if (!result.Error())
        ClearFields();
    else if (!IsOpen() || SocialSignIn::TryShowRefusal(result.Error(), provider))
        Analytics::LogError(result.Error(), {{"event_action", "LoginScreenController"}});
    else if (credential->HasValidInformationForRegistration())
        RegisterView::RegisterWith(provider, *Parent());
    else
        TaskUtils::Forget(PopupManager::Ok(Get("SignInWithApple"), Get("Error_AppleSignInFailed")));
}

MemberTable const& LoginScreenController::Members()
{
    static auto const table = MemberTable::Of<LoginScreenController, SubView>({
        Field<&LoginScreenController::_username>(),
        Field<&LoginScreenController::_password>(),
        Field<&LoginScreenController::_errorToast>(),
        Field<&LoginScreenController::_loginButton>(),
        Field<&LoginScreenController::_signInWithApple>(),
        Handler<&LoginScreenController::OnClick_Previous>(),
        Handler<&LoginScreenController::OnClick_Register>(),
        Handler<&LoginScreenController::OnClick_ForgotPassword>(),
        Handler<&LoginScreenController::OnClick_Login>(),
        Handler<&LoginScreenController::OnClick_AppleLogin>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<LoginScreenController>("LoginScreenController");

}
