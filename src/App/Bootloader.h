#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/SessionData.h"
#include "Lark/Shell/Startup.h"
#include "Stage/Component.h"

#include <optional>

namespace Lark::App {

// Brings Lark up and down: the services, then the first screen, then the one that the session asks for.
class Bootloader : public Stage::Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    Task<> StartApplication();
    void RouteToApp(Api::SessionData const& session, bool isStart);

    std::optional<Shell::Startup> _startup;
};

}
