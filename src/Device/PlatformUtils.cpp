/*
 * Builds a map search link for a position and passes it to Links, at a host that SetMapHost can
 * replace.
 */
#include "Device/PlatformUtils.h"

#include "Core/Format.h"
#include "Device/Links.h"

namespace Lark::Device::PlatformUtils {

namespace {

std::string& MapHost()
{
    static std::string host = "maps.example.com";
    return host;
}

}

void OpenGPSCoords(float latitude, float longitude)
{
    // In squared degrees: 1e-10 is a distance of 0.00001 degrees from 0, 0.
    if (latitude * latitude + longitude * longitude < 1e-10f)
        return;
    Links::Get().Open(Format::Text("https://{0}/maps/search/?api=1&query={1}%2C{2}", MapHost(), latitude, longitude));
}

void SetMapHost(std::string host) { MapHost() = std::move(host); }

}
