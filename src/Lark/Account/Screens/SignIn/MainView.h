#pragma once

#include <optional>
#include <vector>

#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/Model/SessionData.h"
#include "Stage/LatestLoad.h"

namespace Lark::Account {

// The welcome page. Resumes the stored session if there is one, and otherwise offers the ways to sign in.
class MainView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    void ToggleUI(bool value);

    void OnClick_OpenLogin();
    void OnClick_OpenRegister();
    void OnClick_AppleLogin();
    void OnClick_GoogleLogin();

    static void HandleError(ErrorPtr const& error);

    static MemberTable const& Members();

private:
    Task<> TryAutoLogin();
    Task<> OnAppleLogin(std::optional<Api::AppleAuthCredential> credential);
    void OnAppleLoginFailed(ErrorPtr const& error, Api::AppleAuthCredential const& credential);
    Task<> OnGoogleSignIn(Api::GoogleSignInInfo info);
    void OnGoogleSignInFailed(ErrorPtr const& error);
    Task<ErrorPtr> Login();
    void GoOnWithRegistration(); // For a user whom the external provider knows but who has no Lark account.

    Api::SessionProvider _sessionProvider; // Of the last attempt.
    Handle<Stage::Node> _signInWithApple;
    Handle<Stage::Node> _signInWithGoogle;
    std::vector<Handle<Stage::Node>> _hiddenSceneNodes; // Hidden until it is clear that nobody is signed in.
    Handle<Stage::Node> _content; // Lies on the sheet.
    Stage::LatestLoad _autoLogin{this};
};

}
