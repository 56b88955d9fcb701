#pragma once

#include <set>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"

namespace Lark::Shell {

class RoutingHistory;

}

namespace Lark::Shell {

// Knows when a touch on an advertisement doesn't mean it: while a finger moves or a popup is shown, for instance, and
// just after another view has opened. Whoever causes that registers itself meanwhile; only its identity counts.
class DynamicAdInputController final : public IAppService, public IUpdate, public Trackable {
public:
    // Pixels after which a press is a drag, and seconds that a view needs to settle.
    DynamicAdInputController(
        Shell::RoutingHistory& history, float requiredFingeringDelta, float disableTimeDuringViewChange);

    static void RegisterDisabler(void const* disabler);
    static void UnregisterDisabler(void const* disabler);

    bool IsInputDisabled() const { return !_limiters.empty(); }
    Task<> DisableAds(float seconds); // Of several waits the first to end counts.

    void Update() override;

private:
    std::set<void const*> _limiters;
    float _requiredFingeringDelta;
    bool _inputBlockingAds = false;
    Stage::Vec2 _inputStartPos;
    Subscription _viewChange;
};

// On a node that keeps advertisements from being touched while it is there.
class DynamicAdDisabler : public Stage::Component {
protected:
    void OnEnable() override { DynamicAdInputController::RegisterDisabler(this); }
    void OnDisable() override { DynamicAdInputController::UnregisterDisabler(this); }
};

}
