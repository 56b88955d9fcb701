/*
 * Shows whether a sign-in provider is linked to the account and lets the golfer change that. A
 * click leads to Link or Unlink, depending on the present state. Link runs the provider's sign-in,
 * whose callbacks turn its token or code into a request that Finish awaits; Unlink asks for
 * confirmation before its request. Errors from the requests end in Report, and the row is redrawn
 * when ProviderAPI announces a change.
 */
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Account/Screens/PasswordRules.h"
#include "Lark/Account/Screens/Settings/ISettingsRow.h"
#include "Lark/Account/Screens/SignIn/SocialSignIn.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/LocalIdentityProvider.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using Settings::LoginProviderType;
using Shell::LoadingIndicator;
using Shell::PopupManager;
namespace ProviderAPI = Handicaps::ProviderAPI;

// Links the account to Google or Apple, so that the golfer can sign in there, or removes the link.
class UISettingsLinkAccount final : public Stage::Component, public ISettingsRow {
public:
    static MemberTable const& Members();

    void Init(Settings::SettingConfig const& config) override;

private:
    static Api::IGoogleService& Google() { return Services::Need<Api::IGoogleService>(); }
    static Api::AuthenticationController& Apple() { return Services::Need<Api::AppleService>().Auth; }

    std::string ProviderName() const { return std::string(EnumText(_provider)); }
    // Asked anew each time, so the row keeps no copy of the state that could go stale.
    bool IsLinked() const { return ProviderAPI::GetLinkedProvider(ProviderName()).has_value(); }

    void Setup();
    void OnClick_Change();
    void Link();
    void OnGoogleSignIn(Api::GoogleSignInInfo const& info);
    void OnGoogleSignInFailed(ErrorPtr const& error);
    void OnAppleLogin(std::optional<Api::AppleAuthCredential> const& credential);
    Task<> Finish(Task<Result<ProviderAPI::Accounts>> linking);
    Task<> Unlink();
    static void Report(ErrorPtr const& error);

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _buttonText;
    Handle<Stage::Node> _googleLogo;
    Handle<Stage::Node> _appleLogo;
    Stage::Color _connectTextColor;
    Stage::Color _disconnectTextColor;

    LoginProviderType _provider{};
    Subscription _providersChanged;
};

void UISettingsLinkAccount::Init(Settings::SettingConfig const& config)
{
    _provider = config.LoginProviderType;
    // Finish and Unlink don't call Setup, so this subscription is what updates the button after a
    // link was added or removed.
    _providersChanged = ProviderAPI::OnProvidersChanged().Add([this] {
        if (IsActiveAndEnabled())
            Setup();
    });
    Setup();
}

void UISettingsLinkAccount::Setup()
{
    bool const isGoogle = _provider == LoginProviderType::Google;
    bool const isApple = _provider == LoginProviderType::Apple;
    // The row hides itself if its provider's sign-in isn't supported here, or if the entry names
    // neither Google nor Apple.
    GetNode()->SetActive((isGoogle && Google().IsSignInSupported()) || (isApple && Apple().IsAuthSupported()));
    _googleLogo->SetActive(isGoogle);
    _appleLogo->SetActive(isApple);
    _title->SetText(ProviderName());
    _buttonText->SetTerm(IsLinked() ? "AccountView_Logout" : "AccountView_Login");
    _buttonText->SetColor(IsLinked() ? _disconnectTextColor : _connectTextColor);
}

void UISettingsLinkAccount::OnClick_Change()
{
    if (IsLinked())
        TaskUtils::Forget(Unlink());
    else
        Link();
}

// The provider's own sign-in covers the screen meanwhile.
void UISettingsLinkAccount::Link()
{
    // The sign-in may end after the row has gone, so the callbacks hold a handle and test it
    // instead of using this.
    Handle<UISettingsLinkAccount> const row(this);
    if (_provider == LoginProviderType::Apple) {
        // Apple has a single callback, which gets no credential when the login fails. Google has
        // one for each outcome.
        Apple().Login([row](auto const& credential) {
            if (row)
                row->OnAppleLogin(credential);
        });
        return;
    }
    Google().SignIn(
        [row](Api::GoogleSignInInfo const& info) {
            if (row)
                row->OnGoogleSignIn(info);
        },
        [row](ErrorPtr error) {
            if (row)
                row->OnGoogleSignInFailed(error);
        });
}

