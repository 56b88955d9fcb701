#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

// An overlay was opened or closed. Goes through the Hub.
struct OverlayStatusMessage {
    Stage::Component const* Overlay = nullptr;
    bool IsOpen = false;
};

}
