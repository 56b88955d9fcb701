#pragma once

#include <set>

#include "Lark/Shell/Services.h"

namespace Lark::Shell {

class PerformanceManager : public IAppService {
public:
    // Phones with little memory get smaller caches.
    bool IsLowMemoryDevice() const;

    // Who wants the frame rate's limit lifted.
    void RegisterLimiter(void const* disabler) { _limiters.insert(disabler); }
    void UnregisterLimiter(void const* disabler) { _limiters.erase(disabler); }
    bool HasLimiters() const { return !_limiters.empty(); }

private:
    std::set<void const*> _limiters;
};

}
