#pragma once

#include <memory>
#include <utility>

namespace Lark::Device {

// Base class of all device services. `Service::Get()` returns the platform's implementation, made by
// `Service::Create()`, unless a test has installed a stand-in. For the UI thread only.
template<typename Service>
class Provided {
public:
    using ProvidedService = Service;

    virtual ~Provided() = default;
    Provided(Provided const&) = delete;
    Provided& operator=(Provided const&) = delete;

    static Service& Get()
    {
        if (_standIn)
            return *_standIn;
        if (!_own) {
            // The owner is constructed after the service's dependencies, so at exit it is destroyed before them.
            auto service = Service::Create();
            _own = service.get();
            Owner() = std::move(service);
        }
        return *_own;
    }

    // Destroys the platform's implementation. The next Get creates a new one.
    static void Reset()
    {
        if (std::exchange(_own, nullptr))
            Owner().reset();
    }

    // Returns the stand-in that was there before.
    static Service* SetStandIn(Service* standIn) { return std::exchange(_standIn, standIn); }

protected:
    Provided() = default;

private:
    static std::unique_ptr<Service>& Owner()
    {
        static std::unique_ptr<Service> owner;
        return owner;
    }

    static inline Service* _own = nullptr;
    static inline Service* _standIn = nullptr;
};

// Creates a test double and installs it until the end of the scope: `StandIn<SimulatedLinks> links; ...
// CHECK(links->Opened.size() == 1);`
template<typename Simulated>
class StandIn {
public:
    template<typename... Args>
    explicit StandIn(Args&&... args)
        : _simulated(std::forward<Args>(args)...), _former(Simulated::SetStandIn(&_simulated))
    {
    }
    ~StandIn() { Simulated::SetStandIn(_former); }
    StandIn(StandIn const&) = delete;
    StandIn& operator=(StandIn const&) = delete;

    Simulated* operator->() { return &_simulated; }
    Simulated& operator*() { return _simulated; }

private:
    Simulated _simulated;
    typename Simulated::ProvidedService* _former;
};

}
