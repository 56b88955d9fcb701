#pragma once

#include <string>

namespace Lark::Device::PlatformUtils {

// Opens a web map at these degrees; not at 0, 0, which stands for an unknown position.
void OpenGPSCoords(float latitude, float longitude);

// The web map service. To be set at start.
void SetMapHost(std::string host);

}
