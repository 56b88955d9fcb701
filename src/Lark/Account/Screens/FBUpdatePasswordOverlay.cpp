/*
 * Prompts a golfer with a legacy account for a new password, entered twice. TryOpen decides
 * whether the prompt is due. OnCreate wires the two fields so that a change in either rechecks
 * whether they match. OnClick_UpdatePassword checks the input and hands it to UpdatePassword,
 * which swaps the form for the success message and closes the sheet after a delay. The base class
 * does the sliding and the return to the pool.
 */
#include "Lark/Account/Screens/FBUpdatePasswordOverlay.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/PasswordRules.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/TaggedText.h"

namespace Lark::Account {

using namespace Stage;
using Controls::ValidationTriggerType;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

bool FBUpdatePasswordOverlay::TryOpen(Api::UserObjectPtr const& user)
{
    if (!user || !PasswordRules::IsLegacy(user->Account))
        return false;
    auto& data = Services::Need<Storage::AppData>();
    auto const shownKey = Storage::AppData::OwnedKey(user->UserId, "PasswordPromptShown");
    // The flag is kept per user id, so several golfers on one phone each get the prompt. It is set
    // on opening, not on success, so whoever closes the prompt without a password isn't asked
    // again by this path.
    if (!data.Get<bool>(shownKey)) {
        data.Set(shownKey, true);
        Shell::AppCanvas::Instance()->OpenResourceToView("UI/Overlays/FBUpdatePasswordOverlay");
    }
    // OnEnable sets this and OnDisable clears it. A later call therefore still returns true while
    // the overlay from an earlier one is up.
    return _isOpen;
}

void FBUpdatePasswordOverlay::OnCreate()
{
    PasswordOverlay::OnCreate();
    // An empty repetition passes, so no mismatch is reported before the golfer has typed one.
    // After that "secre" fails against "secret".
    _confirmPassword->AddValidationFunction(
        [this](auto const& text) { return text.empty() || text == _newPassword->Text(); },
        "Validation_PasswordDoesNotMatch", ValidationTriggerType::OnEdit | ValidationTriggerType::OnEndEdit);
    // Editing the first password can make the second one wrong or right, without an edit in the
    // second field to trigger its own check.
    _newPassword->GetInputField()->OnValueChanged.Add(this, &FBUpdatePasswordOverlay::CheckPasswordMatch);
    _confirmPassword->GetInputField()->OnEndEdit.Add(this, &FBUpdatePasswordOverlay::OnPasswordRepeated);
}

void FBUpdatePasswordOverlay::OnEnable()
{
    _isOpen = true;
    // The overlay is pooled and may come back in the state that a success left behind, so the form
    // and both fields are reset on every opening.
    _form->SetActive(true);
    _done->SetActive(false);
    _newPassword->Clear();
    _confirmPassword->Clear();
    auto const user = Shell::SignedInUser();
    _text->SetText(Get("FBUpdatePassword_Text") + " <size=110%>" + Texts::Outside(user ? user->Email : ""));
    // Called last, so the sheet slides in with its content already in place.
    PasswordOverlay::OnEnable();
}

void FBUpdatePasswordOverlay::CheckPasswordMatch() { _confirmPassword->ValidateInput(ValidationTriggerType::OnEdit); }

void FBUpdatePasswordOverlay::OnPasswordRepeated(std::string, EndEditReason reason)
{
    // Only the keyboard's Done key submits. Leaving the field in another way does nothing.
    if (reason == EndEditReason::KeyboardDone)
        _continueButton->Click();
}

Task<> FBUpdatePasswordOverlay::OnClick_UpdatePassword()
{
    auto const& password = _newPassword->Text();
    // Length comes first, so a password that is both too short and repeated wrongly gets just the
    // message about its length.
    if (!PasswordRules::IsLongEnough(password)) {
        PopupManager::Error(Get("RegisterScreenControllerScript_8"));
        Analytics::Log("Error_Popups_Account", {{"event_action", "ChangePasswordView"}});
    } else if (password != _confirmPassword->Text()) {
        TaskUtils::Forget(PopupManager::Ok(Get("RegisterScreenControllerScript_11"), ""));
    } else {
        // Passed by value, so the password sent stays the same even if the field is edited during
        // the wait.
        co_await UpdatePassword(password);
    }
}

Task<> FBUpdatePasswordOverlay::UpdatePassword(std::string password)
{
    ErrorPtr error;
    {
        // The scope ends before the result is handled, so the loading indicator is gone when the
        // failure popup or the success message appears.
        Shell::LoadingIndicator::Scope const loading;
        // The old password is empty because a legacy account has none.
        error = co_await _update.Only(PasswordRules::Change("", password));
    }
    if (error) {
        PasswordRules::ShowFailure(error);
        // The form is still up with its input, so the golfer can try again.
        co_return;
    }
    _form->SetActive(false);
    _done->SetActive(true);
    // Leaves the success message visible for _closeDelay, two seconds by default, before the sheet
    // slides out.
    co_await _update.Only(TaskUtils::SafeDelay(_closeDelay));
    OnClick_Close();
}

MemberTable const& FBUpdatePasswordOverlay::Members()
{
    using Overlay = FBUpdatePasswordOverlay;
    static auto const table = MemberTable::Of<Overlay, PasswordOverlay>({
        Field<&Overlay::_text>(),
        Field<&Overlay::_newPassword>(),
        Field<&Overlay::_confirmPassword>(),
        Field<&Overlay::_continueButton>(),
        Field<&Overlay::_form>(),
        Field<&Overlay::_done>(),
        Field<&Overlay::_closeDelay>(),
        Handler<&Overlay::OnClick_UpdatePassword>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<FBUpdatePasswordOverlay>("FBUpdatePasswordOverlay");

}
