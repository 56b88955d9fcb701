/*
 * Signs the golfer in at the federation in the browser and links the account with the token that
 * comes back, then goes on to the confirmation page with the route that the golfer came from.
 * Opening the page runs DoLogin, which stops at the consent sheet if consent is still needed;
 * closing that sheet either runs DoLogin again or leaves the page. The browser's answer reaches
 * HandleToken, which may ask about a membership that is already linked and then start DoLogin
 * over. Two flags carry the golfer's answers from one pass to the next.
 */
#include <optional>
#include <string>

#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/WHSErrorPopups.h"
#include "Lark/Handicaps/Services/GolfboxManager.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

// Waits while the golfer signs in at the Icelandic or Danish federation in the browser. Danes give their consent first.
class GolfboxLinkAccountView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnLanguageChanged() override {}

    void DoLogin();
    Task<> HandleToken(std::optional<GolfboxAuthToken> token);
    void ToggleAllowConsent(bool isOn) { _giveConsentButton->SetInteractable(isOn); }
    void OnClick_GiveConsent();
    void OnClick_CancelConsent() { _consentPopup->Close(); }
    void OnConsentClosed();
    void GoBack();

    Handle<Node> _loaderTextHolder;
    Handle<Controls::BottomSheet> _consentPopup;
    Handle<Toggle> _consentToggle;
    Handle<Button> _giveConsentButton;
    Handle<Node> _failure;
    std::string _fromRoute;
    // Set after the golfer agrees to take over a linked membership, and read by the next
    // HandleToken.
    bool _forceLinking = false;
    bool _hasConsent = false;
};

void GolfboxLinkAccountView::OnOpen(Shell::ViewContext const& context, bool)
{
    _fromRoute = context.GetParamOrDefault("callback");
    // The answers hold for one opening of the page, so a later opening asks for them again.
    _forceLinking = _hasConsent = false;
    DoLogin();
}

// Starts one attempt. It is safe to repeat within a visit, because the flags decide what still has
// to be asked.
void GolfboxLinkAccountView::DoLogin()
{
    auto const user = Shell::SignedInUser();
    auto const countryId = user ? user->CountryId : 0;
    bool const needsConsent = !_hasConsent && countryId == FederationCountry::Denmark;
    _failure->SetActive(false);
    _loaderTextHolder->SetActive(!needsConsent);
    if (needsConsent) {
        // The toggle is cleared without its handler, so the button has to be disabled by a call of
        // its own.
        _consentToggle->SetIsOnWithoutNotify(false);
        ToggleAllowConsent(false);
        return _consentPopup->Open();
    }
    // The callback keeps a handle and tests it, since the view may be gone by the time the browser
    // answers.
    auto onLogin = [self = Handle<GolfboxLinkAccountView>(this)](std::optional<GolfboxAuthToken> const& token) {
        if (self)
            TaskUtils::Forget(self->HandleToken(token));
    };
    Services::Need<GolfboxManager>().ShowLogin(
        countryId, onLogin, /*isProduction=*/Api::APIRequest::GetServer() == ServerType::Production);
}

Task<> GolfboxLinkAccountView::HandleToken(std::optional<GolfboxAuthToken> token)
{
    // Without a token there is nothing to link, so this counts as leaving.
    if (!token)
        co_return GoBack();
    auto const error = co_await Shell::WhilePageIsOpen(LinkAccount(*token, _forceLinking));
    _loaderTextHolder->SetActive(false);
    if (!error) {
        Shell::Router::Next(WithOrigin("/whs/confirmaccount", _fromRoute));
        co_return;
    }
    // An account that is linked already leads to a question below. Any other error ends the
    // attempt here, with the failure node and a popup.
    if (!error->CompareTo(Error::ProviderAlreadyLinked())) {
        _failure->SetActive(true);
        ReportError(error, "GolfboxLinkAccountView::HandleToken");
        co_return WHSErrorPopups::ShowErrorPopup(error);
    }
    auto const answer = co_await Shell::PopupManager::Show("HCPAccountAlreadyLinked");
    if (answer != "OK")
        co_return GoBack();
    // A Dane isn't asked for consent again on this second pass, because _hasConsent is still true.
    _forceLinking = true;
    DoLogin(); // A code counts only once.
}

void GolfboxLinkAccountView::OnClick_GiveConsent()
{
    // Has to be set before the sheet closes: OnConsentClosed reads it to choose between the login
    // and going back. Cancelling leaves it false.
    _hasConsent = true;
    _consentPopup->Close();
}

void GolfboxLinkAccountView::OnConsentClosed()
{
    if (_hasConsent)
        DoLogin();
    else
        GoBack();
}

// The browser may answer long after the golfer has gone elsewhere.
void GolfboxLinkAccountView::GoBack()
{
    if (ShouldUpdate())
        Shell::Router::PreviousOrDefault();
}

MemberTable const& GolfboxLinkAccountView::Members()
{
    static auto const table = MemberTable::Of<GolfboxLinkAccountView, ViewBase>({
        Field<&GolfboxLinkAccountView::_loaderTextHolder>(),
        Field<&GolfboxLinkAccountView::_consentPopup>(),
        Field<&GolfboxLinkAccountView::_consentToggle>(),
        Field<&GolfboxLinkAccountView::_giveConsentButton>(),
        Field<&GolfboxLinkAccountView::_failure>(),
        Handler<&GolfboxLinkAccountView::DoLogin>(),
        Handler<&GolfboxLinkAccountView::ToggleAllowConsent>(),
        Handler<&GolfboxLinkAccountView::OnClick_GiveConsent>(),
        Handler<&GolfboxLinkAccountView::OnClick_CancelConsent>(),
        Handler<&GolfboxLinkAccountView::OnConsentClosed>(),
        Handler<&GolfboxLinkAccountView::GoBack>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GolfboxLinkAccountView>("GolfboxLinkAccountView");

}
