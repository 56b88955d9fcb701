/*
 * Tells kinds of accounts apart by their name, checks a new password's length, and changes
 * passwords through the session. Change returns the error, or null after success, and callers pass
 * a failure on to ShowFailure.
 */
#include "Lark/Account/Screens/PasswordRules.h"

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Account {

using namespace Shell;
using namespace Texts;

// A name such as "fb_user_17" has no @ and therefore counts as an account without a password.
bool PasswordRules::HasNoPassword(std::string_view account) { return account.find('@') == std::string_view::npos; }
bool PasswordRules::IsLegacy(std::string_view account) { return account.starts_with("fb_user_"); }

bool PasswordRules::IsLongEnough(std::string_view password)
{
    constexpr int MinimumLength = 6;
    // Six is enough: "abcde" fails and "abcdef" passes.
    return Text::Length(password) >= MinimumLength;
}

Task<ErrorPtr> PasswordRules::Change(std::string oldPassword, std::string newPassword)
{
    auto const error =
        co_await Services::Need<Api::Session>().ChangePassword(std::move(oldPassword), std::move(newPassword));
    // The refresh isn't awaited, so the caller learns of the success without waiting for it.
    if (!error)
        TaskUtils::Forget(Services::Need<CurrentUser>().Refresh()); // The account may have got its name.
    co_return error;
}

// Needs an actual error, since it is dereferenced without a check.
void PasswordRules::ShowFailure(ErrorPtr const& error)
{
    UIPopupPreset popup;
    popup.HeadlineText = ScriptLocalization::Get("ChangePassword_Failed", "Changing password failed");
    // The same code means, with another status, that the session has ended.
    bool const isWrongPassword = error->Code == 100 && error->SubCode == 1 && Api::Connection::IsForbidden(*error);
    // Only a wrong old password gets its own text. Other errors are described by their formatted
    // message.
    popup.ContentText = isWrongPassword ? ScriptLocalization::Get("ChangePassword_WrongPassword")
                                        : ScriptLocalization::FormatMessage(error, /*includeExtraInfo=*/true);
    popup.Buttons = {{.Id = "Ok", .Label = "OK"}};
    TaskUtils::Forget(PopupManager::Show(popup));
}

}
