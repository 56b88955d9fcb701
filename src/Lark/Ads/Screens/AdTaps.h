#pragma once

#include "Lark/Shell/DynamicAdInputController.h"

namespace Lark::Ads {

// False while a tap is probably meant for something else: in a drag, or just after a view has opened.
inline bool AcceptsAdTaps()
{
    auto const guard = Services::Get<Shell::DynamicAdInputController>();
    return !guard || !guard->IsInputDisabled();
}

}
