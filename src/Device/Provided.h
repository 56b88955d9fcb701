#pragma once

#include <memory>
#include <utility>

namespace Lark::Device {

// Base of every service of the device. `Service::Get()` is the one in use: what `Service::Create()` makes for this
// platform, or the stand-in that a test has put in its place. For the UI thread.
template<typename Service>
class Provided {
public:
    using ProvidedService = Service;

    virtual ~Provided() = default;
    Provided(Provided const&) = delete;
    Provided& operator=(Provided const&) = delete;

    static Service& Get()
    {
        if (s_standIn)
            return *s_standIn;
        if (!s_own) {
            // Its owner is made after all that it uses, and so ends before that when the program does.
            auto service = Service::Create();
            s_own = service.get();
            Owner() = std::move(service);
        }
        return *s_own;
    }

    // Ends the platform's version. The next Get makes a new one.
    static void Reset()
    {
        if (std::exchange(s_own, nullptr))
            Owner().reset();
    }

    // Returns the stand-in that was there before.
    static Service* SetStandIn(Service* standIn) { return std::exchange(s_standIn, standIn); }

protected:
    Provided() = default;

private:
    static std::unique_ptr<Service>& Owner()
    {
        static std::unique_ptr<Service> owner;
        return owner;
    }

    static inline Service* s_own = nullptr;
    static inline Service* s_standIn = nullptr;
};

// Makes a version of a service and puts it in place until the end of the scope:
// `StandIn<SimulatedLinks> links; ... CHECK(links->Opened.size() == 1);`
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
