#pragma once

#include <memory>
#include <typeindex>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Lark {

// Base class of all services.
class IAppService {
public:
    virtual ~IAppService() = default;
};

// A service that is updated every frame.
class IUpdate {
public:
    virtual ~IUpdate() = default;
    virtual void Update() = 0;
};

// A service that reloads when the home page is refreshed.
class IRefresh {
public:
    virtual ~IRefresh() = default;
    virtual void Refresh(bool forceRefresh) = 0;
};

// A service that must clean up before the registry releases it.
class IDisposable {
public:
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;
};

// The registry of services that live as long as the application. It is filled at start-up; other code only looks
// services up: `Services::Need<ISession>()`. Prefer passing dependencies to a constructor.
class Services {
public:
    // The registry, or none before Initialize and after Dispose.
    static Services* Instance() { return _instance.get(); }
    static Services& Initialize();

    // The service registered as T, else the first registered one that is a T, else null.
    template<typename T>
    static T* Get()
    {
        return _instance ? _instance->Find<T>() : nullptr;
    }
    // For a service that always exists while Lark runs. Throws if it is missing, which means that the start-up order is
    // wrong.
    template<typename T>
    static T& Need()
    {
        auto const service = Get<T>();
        if (!service)
            ThrowMissing(typeid(T));
        return *service;
    }
    template<typename T>
    static bool TryGet(T*& service)
    {
        return (service = Get<T>()) != nullptr;
    }

    // A second service of the same type is refused. Static state of the service's own class is reset at the end when
    // the class has a `static void ResetAll()`.
    template<typename T, typename Service>
    void Register(std::shared_ptr<Service> service)
    {
        Entry entry{.Key = typeid(T), .Service = service, .AsKey = static_cast<T*>(service.get())};
        if constexpr (requires { Service::ResetAll(); })
            entry.Reset = &Service::ResetAll;
        Add(std::move(entry), typeid(T));
    }
    template<typename T>
    void Register(std::shared_ptr<T> service)
    {
        Register<T, T>(std::move(service));
    }
    template<typename T>
    void Unregister()
    {
        Remove(typeid(T));
    }

    // In the order in which the services were registered. None may register or unregister another meanwhile.
    void Update();
    void Refresh(bool forceRefresh);

    // Ends every service and the registry itself.
    static void Dispose();

    ~Services();

private:
    struct Entry {
        std::type_index Key;
        std::shared_ptr<IAppService> Service;
        void* AsKey; // The same service as the type it was registered under.
        void (*Reset)() = nullptr;
    };

    Services() = default;

    template<typename T>
    T* Find() const
    {
        for (auto const& entry : _entries) {
            if (entry.Key == typeid(T))
                return static_cast<T*>(entry.AsKey);
        }
        for (auto const& entry : _entries) {
            if (auto const service = dynamic_cast<T*>(entry.Service.get()))
                return service;
        }
        return nullptr;
    }

    [[noreturn]] static void ThrowMissing(std::type_info const& type);
    void Add(Entry entry, std::type_info const& type);
    void Remove(std::type_info const& type);

    std::vector<Entry> _entries;

    static inline std::unique_ptr<Services> _instance;
};

}
