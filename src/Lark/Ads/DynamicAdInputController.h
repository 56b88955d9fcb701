#pragma once

#include <set>

#include "Lark/Shell/Services.h"

namespace Lark::Ads {

// Knows when a touch on an advertisement doesn't mean it: while a list is dragged, for instance. Whoever causes that
// registers itself meanwhile; only its identity counts.
class DynamicAdInputController : public IAppService {
public:
    static void RegisterDisabler(void const* disabler);
    static void UnregisterDisabler(void const* disabler);

    bool IsInputDisabled() const { return !_limiters.empty(); }

private:
    std::set<void const*> _limiters;
};

}
