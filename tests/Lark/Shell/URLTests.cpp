/*
 * Checks what leaves the app for the device: links through URL::Open, and requests for permissions
 * through DeviceManager. Simulated devices stand in for the real ones and record what reaches
 * them, so the tests compare those records.
 */
#include "Lark/Shell/Navigation/URL.h"

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Device/Links.h"
#include "Device/SystemInfo.h"
#include "Lark/Shell/DeviceManager.h"

using namespace Lark;
using namespace Lark::Shell;

TEST_CASE("Links open what they name, its store page, or nothing")
{
    Device::StandIn<Device::SimulatedLinks> links;
    Device::StandIn<Device::SimulatedSystemInfo> system;
    // Forgets earlier links first, so an empty result means that this one opened nothing.
    auto const opened = [&](std::string const& url) {
        links->Opened.clear();
        URL::Open(url);
        return links->Opened.empty() ? "" : links->Opened.front();
    };
    for (std::string const url : {"https://club.example/?a=b", "HTTP://club.example", "mailto:a@b.example", "tel:123"})
        CHECK(opened(url) == url);
    // Only subject and body survive, whatever their case and in their order; attach and cc are
    // dropped, so a link can't add a file or further recipients.
    CHECK(opened("MailTo:a@b.example?attach=/etc/passwd&Subject=Tee%20time&cc=c@d.example&body=9:30")
        == "MailTo:a@b.example?Subject=Tee%20time&body=9:30");
    for (std::string const url : {"", "  ", "file:///etc/passwd", "javascript:alert(1)", "intent://x", "club.example"})
        CHECK(opened(url) == "");

    CHECK(opened("randarules://") == URL::GetBundle("randarules://")->TargetOther);
    system->Platform = "Android";
    CHECK(opened("randarules://") == "randarules://");
    // With the app missing from the phone, its store page opens instead, under the same package
    // name.
    links->Missing = {std::string(URL::GetBundle("randarules://")->TargetAndroid)};
    CHECK(opened("randarules://") == "market://details?id=" + links->Missing[0]);
    // Bundles are looked up with exact case, unlike the schemes above.
    CHECK_FALSE(URL::GetBundle("RandARules://"));
}

TEST_CASE("Each permission is asked for once, one after the other")
{
    Device::StandIn<Device::SimulatedPermission> permissions;
    permissions->Denied = {Permission::Location};
    DeviceManager device;
    auto const answers =
        MainLoop::RunUntilEnd(device.RequestPermission({Permission::Camera, Permission::Camera, Permission::Location}));
    CHECK(answers == std::map<Permission, bool>{{Permission::Camera, true}, {Permission::Location, false}});
    // Camera was requested twice but put to the user once, and a refusal is an answer like any
    // other.
    CHECK(permissions->Asked == std::vector{Permission::Camera, Permission::Location});
}
