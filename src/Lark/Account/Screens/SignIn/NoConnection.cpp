#include "Lark/Account/Screens/SignIn/NoConnection.h"

#include "Core/TaskUtils.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Account {

using namespace Shell;
using namespace Texts;

bool TryShowNoConnection(ErrorPtr const& error)
{
    // What was sent and got no answer, whatever the reason. Answers have a status, and mistakes of ours a number.
    bool const isUnanswered = error && error->IsNetworkError() && error->StatusCode <= 0
        && (error->SubCode == -1 || error == Error::ApiError() || error == Error::RequestTimedOut()
            || error == Error::RequestConnectionTimedOut());
    if (!isUnanswered)
        return false;
    TaskUtils::Forget(PopupManager::Ok(ScriptLocalization::Get("Popup_NoInternetConnection_Title"),
        ScriptLocalization::Get("Popup_NoInternetConnection_Body"), ScriptLocalization::Get("GotIt")));
    return true;
}

}
