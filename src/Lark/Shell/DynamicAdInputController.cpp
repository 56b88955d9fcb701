/*
 * Keeps a set of addresses, one for each reason to block ads, and input is disabled until the set
 * is empty. Registered objects, a delay after each history update and the drag test in Update()
 * add and remove entries of their own, so that the end of one reason doesn't lift another.
 */
#include "Lark/Shell/DynamicAdInputController.h"

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

DynamicAdInputController::DynamicAdInputController(
    Shell::RoutingHistory& history, float requiredFingeringDelta, float disableTimeDuringViewChange)
    : _requiredFingeringDelta(requiredFingeringDelta),
      _viewChange(history.OnHistoryUpdated.Add([this, disableTimeDuringViewChange](Shell::HistoryItem const&, bool) {
          // Nothing waits for the delay, so navigation goes on while ads are blocked.
          TaskUtils::Forget(DisableAds(disableTimeDuringViewChange));
      }))
{
}

void DynamicAdInputController::RegisterDisabler(void const* disabler)
{
    if (auto const controller = Services::Get<DynamicAdInputController>())
        controller->_limiters.insert(disabler);
}

void DynamicAdInputController::UnregisterDisabler(void const* disabler)
{
    if (auto const controller = Services::Get<DynamicAdInputController>())
        controller->_limiters.erase(disabler);
}

Task<> DynamicAdInputController::DisableAds(float seconds)
{
    _limiters.insert(this);
    // Milliseconds: 0.5 seconds become 500.
    co_await MainLoop::Delay(int(seconds * 1000));
    _limiters.erase(this);
}

void DynamicAdInputController::Update()
{
    auto const& input = Stage::Scene::Current().GetInput();
    if (input.WasPressed())
        _inputStartPos = input.Position();
    // A finger that the system takes away is never released.
    bool const isDragged =
        input.IsHeld() && (_inputBlockingAds || (input.Position() - _inputStartPos).Length() > _requiredFingeringDelta);
    // Only a change touches the set. Once a drag has begun it lasts until the finger is up, even
    // if the finger returns to where it started.
    if (isDragged == _inputBlockingAds)
        return;
    _inputBlockingAds = isDragged;
    // The flag's address serves as the key, since the delay in DisableAds() already uses this.
    if (isDragged)
        _limiters.insert(&_inputBlockingAds);
    else
        _limiters.erase(&_inputBlockingAds);
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<DynamicAdDisabler>("DynamicAdDisabler");

}
