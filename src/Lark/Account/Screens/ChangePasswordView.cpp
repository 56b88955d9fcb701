/*
 * Lets the signed-in user replace the password. Each edit of the new password or its repetition
 * decides whether the button can be used, and the length is checked only when it is pressed.
 * ChangePassword then sends the old and new texts, empties the fields and reports the outcome in a
 * popup.
 */
#include "Lark/Account/Screens/ChangePasswordView.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/PasswordRules.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Account {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

void ChangePasswordView::OnCreate()
{
    ViewBase::OnCreate();
    // Both fields are watched, since an edit in either can make or break the match.
    for (auto const& field : {newPasswordObject, confirmPasswordObject})
        field->GetInputField()->OnValueChanged.Add(this, &ChangePasswordView::OnValueChanged);
    confirmPasswordObject->GetInputField()->OnEndEdit.Add(this, &ChangePasswordView::OnPasswordRepeated);
    // An empty repetition passes, so no mismatch is reported before anything is typed there;
    // OnValueChanged still keeps the button off.
    confirmPasswordObject->AddValidationFunction(
        [this](auto const& text) { return text.empty() || text == newPasswordObject->Text(); },
        "Validation_PasswordDoesNotMatch", Controls::ValidationTriggerType::OnEndEdit);
}

void ChangePasswordView::OnOpen(Shell::ViewContext const&, bool)
{
    auto const user = Shell::SignedInUser();
    // An account without a password has no old one to enter. With no user at hand the field stays
    // visible.
    oldPasswordObject->GetNode()->SetActive(!user || !PasswordRules::HasNoPassword(user->Account));
    if (BeginsAnew())
        Clear();
}

void ChangePasswordView::OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

void ChangePasswordView::Clear()
{
    for (auto const& field : {oldPasswordObject, newPasswordObject, confirmPasswordObject})
        field->Clear();
    // Called directly, so that the button is switched off even if clearing the fields reports no
    // change.
    OnValueChanged();
}

void ChangePasswordView::OnValueChanged()
{
    auto const& password = newPasswordObject->Text();
    // With "abcd" and "abc" the button is off; it comes on when the fourth letter is repeated. Two
    // empty fields are equal too, hence the first test.
    actionButtonObject->SetInteractable(!password.empty() && password == confirmPasswordObject->Text());
}

void ChangePasswordView::OnPasswordRepeated(std::string, EndEditReason reason)
{
    // Only finishing on the keyboard submits; an edit that ends for another reason does not.
    if (reason == EndEditReason::KeyboardDone)
        actionButtonObject->Click();
}

Task<> ChangePasswordView::OnChangePasswordButtonClicked()
{
    if (PasswordRules::IsLongEnough(newPasswordObject->Text()))
        co_await ChangePassword();
    else
        PopupManager::Error(Get("RegisterScreenControllerScript_8"));
}

Task<> ChangePasswordView::ChangePassword()
{
    auto const error = co_await PasswordRules::Change(oldPasswordObject->Text(), newPasswordObject->Text());
    // Must follow the call above, which reads the fields. It happens after a failure too, so the
    // user then enters everything again.
    Clear();
    if (error) {
        PasswordRules::ShowFailure(error);
        Analytics::LogError(error);
    } else {
        Shell::UIPopupPreset popup;
        popup.HeadlineText = Get("ChangePassword_Success", "Password changed successfully");
        popup.Buttons = {{.Id = "Ok", .Label = "OK"}};
        TaskUtils::Forget(PopupManager::Show(popup));
    }
}

MemberTable const& ChangePasswordView::Members()
{
    using View = ChangePasswordView;
    static auto const table = MemberTable::Of<View, ViewBase>({
        Field<&View::oldPasswordObject>(),
        Field<&View::newPasswordObject>(),
        Field<&View::confirmPasswordObject>(),
        Field<&View::actionButtonObject>(),
        Handler<&View::OnClick_Previous>(),
        Handler<&View::OnChangePasswordButtonClicked>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ChangePasswordView>("ChangePasswordView");

}
