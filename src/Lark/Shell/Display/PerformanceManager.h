#pragma once

#include <set>

#include "Core/Event.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/Services.h"
#include "Stage/Component.h"

namespace Lark::Shell {

class PerformanceManager : public IAppService {
public:
    PerformanceManager() = default; // Has no effect.
    explicit PerformanceManager(PerformanceSettings const& settings);

    // Phones with little memory get smaller caches.
    bool IsLowMemoryDevice() const;

    // Registers an object that needs the frame rate limit lifted.
    void RegisterLimiter(void const* disabler) { _limiters.insert(disabler); }
    void UnregisterLimiter(void const* disabler) { _limiters.erase(disabler); }
    bool HasLimiters() const { return !_limiters.empty(); }

private:
    std::set<void const*> _limiters;
    Subscription _lowMemory;
};

// A limiter that is registered for as long as it lives, however its coroutine ends.
class [[nodiscard]] LimiterScope {
public:
    LimiterScope();
    LimiterScope(LimiterScope const&) = delete;
    LimiterScope& operator=(LimiterScope const&) = delete;
    ~LimiterScope();
};

// On a node that moves a lot: it wants more frames while it is enabled.
class DynamicFpsDisabler : public Stage::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
};

}
