/*
 * Keeps the set of disablers through the controller service, or does nothing without it. An
 * identity registered twice is gone after one removal.
 */
#include "Lark/Ads/DynamicAdInputController.h"

namespace Lark::Ads {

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

}
