/*
 * Registers a desktop for pushes, sends texts to the mailbox that belongs to its token, and
 * follows the token through refusal, restart and unregistering. The refusal and the token must
 * both outlast the object that a restart replaces.
 */
#include "Device/Notifications.h"

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Device/Preferences.h"

using namespace Lark;
using namespace Lark::Device;

TEST_CASE("A desktop gets the pushes that are sent to its token")
{
    StandIn<MemoryPreferences> const preferences;
    auto phone = std::make_unique<LocalNotifications>();
    CHECK(phone->PushToken().empty());
    phone->RegisterForPush();
    auto const token = phone->PushToken();
    std::vector<std::string> links;
    auto const listen = [&] {
        return phone->OnPushReceived.Add([&](bool wasTapped, PushData const& data) {
            CHECK_FALSE(wasTapped);
            links.push_back(data.at("deeplink"));
        });
    };
    auto listening = listen();
    auto const send = [&](std::string const& text) { return Mailbox::Send(Mailbox::SharedPath(token), text); };
    // Sending succeeds, but a text that isn't whole JSON is no push: the listener hears just the
    // next one.
    CHECK(send("{"));
    CHECK(send(R"({"deeplink":"corvelapp://feed"})"));
    MainLoop::RunUntil([&] { return !links.empty(); });
    CHECK(links == std::vector<std::string>{"corvelapp://feed"});

    // Refused, also after a restart, until the user changes that.
    phone->OpenSettings();
    phone.reset();
    CHECK_FALSE(send("{}"));
    phone = std::make_unique<LocalNotifications>();
    phone->RegisterForPush();
    CHECK_FALSE(phone->AreAllowed());
    CHECK(phone->PushToken().empty());
    // Each call here flips the user's choice: the one above refused pushes, this one allows them
    // again and brings back the same token.
    phone->OpenSettings();
    CHECK(phone->PushToken() == token);
    phone->UnregisterForPush();
    CHECK_FALSE(send("{}"));
}
