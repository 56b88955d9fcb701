/*
 * Takes a membership number, checks that it is well formed and free, and links it to the golfer's
 * account. LinkToRFEG does the checks and asks before a membership is taken from another user;
 * Login then does the linking and goes on to the confirmation page. Both hand their errors to
 * HandleError, which chooses between the text at the field and a toast.
 */
#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::Router;

// Links a Spanish membership, for which its number is enough.
class RFEGLinkAccountView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

    // Without the blanks that a phone's keyboard leaves.
    std::string Number() const { return std::string(Text::Trim(_codeInput->Text())); }
    Task<> LinkToRFEG();
    Task<> Login(std::string method);
    void HandleError(ErrorPtr const& error, std::string const& method);
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Controls::InputFieldWrapper> _codeInput;
    Handle<Node> _errorText;
    Handle<Controls::ToastMessage> _errorToast;
    std::string _fromRoute;
};

void RFEGLinkAccountView::OnOpen(Shell::ViewContext const& context, bool)
{
    _fromRoute = context.GetParamOrDefault("callback");
    // Coming back to the page keeps the number that was typed. The field is selected in either
    // case.
    if (BeginsAnew()) {
        _errorText->SetActive(false);
        _codeInput->Clear();
    }
    _codeInput->GetInputField()->Select();
}

// Login overrides an existing link without asking, so it may be reached from here in two ways: the
// number was found to be free, or the golfer answered OK.
Task<> RFEGLinkAccountView::LinkToRFEG()
{
    _errorText->SetActive(false);
    // A malformed number is turned down here, before any request is made.
    if (!RFEGAuthToken(Number()).IsValid())
        co_return HandleError(Error::WHSInvalidUserName(), "LinkToRFEG");

    // Held in an optional so that it can end before the function does: Login puts up an indicator
    // of its own, and the question below must not wait behind this one.
    std::optional<LoadingIndicator::Scope> loading(BlockingWait);
    auto const error = co_await Shell::WhilePageIsOpen(Whs().Manager.CheckIfUserAvailable(Number()));
    loading.reset();
    if (!error)
        co_return co_await Login("LinkToRFEG");
    if (!error->CompareTo(Error::ProviderAlreadyLinked()))
        co_return HandleError(error, "LinkToRFEG");

    // The field gives up the focus before the popup asks its question.
    _codeInput->GetInputField()->Deselect();
    auto const answer = co_await Shell::PopupManager::Show("HCPAccountAlreadyLinked");
    // Any other answer leaves the page as it is, with the number still in the field and no error
    // shown.
    if (answer == "OK")
        co_await Login("SwitchHCPLinkage");
}

Task<> RFEGLinkAccountView::Login(std::string method)
{
    LoadingIndicator::Scope const loading(BlockingWait);
    RFEGAuthToken const token(Number());
    auto const error = co_await Shell::WhilePageIsOpen(LinkAccount(token, /*forceOverride=*/true));
    if (error)
        HandleError(error, method);
    else
        Router::Next(WithOrigin("/whs/confirmaccount", _fromRoute));
}

// Marks the field and reports the error in every case; the kind of error decides on the rest. A
// malformed number gets the text alone, wrong credentials get the text and the toast, and invalid
// parameters get no toast.
void RFEGLinkAccountView::HandleError(ErrorPtr const& error, std::string const& method)
{
    _codeInput->SetFailedColor();
    _codeInput->PlayValidationFailShakeAnimation();
    ReportError(error, "RFEGLinkAccountView::" + method);
    bool const isTooShort = error->CompareTo(Error::WHSInvalidUserName());
    _errorText->SetActive(
        isTooShort || Api::Connection::IsMissing(*error) || error->CompareTo(Error::WHSInvalidCredentials()));
    // The requests take time, so the toast depends on whether the page should still be updated.
    if (ShouldUpdate() && !isTooShort && !error->CompareTo(Error::InvalidParameters()))
        _errorToast->Show({}, Texts::ScriptLocalization::FormatMessage(error, /*includeExtraInfo=*/false));
}

MemberTable const& RFEGLinkAccountView::Members()
{
    static auto const table = MemberTable::Of<RFEGLinkAccountView, ViewBase>({
        Field<&RFEGLinkAccountView::_codeInput>(),
        Field<&RFEGLinkAccountView::_errorText>(),
        Field<&RFEGLinkAccountView::_errorToast>(),
        Handler<&RFEGLinkAccountView::LinkToRFEG>(),
        Handler<&RFEGLinkAccountView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RFEGLinkAccountView>("RFEGLinkAccountView");

}
