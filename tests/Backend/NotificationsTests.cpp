#include <unistd.h>

#include <doctest/doctest.h>

#include "Backend/TestServer.h"
#include "Core/Mailbox.h"
#include "Core/MainLoop.h"

using namespace Lark;
using namespace Lark::Backend;

TEST_CASE("What happens to a golfer reaches the device that is registered for them")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const token = "push-test-" + std::to_string(getpid());
    std::string const device = R"({"IsValid":true,"Provider":"FCM","Token":")" + token + "\"}";
    std::string received;
    Mailbox const phone(Mailbox::SharedPath(token), [&](std::string const& text) { received = text; });
    auto const act = [&](char const* action) {
        CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/" + action).Status == 200);
    };

    CHECK(bo.Send("PUT", "2/user/me/devices", device).Status == 200);
    act("request");
    MainLoop::RunUntil([&] { return !received.empty(); });
    Json const push = Parse(received);
    CHECK(Text(push, "notificationType") == "friends");
    CHECK(Text(push, "deeplink") == "corvelapp://profile/" + std::to_string(ann.UserId));
    CHECK(bo.Send("PUT", "2/user/me/notifications/seen/" + Text(push, "inAppNotificationId")).Status == 200);
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 0);

    received.clear();
    CHECK(bo.Send("DELETE", "2/user/me/devices", device).Status == 200);
    act("follow"); // No device is told.
    act("unfollow");
    act("follow");
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 1);
    CHECK(ann.Send("PUT", "2/user/me/devices", device).Status == 200); // The phone has another owner now.
    CHECK(bo.Send("POST", "2/user/me/relationship/" + std::to_string(ann.UserId) + "/accept").Status == 200);
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(Text(Parse(received), "notificationType") == "profile");

    CHECK(bo.Send("POST", "2/user/me/relationship/" + std::to_string(ann.UserId) + "/block").Status == 200);
    CHECK(bo.Send("PUT", "2/user/me/notifications/seen").Status == 200);
    act("unfollow");
    CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/follow").Status == 403);
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 0);
}

TEST_CASE("Notifications are for their golfer only")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const theirs = "2/user/" + std::to_string(bo.UserId);
    CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/follow").Status == 200);
    std::string const id = Text(ToList(bo.Get("2/user/me/notifications").Data)[1], "InAppNotificationId");
    struct {
        char const* Method;
        std::string Path;
        char const* Body;
    } const calls[] = {{"GET", "/notifications", ""}, {"GET", "/notifications/counts", ""},
        {"PUT", "/notifications/seen", ""}, {"PUT", "/notifications/seen/" + id, ""},
        {"PUT", "/devices", R"({"Provider":"FCM","Token":"theirs"})"},
        {"DELETE", "/devices", R"({"Provider":"FCM","Token":"theirs"})"}};
    for (auto const& [method, path, body] : calls) {
        CAPTURE(method);
        CAPTURE(path);
        CHECK(ann.Send(method, theirs + path, body).Status == 403);
    }
    CHECK(ann.Send("PUT", "2/user/me/notifications/seen/" + id).Status == 200); // Changes nothing.
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 1);
    CHECK(bo.Send("PUT", "2/user/me/devices", R"({"Provider":"FCM","Token":""})").Status == 400);
}

TEST_CASE("A golfer reads notifications in their language")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/follow").Status == 200);
    auto const text = [&] { return Text(ToList(bo.Get("2/user/me/notifications").Data)[1], "Body"); };
    CHECK(text() == "follows you");
    CHECK(bo.Send("PATCH", "2/user/me", R"({"LastKnownDeviceLanguage":"de"})").Status == 200);
    CHECK(text() == "folgt dir");
    CHECK(bo.Send("PATCH", "2/user/me", R"({"Language":"en"})").Status == 200);
    CHECK(text() == "follows you");
}

TEST_CASE("What a golfer has switched off is listed, but doesn't reach their device")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const token = "push-switch-test-" + std::to_string(getpid());
    std::vector<std::string> received;
    Mailbox const phone(Mailbox::SharedPath(token),
        [&](std::string const& text) { received.push_back(Text(Parse(text), "notificationType")); });
    CHECK(bo.Send("PUT", "2/user/me/devices", R"({"Provider":"FCM","Token":")" + token + "\"}").Status == 200);
    CHECK(bo.Send("PATCH", "2/user/me", R"({"NotificationSettings":{"NewFollower":0}})").Status == 200);

    for (char const* action : {"follow", "request"})
        CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/" + action).Status == 200);
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(received == std::vector<std::string>{"friends"});
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 2);
}
