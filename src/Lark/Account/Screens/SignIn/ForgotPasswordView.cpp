/*
 * Takes an email address, asks the session to send a reset link and reports the outcome. Typing
 * drives the state of the send button; a click or the enter key leads to OnClick_ResetPassword,
 * which checks the address and hands it to ResetPassword. Success ends in a confirmation that can
 * lead back to the login page, an error in a popup and a log entry.
 */
#include "Lark/Account/Screens/SignIn/ForgotPasswordView.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/SignIn/LoginScreenController.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/TaggedText.h"

namespace Lark::Account {

using namespace Stage;
using Controls::ValidationTriggerType;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

void ForgotPasswordView::OnCreate()
{
    SubView::OnCreate();
    _emailInput->AddValidationFunction(
        [](auto const& text) { return !text.empty(); }, {}, ValidationTriggerType::OnEdit);
    // Fails on purpose whenever it runs. OnClick_ResetPassword triggers it with Custom after
    // IsEmail has refused the text, so that its message appears on a click and not while the user
    // is still typing.
    _emailInput->AddValidationFunction(
        [](auto const&) { return false; }, "PleaseEnterValidEmail", ValidationTriggerType::Custom);
    _emailInput->OnValidated = [this] { _sendButton->SetInteractable(!_emailInput->Text().empty()); };
    _emailInput->OnEntered = [this] { _sendButton->Click(); };
}

void ForgotPasswordView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    _emailInput->Clear();
    _sendButton->SetInteractable(false);
}

void ForgotPasswordView::SetEmail(std::string const& email)
{
    _emailInput->SetText(email);
    _sendButton->SetInteractable(!email.empty());
}

void ForgotPasswordView::OnClick_Previous()
{
    // Must be set before the switch: the next page reads the direction in its Open and then puts
    // it back to Left.
    SlideAnimationDirection = Controls::Direction::Right;
    TrySwitchView<LoginScreenController>();
}

Task<> ForgotPasswordView::OnClick_ResetPassword()
{
    // An empty field is ignored without a message; a text such as "abc" gets the one about a valid
    // email.
    auto const& email = _emailInput->Text();
    if (email.empty())
        co_return;
    if (StringExtensions::IsEmail(email))
        co_await ResetPassword(email);
    else
        _emailInput->ValidateInput(ValidationTriggerType::Custom);
}

Task<> ForgotPasswordView::ResetPassword(std::string email)
{
    auto const unknownAccount = Error::Make({}, ErrorCode::Account, 12);
    // Declared outside the block below, so that the result outlives the loading indicator, which
    // is gone before any popup opens.
    ErrorPtr error;
    {
        LoadingIndicator::Scope const loading;
        error = co_await Services::Need<Api::Session>().ResetPassword(email);
    }
    if (!error) {
        auto const answer =
            co_await _confirmation.Only(PopupManager::Show("ForgotPasswordSend", {Texts::Outside(email)}));
        // The user may have left this page while the confirmation was up, and then must not be
        // pulled back to the login.
        if (answer == "OK" && IsOpen())
            OnClick_Previous();
        co_return;
    }
    // An unknown account gets its own texts instead of the general error popup. Both cases are
    // logged.
    if (error->CompareTo(unknownAccount))
        TaskUtils::Forget(
            PopupManager::Ok(Get("Error_Code-100_Sub-12"), Get("Error_Code-100_Sub-12_description"), Get("GotIt")));
    else
        PopupManager::Error(error);
    Analytics::LogError(error, {{"event_action", "ForgotPasswordView"}});
}

MemberTable const& ForgotPasswordView::Members()
{
    static auto const table = MemberTable::Of<ForgotPasswordView, SubView>({
        Field<&ForgotPasswordView::_emailInput>(),
        Field<&ForgotPasswordView::_sendButton>(),
        Handler<&ForgotPasswordView::OnClick_Previous>(),
        Handler<&ForgotPasswordView::OnClick_ResetPassword>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ForgotPasswordView>("ForgotPasswordView");

}
