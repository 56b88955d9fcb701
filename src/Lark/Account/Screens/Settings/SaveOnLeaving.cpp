/*
 * Has the page's rows check their edits, then sends them and reports whether that worked; when
 * changes are already delayed, it lets the golfer go and refreshes in the background.
 */
#include "Lark/Account/Screens/Settings/SaveOnLeaving.h"

#include <utility>

#include "Core/ScopeGuard.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Settings/SettingsList.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Account {

Task<bool> SaveOnLeaving::MayLeave(SettingsList& edited)
{
    // Tested before the guard exists, so a refused second call does not clear the flag of the
    // first.
    if (std::exchange(_isSaving, true))
        co_return false;
    ScopeGuard const saving(this, [this] { _isSaving = false; });
    bool const isAccepted = co_await edited.CheckEdits();
    if (!isAccepted)
        co_return false;
    auto& user = Services::Need<Shell::CurrentUser>();
    if (user.AreChangesDelayed()) {
        TaskUtils::Forget(user.Refresh());
        co_return true;
    }
    auto const saved = co_await user.TryPatch();
    co_return !saved.HasError();
}

}
