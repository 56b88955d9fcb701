/*
 * Hands addresses, numbers and positions to the helpers and reads from simulated links which URLs
 * they opened.
 */
#include <doctest/doctest.h>

#include "Device/ContactUtils.h"
#include "Device/Links.h"
#include "Device/PlatformUtils.h"

using namespace Lark::Device;

TEST_CASE("A person is handed over as one link that holds nothing else")
{
    StandIn<SimulatedLinks> links;

    ContactUtils::Email("anna+golf@lark.golf?bcc=x@y.z");
    ContactUtils::Call("+45 12 34#");
    ContactUtils::Email("");
    ContactUtils::Call("");

    // Empty input opens nothing. The question mark and equals sign are escaped, so the address
    // can't add a bcc field of its own.
    CHECK(links->Opened
        == std::vector<std::string>{"mailto:anna%2Bgolf@lark.golf%3Fbcc%3Dx@y.z", "tel:/+45%2012%2034%23"});
}

TEST_CASE("A position is opened in the web map, an unknown one isn't")
{
    StandIn<SimulatedLinks> links;
    PlatformUtils::SetMapHost("map.test");

    PlatformUtils::OpenGPSCoords(55.25f, 10.5f);
    PlatformUtils::OpenGPSCoords(0, 0);

    // The position 0, 0 counts as unknown.
    CHECK(links->Opened == std::vector<std::string>{"https://map.test/maps/search/?api=1&query=55.25%2C10.5"});
}
