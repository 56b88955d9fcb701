/*
 * Collects name, email address and password, or a sign-in with Apple, and leads into the country
 * step. OnCreate ties validators to the fields and the continue button to their results.
 * OnClick_Register checks the repeated password and the terms, then CheckEmail asks the server
 * about the address and fills RegistrationData. The Apple path tries to log in first and turns to
 * RegisterWith only if that fails. Server requests and the account question share _request.
 */
#include "Lark/Account/Screens/Registration/RegisterView.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/PasswordRules.h"
#include "Lark/Account/Screens/Registration/RegisterSelectCountryView.h"
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"
#include "Lark/Account/Screens/SignIn/LoginScreenController.h"
#include "Lark/Account/Screens/SignIn/MainView.h"
#include "Lark/Account/Screens/SignIn/NoConnection.h"
#include "Lark/Account/Screens/SignIn/SocialSignIn.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/TaggedText.h"

namespace Lark::Account {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;
using enum Controls::ValidationTriggerType;

namespace {

constexpr Shell::LoadingIndicator::Options Blocking{.ForceShow = true, .PreventInput = true};

bool IsFilled(std::string const& text) { return !text.empty(); }

// Whether there is something like an address in it. The server looks more closely.
bool HasEmail(std::string const& text)
{
    constexpr std::string_view Host = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-";
    auto const isOf = [&](std::size_t index, std::string_view others) {
        return index < text.size() && (Host.find(text[index]) != Host.npos || others.find(text[index]) != others.npos);
    };
    for (auto at = text.find('@'); at != std::string::npos; at = text.find('@', at + 1)) {
        auto const dot = text.find_first_not_of(Host, at + 1);
        if (at > 0 && isOf(at - 1, "_.+") && dot != std::string::npos && dot > at + 1 && text[dot] == '.'
            && isOf(dot + 1, "."))
            return true;
    }
    return false;
}

}

void RegisterView::OnCreate()
{
    SubView::OnCreate();
    _firstNameInput->AddValidationFunction(IsFilled, "Validation_FirstNameRequired", OnEndEdit);
    _lastNameInput->AddValidationFunction(IsFilled, "Validation_LastNameRequired", OnEndEdit);
    _emailInput->AddValidationFunction(IsFilled, "Validation_EmailRequired", OnEndEdit);
    _emailInput->AddValidationFunction(HasEmail, "PleaseEnterValidEmail", OnEndEdit);
    _passwordInput->AddValidationFunction(IsFilled, "Validation_PasswordRequired", OnEndEdit);
    _passwordInput->AddValidationFunction(
        [](auto const& text) { return PasswordRules::IsLongEnough(text); }, "LoginView_Min_Password", OnEndEdit);
    // Runs under Custom, unlike the others, and OnClick_Register asks for it. It reads the
    // password at that moment, so a later edit of either field counts.
    _passwordVerifyInput->AddValidationFunction(
        [this](auto const& text) { return text == _passwordInput->Text(); }, "Validation_PasswordDoesNotMatch", Custom);
    for (auto const& field : {_firstNameInput, _lastNameInput, _emailInput, _passwordInput, _passwordVerifyInput})
        field->OnValidated = [this] { UpdateContinueButtonState(); };
    _passwordVerifyInput->OnEntered = [this] { OnPasswordRepeated(); };
    UpdateContinueButtonState();
}

void RegisterView::RegisterWith(Api::SessionProvider provider, MainViewController& host)
{
    // Replaces all of the data, so that names or a password from a form sent earlier do not go
    // along with the provider.
    host.GetSubView<RegisterView>()->RegistrationData = {.SessionProvider = std::move(provider)};
    host.SwitchView<RegisterSelectCountryView>();
}

void RegisterView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    DisplayProgress();
    SceneNodeExtensions::SetActiveIfNeeded(_signInWithApple, SocialSignIn::IsAppleSupported());
    _scrollRect->SetVerticalPosition(1);
}

void RegisterView::OnPrevious(MainViewController* host)
{
    // Open leaves the fields alone, so the form is still filled on coming back from the country
    // step; going back to the main view empties it.
    ClearFields();
    host->SwitchView<MainView>(/*previous=*/true);
}

void RegisterView::ClearFields()
{
    for (auto const& field : {_firstNameInput, _lastNameInput, _emailInput, _passwordInput, _passwordVerifyInput})
        field->Clear();
    _tosToggle->SetIsOn(false);
    RegistrationData = {};
}

void RegisterView::UpdateContinueButtonState()
{
    // The repeated password and the terms are left out: the button does not wait for them, and a
    // press shows what is missing.
    _nextButton->SetInteractable(_firstNameInput->GetInputIsValid(OnEndEdit)
        && _lastNameInput->GetInputIsValid(OnEndEdit) && _emailInput->GetInputIsValid(OnEndEdit)
        && _passwordInput->GetInputIsValid(OnEndEdit));
}

