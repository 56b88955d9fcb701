#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

// Published on the Hub when an overlay opens or closes.
struct OverlayStatusMessage {
    Stage::Component const* Overlay = nullptr;
    bool IsOpen = false;
};

}
