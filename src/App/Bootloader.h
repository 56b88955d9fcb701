#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Api/Model/SessionData.h"
#include "Stage/Component.h"

#include <functional>

namespace Lark::App {

// Brings Lark up and down: the services, then the first screen, then the one that the session asks for.
class Bootloader : public Stage::Component {
public:
    // Work that may not get in the way of the first screen.
    void AfterLoading(std::function<void()> action);
    // Keeps a listener until the services go.
    void KeepListener(Subscription subscription) { _subscriptions += std::move(subscription); }

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    Task<> StartApplication();
    void RouteToApp(Api::SessionData const& session, bool isStart);

    bool _isLoadingComplete = false; // The first screen has been chosen.
    Event<> _onLoadingComplete;
    Subscriptions _subscriptions;
};

}
