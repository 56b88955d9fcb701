/*
 * Declares the startup hook that registers the media services.
 */
#pragma once

#include "Lark/Shell/Startup.h"

namespace Lark::Media {

void Start(Shell::Startup& app);

}
