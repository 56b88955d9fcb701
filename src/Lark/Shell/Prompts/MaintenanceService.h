#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Base/Services.h"

namespace Lark::Settings {
class RemoteConfigManager;
}

namespace Lark::Shell {

class FocusManager;
class RoutingHistory;

// Blocks the application while the remote configuration announces maintenance, and checks again as the user navigates.
class MaintenanceService final : public IAppService, public Trackable {
public:
    MaintenanceService(Settings::RemoteConfigManager& remote, FocusManager& focus, RoutingHistory& history);
    ~MaintenanceService() override;

private:
    void OnConfigChanged();

    Settings::RemoteConfigManager& _remote;
    Subscriptions _subscriptions;
};

}