void UISettingsLinkAccount::OnGoogleSignIn(Api::GoogleSignInInfo const& info)
{
    // Without valid user information there is nothing to link, so no request is made.
    if (!info.IsValid())
        return Report(Error::GoogleSignInInvalidUserInformation()->SetSource("UISettingsLinkAccount"));
    Handicaps::RequestFields const fields{{"token", info.IdToken}, {"platform", info.Platform}};
    TaskUtils::Forget(Finish(ProviderAPI::Link("google", fields)));
}

void UISettingsLinkAccount::OnGoogleSignInFailed(ErrorPtr const& error)
{
    // Cancelling is the golfer's own choice: it is logged, but no popup appears.
    if (error == Error::GoogleSignInCanceled())
        Analytics::Log("GoogleSignInCanceled", {{"message", error->Message}});
    else
        Report(error);
}

void UISettingsLinkAccount::OnAppleLogin(std::optional<Api::AppleAuthCredential> const& credential)
{
    if (!credential) {
        // A cancelled and a failed login both arrive without a credential; only the last error
        // tells them apart.
        bool const isCancelled =
            Apple().LastError() && Apple().LastError()->Code == Api::LocalIdentityProvider::Cancelled;
        // Nothing is shown after a cancel. After a failure TryShowNoAppleConnection goes first,
        // and the general message follows only if it returns false.
        if (!isCancelled && !SocialSignIn::TryShowNoAppleConnection())
            PopupManager::Error(Texts::ScriptLocalization::Get("RegisterView_AppleLoginError"));
        Analytics::Log("Error_Popups_Account", {{"event_action", "LinkAccountView_AppleLogin"}});
        return;
    }
    TaskUtils::Forget(Finish(ProviderAPI::Link("apple", credential->AuthorizationCode.Data)));
}

// Awaits the link request of either provider while the indicator blocks input. After the wait it
// uses no member of the row, which may have gone by then.
Task<> UISettingsLinkAccount::Finish(Task<Result<ProviderAPI::Accounts>> linking)
{
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const linked = co_await linking;
    Report(linked.Error());
}

// Removes the link only on the answer "OK". What is needed after the waits is copied into locals
// beforehand and the rest goes through static methods, so the row's own fields aren't read once
// the question is open.
Task<> UISettingsLinkAccount::Unlink()
{
    bool const isGoogle = _provider == LoginProviderType::Google;
    auto const name = ProviderName();
    auto const user = Shell::SignedInUser();
    // True if removing this link leaves no other way to sign in. On the Google row, an account
    // with no password and no Apple link gets "UnlinkLastWayIn"; with either of them it gets
    // "ConfirmUnlinkGoogleAccount".
    bool const isLastWayIn = user && PasswordRules::HasNoPassword(user->Account)
        && !ProviderAPI::GetLinkedProvider(isGoogle ? "apple" : "google");
    auto const question = isLastWayIn ? "UnlinkLastWayIn"
        : isGoogle                    ? "ConfirmUnlinkGoogleAccount"
                                      : "ConfirmUnlinkAppleAccount";
    auto const answer = co_await PopupManager::Show(question, {name});
    // Opens the password page and then returns at the next test, as this answer isn't "OK" either.
    // The link stays.
    if (answer == "ChoosePassword")
        Shell::Router::Next("/changepassword");
    if (answer != "OK")
        co_return;
    // Starts after the answer, so that it covers the request and not the question.
    LoadingIndicator::Scope const loading;
    auto const error = co_await ProviderAPI::Unlink(name);
    if (!error && isGoogle)
        Google().SignOut(); // So that the next link asks which account.
    Report(error);
}

// Takes null as success, so that callers can pass on the error of a request without testing it.
void UISettingsLinkAccount::Report(ErrorPtr const& error)
{
    if (!error)
        return;
    error->DebugLog("UISettingsLinkAccount: ");
    Analytics::LogError(error);
    PopupManager::Error(error);
}

MemberTable const& UISettingsLinkAccount::Members()
{
    static auto const table = MemberTable::Of<UISettingsLinkAccount>({
        Field<&UISettingsLinkAccount::_title>(),
        Field<&UISettingsLinkAccount::_buttonText>(),
        Field<&UISettingsLinkAccount::_googleLogo>(),
        Field<&UISettingsLinkAccount::_appleLogo>(),
        Field<&UISettingsLinkAccount::_connectTextColor>(),
        Field<&UISettingsLinkAccount::_disconnectTextColor>(),
        Handler<&UISettingsLinkAccount::OnClick_Change>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<UISettingsLinkAccount>("UISettingsLinkAccount");

}
