/*
 * Filters errors for the sign-in pages: a null one, or one that isn't the server's fault, stays
 * with the caller.
 */
#include "Lark/Account/Screens/SignIn/NoConnection.h"

#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/FailureText.h"

namespace Lark::Account {

bool TryShowNoConnection(ErrorPtr const& error)
{
    if (!error || !Texts::IsServerAtFault(error))
        return false;
    Shell::PopupManager::Error(error);
    return true;
}

}
