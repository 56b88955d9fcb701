/*
 * Shows or hides the maintenance view by a flag of the remote configuration. Each navigation and
 * each return of the focus asks for a refresh, and a change that results comes back through
 * OnConfigChanged. The view's own button fetches directly instead.
 */
#include "Lark/Shell/Prompts/MaintenanceService.h"

#include "Core/TaskUtils.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Prompts/MaintenanceView.h"

namespace Lark::Shell {

MaintenanceService::MaintenanceService(
    Settings::RemoteConfigManager& remote, FocusManager& focus, RoutingHistory& history)
    : _remote(remote)
{
    _subscriptions += remote.OnConfigChanged.Add([this] { OnConfigChanged(); });
    _subscriptions += history.OnHistoryUpdated.Add([this](HistoryItem const&, bool) { _remote.TryRefresh(); });
    _subscriptions += focus.OnFocus.Add([this](bool hasFocus) {
        if (hasFocus)
            _remote.TryRefresh();
    });
}

// The callback given to the view captures this service, so the view must not outlive it.
MaintenanceService::~MaintenanceService() { MaintenanceView::Dispose(); }

void MaintenanceService::OnConfigChanged()
{
    bool const isClosed = _remote.GetBool("MaintenanceBreak");
    if (!isClosed && !MaintenanceView::IsShown())
        return; // The view is built when it is first needed.
    auto const view = MaintenanceView::Instance();
    if (!view)
        return;
    if (isClosed)
        view->Show([this] { TaskUtils::Forget(_remote.FetchConfig()); }); // However short the last fetch is ago.
    else
        view->Hide();
}

}
