/*
 * Tries to resume the stored session and, if that fails, shows the ways to sign in. Open hides the
 * controls and starts TryAutoLogin, which brings them back on an error. A click on Apple or Google
 * ends in a callback that stores the provider in _sessionProvider; Login and GoOnWithRegistration
 * both read it from there, so it must be set before either runs. Errors are sorted into refusals,
 * users without an account and the rest.
 */
#include "Lark/Account/Screens/SignIn/MainView.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"
#include "Lark/Account/Screens/SignIn/LoginScreenController.h"
#include "Lark/Account/Screens/SignIn/SignInBackdrop.h"
#include "Lark/Account/Screens/SignIn/SocialSignIn.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

void MainView::Open(MainViewController* parent, bool)
{
    SubView::Open(parent, /*previous=*/false);
    SceneNodeExtensions::SetActiveIfNeeded(_signInWithApple, SocialSignIn::IsAppleSupported());
    SceneNodeExtensions::SetActiveIfNeeded(_signInWithGoogle, SocialSignIn::IsGoogleSupported());
    ToggleUI(false);
    // Not awaited: the page is open at once, with its controls hidden, while the attempt runs on.
    TaskUtils::Forget(TryAutoLogin());
}

Task<> MainView::TryAutoLogin()
{
    auto const error = co_await _autoLogin.Only(Services::Need<Api::Session>().TryAutoLogin());
    if (error) { // Otherwise the session has told everybody, and the home page opens.
        Analytics::Log("MainView_Main");
        ToggleUI(true);
    }
    // Runs after either outcome, so a progress bar left from a registration doesn't stay above
    // this page.
    RegistrationProgressOverlay::Close();
    SlideAnimationDirection = Controls::Direction::Left;
}

void MainView::ToggleUI(bool value)
{
    SceneNodeExtensions::SetActiveIfNeeded(_hiddenSceneNodes, value);
    // The sheet moves when the controls appear, since it has to fit them: content 400 high gives
    // MoveSheet(-400, ...). Hiding leaves the sheet where it is.
    if (value)
        Parent()->Backdrop()->MoveSheet(-_content->Height(), _content.Get());
}

void MainView::OnPrevious(MainViewController* host)
{
    // Going back from the first page opens it again, which also repeats the automatic login.
    if (host)
        host->SwitchView<MainView>(/*previous=*/true);
}

void MainView::OnClick_OpenLogin() { TrySwitchView<LoginScreenController>(); }
void MainView::OnClick_OpenRegister() { TrySwitchView<RegisterView>(); }

// Callers may pass a null error, which does nothing. Any other is both logged and shown.
void MainView::HandleError(ErrorPtr const& error)
{
    if (!error)
        return;
    error->DebugLog();
    Analytics::LogError(error);
    PopupManager::Error(error);
}

Task<ErrorPtr> MainView::Login()
{
    // Blocks input until the server has answered, so no second attempt can overwrite
    // _sessionProvider in the meantime.
    Shell::LoadingIndicator::Scope const loading({.PreventInput = true});
    auto const result = co_await Services::Need<Api::ISession>().Login(_sessionProvider);
    co_return result.Error();
}

void MainView::GoOnWithRegistration()
{
    Log::Info("MainView: Register Part 2");
    RegisterView::RegisterWith(_sessionProvider, *Parent());
}

// ---- Apple

void MainView::OnClick_AppleLogin()
{
    Analytics::Log("AppleLoginButton");
    Services::Need<Api::AppleService>().Auth.Login(
        [this](auto const& credential) { TaskUtils::Forget(OnAppleLogin(credential)); });
}

Task<> MainView::OnAppleLogin(std::optional<Api::AppleAuthCredential> credential)
{
    if (!credential) {
        SocialSignIn::TryShowNoAppleConnection();
        co_return;
    }
    // Stored before Login, which takes no argument, and kept afterwards for a possible
    // registration.
    _sessionProvider = SocialSignIn::ToProvider(*credential);
    auto const error = co_await Login();
    // After a success the page switches to itself. Its Open runs TryAutoLogin again, so a new
    // session takes the same path as a stored one.
    if (error)
        OnAppleLoginFailed(error, *credential);
    else
        TrySwitchView<MainView>();
}

void MainView::OnAppleLoginFailed(ErrorPtr const& error, Api::AppleAuthCredential const& credential)
{
    // A refusal that was shown comes first, so nobody is sent to a registration that would be
    // refused as well. Then the credential decides: with enough data the registration opens,
    // without it the popup asks no more.
    if (SocialSignIn::TryShowRefusal(error, _sessionProvider))
        Analytics::LogError(error);
    else if (credential.HasValidInformationForRegistration())
        GoOnWithRegistration();
    else
        TaskUtils::Forget(PopupManager::Ok(Get("SignInWithApple"), Get("Error_AppleSignInFailed")));
}

// ---- Google

void MainView::OnClick_GoogleLogin()
{
    Analytics::Log("GoogleLoginButton");
    // Failures of the Google dialog and, through OnGoogleSignIn, those of our own login end in the
    // same handler.
    Services::Need<Api::IGoogleService>().SignIn([this](auto const& info) { TaskUtils::Forget(OnGoogleSignIn(info)); },
        [this](ErrorPtr const& error) { OnGoogleSignInFailed(error); });
}

Task<> MainView::OnGoogleSignIn(Api::GoogleSignInInfo info)
{
    // Without valid information there is no provider to build, so the attempt ends before the
    // server is asked.
    if (!info.IsValid()) {
        HandleError(Error::GoogleSignInInvalidUserInformation());
        co_return;
    }
    _sessionProvider = SocialSignIn::ToProvider(info);
    auto const error = co_await Login();
    if (error)
        OnGoogleSignInFailed(error);
    else
        TrySwitchView<MainView>();
}

void MainView::OnGoogleSignInFailed(ErrorPtr const& error)
{
    if (!error)
        return;
    // Tested from the most specific to the most general. A cancelled dialog is logged but not
    // shown, as the user knows of it. Unlike with Apple, the registration depends on the error and
    // not on what the credential holds.
    if (error->CompareTo(Error::GoogleSignInCanceled()))
        Analytics::Log("GoogleSignInCanceled", {{"message", error->Message}});
    else if (SocialSignIn::TryShowRefusal(error, _sessionProvider))
        Analytics::LogError(error);
    else if (Api::Connection::IsMissing(*error)) // There is no account yet.
        GoOnWithRegistration();
    else
        HandleError(error);
}

MemberTable const& MainView::Members()
{
    static auto const table = MemberTable::Of<MainView, SubView>({
        Field<&MainView::_signInWithApple>(),
        Field<&MainView::_signInWithGoogle>(),
        Field<&MainView::_hiddenSceneNodes>(),
        Field<&MainView::_content>(),
        Handler<&MainView::OnClick_OpenLogin>(),
        Handler<&MainView::OnClick_OpenRegister>(),
        Handler<&MainView::OnClick_AppleLogin>(),
        Handler<&MainView::OnClick_GoogleLogin>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MainView>("MainView");

}
