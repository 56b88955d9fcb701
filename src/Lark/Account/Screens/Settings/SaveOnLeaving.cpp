#include "Lark/Account/Screens/Settings/SaveOnLeaving.h"

#include <utility>

#include "Core/ScopeGuard.h"
#include "Lark/Account/Screens/Settings/SettingsList.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Account {

Task<bool> SaveOnLeaving::MayLeave(SettingsList& edited)
{
    if (std::exchange(_isSaving, true))
        co_return false;
    ScopeGuard const saving(this, [this] { _isSaving = false; });
    bool const isAccepted = co_await edited.CheckEdits();
    if (!isAccepted)
        co_return false;
    auto const saved = co_await Services::Need<Shell::CurrentUser>().TryPatch();
    co_return !saved.HasError();
}

}
