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

// Blocks accidental touches on ads: while a finger is dragging, while a popup is shown, and just after a view has
// opened. Code that needs them blocked registers itself for that time; only its address is used.
class DynamicAdInputController final : public IAppService, public IUpdate, public Trackable {
public:
    // Pixels after which a press is a drag, and seconds that a view needs to settle.
    DynamicAdInputController(
        Shell::RoutingHistory& history, float requiredFingeringDelta, float disableTimeDuringViewChange);

    static void RegisterDisabler(void const* disabler);
    static void UnregisterDisabler(void const* disabler);

    bool IsInputDisabled() const { return !_limiters.empty(); }
    Task<> DisableAds(float seconds); // If several delays overlap, the first to end applies.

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
