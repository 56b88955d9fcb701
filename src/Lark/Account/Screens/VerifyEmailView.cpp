/*
 * Lets the user correct and confirm the e-mail address, and offers this through a widget on the
 * profile. The view is filled from the signed-in user when it is enabled, and edits go straight
 * into that shared user object. Verifying shows the done page at once and starts the delayed
 * closing while the change is still being saved; if that fails, the verified flag is withdrawn.
 * The callback given to TryOpen, for the widget its refresh function, is handed on when the view
 * closes after verifying.
 */
#include "Lark/Account/Screens/VerifyEmailView.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using Shell::PopupManager;
using Shell::SignedInUser;
namespace ScriptLocalization = Texts::ScriptLocalization;

// ---- VerifyEmailView

void VerifyEmailView::TryOpen(std::function<void()> callback)
{
    auto const canvas = Shell::AppCanvas::Instance();
    if (auto const view = canvas ? canvas->OpenResourceToView<VerifyEmailView>(
                                       "UI/Views/VerifyEmailView", /*ignoreStatusBarAndSafeArea=*/true)
                                 : nullptr)
        view->Setup(std::move(callback));
}

void VerifyEmailView::OnEnable()
{
    // An earlier use may have ended on the done page.
    _mainView->SetActive(true);
    _doneView->SetActive(false);
    auto const user = SignedInUser();
    _inputField->SetText(user ? user->Email : "");
    // True if the account name is itself an e-mail address other than the stored one; the text
    // then quotes it. An account named "birdie7" gets the plain text.
    bool const isNew = user && StringExtensions::IsEmail(user->Account) && user->Account != user->Email;
    _text->SetText(isNew ? ScriptLocalization::Get("VerifyEmail_NewText", "", Texts::Outside(user->Account))
                         : ScriptLocalization::Get("VerifyEmail_Text"));
    SlideOverlay::OnEnable();
}

void VerifyEmailView::OnClick_EditEmail()
{
    auto const user = SignedInUser();
    auto const& text = _inputField->Text();
    // Changes only the object in memory; saving is left to OnClick_Verify. An empty field keeps
    // the stored address.
    if (user && !text.empty() && text != user->Email)
        user->Email = text;
}

Task<> VerifyEmailView::OnClick_Verify()
{
    // Takes over what is in the field now, whether or not the edit handler has run for it.
    OnClick_EditEmail();
    auto const user = SignedInUser();
    // Returns before the pages are switched, so the user can still enter an address.
    if (!user || user->Email.empty()) {
        PopupManager::Error(ScriptLocalization::Get("RegisterScreenControllerScript_10"));
        co_return;
    }
    _mainView->SetActive(false);
    _doneView->SetActive(true);
    TaskUtils::Forget(Close());
    // TryPatch gets no arguments, so the change has to be in the user object before the call.
    user->IsEmailVerified = true;
    auto& currentUser = Services::Need<Shell::CurrentUser>();
    auto const saved = co_await currentUser.TryPatch(); // Shows its error.
    if (!saved.HasError())
        co_return;
    saved.Error()->Log("VerifyEmailView::OnClick_Verify: ");
    // Somebody else may have signed in during the wait. Comparing the IDs keeps the withdrawal
    // from hitting that user's flag.
    if (auto const current = SignedInUser(); current && current->UserId == user->UserId)
        currentUser.Withdraw("IsEmailVerified", false);
}

// Leaves the done page up for _closeDelay milliseconds. The base class has to be named in the call
// below, since this Close hides the one of SlideOverlay. Cancelling goes to the base directly and
// passes no callback.
Task<> VerifyEmailView::Close()
{
    co_await _closing.Only(TaskUtils::SafeDelay(_closeDelay));
    SlideOverlay::Close(/*skipAnimation=*/false, _callback);
}

MemberTable const& VerifyEmailView::Members()
{
    static auto const table = MemberTable::Of<VerifyEmailView, SlideOverlay>({
        Field<&VerifyEmailView::_mainView>(),
        Field<&VerifyEmailView::_doneView>(),
        Field<&VerifyEmailView::_text>(),
        Field<&VerifyEmailView::_inputField>(),
        Field<&VerifyEmailView::_closeDelay>(),
        Handler<&VerifyEmailView::OnClick_EditEmail>(),
        Handler<&VerifyEmailView::OnClick_Verify>(),
        Handler<&VerifyEmailView::OnClick_Cancel>(),
    });
    return table;
}

// ---- VerifyEmailWidget

void VerifyEmailWidget::Setup(Api::UserObjectPtr const& user, bool isOwnProfile, std::function<void()> refreshFunc)
{
    // Kept by the widget, which hands out a copy at each click, so the view can be opened
    // repeatedly.
    _refreshFunc = std::move(refreshFunc);
    // Without a user, on another's profile or once the address is verified, the widget hides
    // itself.
    GetNode()->SetActive(user && isOwnProfile && !user->IsEmailVerified);
}

MemberTable const& VerifyEmailWidget::Members()
{
    static auto const table = MemberTable::Of<VerifyEmailWidget>({
        Handler<&VerifyEmailWidget::OnClick_VerifyEmail>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<VerifyEmailView>("VerifyEmailView"),
    Stage::ComponentType::Add<VerifyEmailWidget>("VerifyEmailWidget"),
};

}