// Leaves the button alone. It takes back the warning that a press without consent has put in place
// of the text.
void RegisterView::OnToggle_UpdateRegisterButtonState()
{
    _tosText->SetActive(true);
    _tosWarning->SetActive(false);
}

void RegisterView::OnPasswordRepeated() { _nextButton->Click(); }

Task<> RegisterView::OnClick_Register()
{
    // Both checks run before either is acted on, so a wrong repetition and missing consent show up
    // at the same press.
    bool const isRepeated = _passwordVerifyInput->ValidateInput(Custom);
    bool const isAccepted = _tosToggle->IsOn();
    _tosText->SetActive(isAccepted);
    _tosWarning->SetActive(!isAccepted);
    if (isRepeated && isAccepted)
        co_await CheckEmail();
}

Task<> RegisterView::CheckEmail()
{
    LoadingIndicator::Scope const loading(Blocking);
    auto const error =
        co_await _request.Only(Services::Need<Api::UserAPI>().ValidateEmail(_emailInput->Text(), /*strict=*/false));
    if (error) {
        // Not awaited: CheckEmail has to end here so that its blocking indicator goes away while
        // HandleError waits for an answer in the popup.
        TaskUtils::Forget(HandleError(error));
        co_return;
    }
    // Filled by position, so the order has to follow the struct: first name, last name, password,
    // address. A provider from an earlier Apple attempt is dropped.
    RegistrationData = {
        {}, _firstNameInput->Text(), _lastNameInput->Text(), _passwordInput->Text(), _emailInput->Text()};
    TrySwitchView<RegisterSelectCountryView>();
}

Task<> RegisterView::HandleError(ErrorPtr error)
{
    auto const hasAccount = Error::Make({}, ErrorCode::Account, 10);
    // This one error leads to a question: on OK the login view opens with the address filled in,
    // on any other answer the form stays.
    if (error->CompareTo(hasAccount)) {
        auto const email = "<b>" + Texts::Outside(_emailInput->Text()) + "</b>";
        auto const answer = co_await _request.Only(PopupManager::Show("DoYouHaveAccount", {email}));
        if (answer != "OK")
            co_return;
        RegistrationProgressOverlay::Close();
        TrySwitchView<LoginScreenController>();
        Parent()->GetSubView<LoginScreenController>()->SetAccount(_emailInput->Text());
        co_return;
    }
    if (!TryShowNoConnection(error))
        PopupManager::Error(error);
    Analytics::LogError(Error::AppleRegisterError());
}

void RegisterView::OnClick_RegisterWithApple()
{
    Services::Need<Api::AppleService>().Auth.Login(
        [this](auto const& credential) { TaskUtils::Forget(OnAppleLogin(credential)); });
}

// Takes the credential by value, since the callback's reference may not last until the login
// answers.
Task<> RegisterView::OnAppleLogin(std::optional<Api::AppleAuthCredential> credential)
{
    if (!credential) {
        if (!SocialSignIn::TryShowNoAppleConnection())
            PopupManager::Error(Get("RegisterView_AppleLoginError"));
        Analytics::LogError(Error::AppleLoginError());
        co_return;
    }
    auto const provider = SocialSignIn::ToProvider(*credential);
    LoadingIndicator::Scope const loading(Blocking);
    auto const result = co_await _request.Only(Services::Need<Api::ISession>().Login(provider));
    // The order matters. A successful login opens the main view, an error that TryShowRefusal has
    // taken ends here, and another one starts a registration if the credential holds enough for
    // it. Apple passes on name and address only at the first authorisation, so a later attempt may
    // lack them and ends in the popup.
    if (!result.Error())
        TrySwitchView<MainView>();
    else if (SocialSignIn::TryShowRefusal(result.Error(), provider))
        Analytics::LogError(result.Error());
    else if (credential->HasValidInformationForRegistration())
        RegisterWith(provider, *Parent());
    else
        TaskUtils::Forget(PopupManager::Ok(Get("SignInWithApple"), Get("RegisterView_AppleRevoke")));
}

MemberTable const& RegisterView::Members()
{
    static auto const table = MemberTable::Of<RegisterView, SubView>({
        Field<&RegisterView::_firstNameInput>(),
        Field<&RegisterView::_lastNameInput>(),
        Field<&RegisterView::_emailInput>(),
        Field<&RegisterView::_passwordInput>(),
        Field<&RegisterView::_passwordVerifyInput>(),
        Field<&RegisterView::_tosToggle>(),
        Field<&RegisterView::_tosText>(),
        Field<&RegisterView::_tosWarning>(),
        Field<&RegisterView::_nextButton>(),
        Field<&RegisterView::_signInWithApple>(),
        Field<&RegisterView::_scrollRect>(),
        Handler<&RegisterView::OnClick_Register>(),
        Handler<&RegisterView::OnClick_RegisterWithApple>(),
        Handler<&RegisterView::OnToggle_UpdateRegisterButtonState>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegisterView>("RegisterView");

}
