/*
 * Tests how the application starts and what it does around the sign-in: gates, links that wait,
 * stored sessions, the icon's badge, drawing at rest and an end amid typing. Most tests bring the
 * simulated server or phone into a state first, then sign in or restart, and compare the open
 * route and the visible texts.
 */
#include "Lark/AppTest.h"

#include "Backend/Json.h"
#include "Device/Notifications.h"
#include "Stage/Scene.h"

using namespace Lark;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "The application starts at the sign-in, and after a restart where the golfer was")
{
    CHECK(OpenRoute() == "/main");
    CHECK(Shows("Log in with e-mail"));
    SignIn();
    CHECK(OpenRoute() == "/landingpage");
    CHECK(Shows("8 friends"));
    Restart();
    CHECK(OpenRoute() == "/landingpage");
    CHECK(Shows("Nora"));
    // Still one login after two starts, so the second start used the stored session.
    CHECK(Server.Count("POST login") == 1);
    SignOut();
    CHECK(OpenRoute() == "/main");
}

TEST_CASE_FIXTURE(AppTest, "A signed-in golfer is stopped by the gate that applies")
{
    std::string golfer, title;
    SUBCASE("terms") { golfer = "pekka.vuorio", title = "Updated Terms & Conditions"; }
    SUBCASE("birthday") { golfer = "freja.holmgaard", title = "When were you born?"; }
    SUBCASE("notifications")
    {
        // This is set before the sign-in, so that it already holds when the gate is chosen.
        Phone<Device::SimulatedNotifications>().CurrentPermission = Device::NotificationPermission::Denied;
        golfer = "nora.lindqvist", title = "Maybe later";
    }
    SignIn(golfer);
    CHECK(Sees(title));
}

TEST_CASE_FIXTURE(AppTest, "A link waits for the sign-in and for what the features load")
{
    Open("corvelapp://notifications");
    // While this answer is held, the features haven't finished loading. The link must leave the
    // golfer on the home page until the release.
    Server.Hold("GET community");
    SignIn();
    CHECK(OpenRoute() == "/landingpage");
    Server.Release();
    CHECK(WaitUntil([] { return OpenRoute() == "/notifications"; }));
}

TEST_CASE_FIXTURE(AppTest, "A stored session starts at home however the server behaves")
{
    SignIn();
    SUBCASE("failing") { Server.Fail(); }
    SUBCASE("unreachable") { Server.Disconnect(); }
    SUBCASE("silent") { Server.Silence(); }
    Restart();
    Wait(31); // Until the requests have timed out.
    CHECK(OpenRoute() == "/landingpage");
    CHECK(Shows("Nora"));
}

TEST_CASE_FIXTURE(AppTest, "The application's icon counts a message that another golfer sends")
{
    auto const nora = std::to_string(SignIn());
    auto const& phone = Phone<Device::SimulatedNotifications>();
    // A copy of the number, while phone is a reference: the wait below compares the badge of that
    // moment with the earlier one.
    auto const before = phone.Badge;
    // The conversation has to exist first, because the id in its answer is part of the path for
    // the message.
    auto const conversation = Backend::Parse(
        Server.Send("maja.forsell", "POST 3/user/me/conversations", R"({"MemberRefs":[{"Id":)" + nora + "}]}"));
    Server.Send("maja.forsell", "POST 3/conversation/" + Backend::Text(conversation, "Id") + "/messages",
        R"({"Body":"Tee time at nine?"})");
    CHECK(WaitUntil([&] { return phone.Badge == before + 1; }));
}

TEST_CASE_FIXTURE(AppTest, "A page at rest draws nothing, so that Lark can sleep")
{
    SUBCASE("sign-in") {}
    SUBCASE("home") { SignIn(); }
    Wait(10);
    Settle();
    // Counting starts after the page has settled, so frames drawn while it loads don't matter. The
    // next thirty seconds may add none.
    auto const drawn = GetScene().DrawnFrames();
    Wait(30);
    CHECK(GetScene().DrawnFrames() - drawn == 0);
}

TEST_CASE_FIXTURE(AppTest, "Lark can end while something is being typed into a search")
{
    Open("/profile/" + std::to_string(SignIn()) + "/playedrounds/all");
    Type("Name, course or player", "Henrik");
    Restart(); // An exception that is logged fails the test.
}
