#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Lark/Base/Services.h"

namespace Lark::Stage {
class Component;
}

namespace Lark::Shell {

// What the `Start` function of a feature works with. It lives as long as the application does.
class Startup {
public:
    explicit Startup(Stage::Component& owner) : _owner(owner) {}
    ~Startup(); // Ends the listeners, then the services, then runs what was left for the end.
    Startup(Startup const&) = delete;

    // Makes a service and registers it as Key. Its constructor starts nothing slow.
    template<typename T, typename Key = T, typename... Args>
    T& Add(Args&&... arguments)
    {
        return Register<Key>(std::make_shared<T>(std::forward<Args>(arguments)...));
    }
    template<typename Key, typename T>
    T& Register(std::shared_ptr<T> service)
    {
        Services::Instance()->Register<Key, T>(service);
        return *service;
    }

    // Calls the listener until the application ends.
    template<typename AnyEvent, typename Listener>
    void Listen(AnyEvent& event, Listener listener)
    {
        _listeners += event.Add(std::move(listener));
    }

    // For work that must not delay the first screen.
    void AfterLoading(std::function<void()> action);
    void AfterFrames(int frames, std::function<void()> action);

    // For static state: resets it now and at the end, since tests start the application many times in one program.
    void AddReset(void (*reset)());
    void AtEnd(std::function<void()> action); // After the services have ended, the last added first.

    void SetLoadingComplete(); // The first screen has been chosen.

private:
    Stage::Component& _owner;
    Subscriptions _listeners;
    bool _isLoadingComplete = false;
    std::vector<std::function<void()>> _afterLoading;
    std::vector<std::function<void()>> _atEnd;
};

}
