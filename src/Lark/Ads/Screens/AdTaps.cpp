/*
 * Holds back taps on ads for the first 1000 ms by keeping the ad's address registered as a
 * disabler meanwhile. Without a controller service, taps are accepted.
 */
#include "Lark/Ads/Screens/AdTaps.h"

#include "Core/MainLoop.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/DynamicAdInputController.h"

namespace Lark::Ads {

using Shell::DynamicAdInputController;

bool AcceptsAdTaps()
{
    auto const guard = Services::Get<DynamicAdInputController>();
    return !guard || !guard->IsInputDisabled();
}

Task<> RefuseFirstAdTaps(void const* ad)
{
    constexpr int ReactionMs = 1000; // The fading in included.
    DynamicAdInputController::RegisterDisabler(ad);
    co_await MainLoop::Delay(ReactionMs);
    DynamicAdInputController::UnregisterDisabler(ad);
}

}
