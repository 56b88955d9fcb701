/*
 * Runs MessagingAPI and MessagingManager against the fixture's server and checks the requests
 * sent, the state kept and what the phone and the analytics were told. SignIn gives the session of
 * user 7, while a Login through the server gives user 8. ManagerFixture starts nothing until
 * Start, so a test can choose whether somebody is signed in by then. Requests end while the main
 * loop runs, so Run or Settle comes before the checks that depend on them.
 */
#include <doctest/doctest.h>

#include "Lark/Notifications/MessagingFixture.h"

using namespace Lark;
using namespace Lark::Notifications;
using Lark::Testing::MessagingFixture;
using Strings = std::vector<std::string>;

namespace {

// Remembers events with their properties.
struct Recorder final : Analytics::IAnalyticsService {
    void Initialize() override {}
    void SetUser(Api::UserObject const&) override {}
    void OnLoggedIn(int64_t) override {}
    void OnLoggedOut() override {}
    void SendPushToken(std::string const& provider, std::string const& token, bool isRegistered) override
    {
        Token = provider + " " + token + (isRegistered ? " on" : " off");
    }
    void SetUserProp(std::string const&, std::string const&) override {}
    void RegisterSuperProp(std::string const&, std::string const&) override {}
    // Keeps only the latest properties for each category.
    void LogEvent(std::string const& category, Properties const& properties) override { Events[category] = properties; }

    std::string Token;
    std::map<std::string, Properties> Events;
};

struct ManagerFixture : MessagingFixture {
    // Calling it again replaces both services while the session stays, as a restart of the
    // application would.
    void Start()
    {
        Notifications = std::make_unique<MessagingAPI>(*Session);
        Manager = std::make_unique<MessagingManager>(*Session, *Notifications, Analytics, Focus);
        Settle();
    }

    // The order of these members matters: Analytics is built from Recorded, and Manager, built
    // from the three before it, goes first when they are destroyed.
    std::shared_ptr<Recorder> Recorded = std::make_shared<Recorder>();
    Analytics::AnalyticsService Analytics{*Session, {Recorded}};
    Shell::FocusManager Focus;
    std::unique_ptr<MessagingAPI> Notifications;
    std::unique_ptr<MessagingManager> Manager;
};

}

TEST_CASE("Notifications are fetched once in 15 seconds and belong to who is signed in")
{
    MessagingFixture app;
    app.SignIn();
    MessagingAPI api(*app.Session);
    int lists = 0;
    int unread = -1;
    auto const listening = api.OnInAppNotificationReceived.Add([&](auto const&) { ++lists; });
    auto const counting = api.OnInAppNotificationCountsChanged.Add(
        [&](InAppNotificationCounts const& counts) { unread = counts.Unread; });

    CHECK(MessagingFixture::Run(api.RefreshNotifications(false)).Value().size() == 2);
    // The second call comes within the 15 seconds and is answered from memory: one request, one
    // event.
    CHECK(MessagingFixture::Run(api.RefreshNotifications(false)).Value().size() == 2);
    CHECK(app.Asked() == Strings{"GET user/7/notifications?language=en"});
    CHECK(lists == 1);
    CHECK(MessagingFixture::Run(api.RefreshNotifications(true)).Value().size() == 2);
    CHECK(app.Asked() == Strings{"GET user/7/notifications?language=en"});

    CHECK(MessagingFixture::Run(api.RefreshNotificationCounts()).Value().Unread == 3);
    CHECK(unread == 3);
    // A refused change must leave the flags and the count as they were.
    app.RefusesChanges = true;
    CHECK(MessagingFixture::Run(api.MarkAllAsSeen()));
    CHECK(api.Notifications()[0]->IsNew);
    CHECK(api.NewNotificationsCount() == 3);
    app.RefusesChanges = false;
    CHECK(!MessagingFixture::Run(api.MarkAllAsSeen()));
    CHECK_FALSE(api.Notifications()[0]->IsNew);
    CHECK(unread == 0);
    app.Asked();
    CHECK(!MessagingFixture::Run(api.MarkAllAsSeen()));
    CHECK(app.Asked().empty()); // There is nothing new.

    // Set by hand, so that the mark below has something to change.
    api.Notifications()[0]->IsNew = true;
    CHECK(!MessagingFixture::Run(api.MarkNotificationAsSeen("a")));
    CHECK_FALSE(api.Notifications()[0]->IsNew);
    // The slash is escaped, so an id can't lead to another path of the server.
    CHECK(!MessagingFixture::Run(api.MarkNotificationAsSeen("../x")));
    CHECK(app.Asked()
        == Strings{"PUT user/7/notifications/seen/a", "GET user/7/notifications/counts",
            "PUT user/7/notifications/seen/..%2Fx", "GET user/7/notifications/counts"});

    // An answer that comes after the sign-out is nobody's.
    auto const late = api.RefreshNotifications(true);
    // The request is still under way here. Its caller gets the two entries, but the API's own list
    // must stay empty.
    app.Session->Clear();
    CHECK(MessagingFixture::Run(late).Value().size() == 2);
    CHECK(api.Notifications().empty());
    CHECK(api.NewNotificationsCount() == 0);
    CHECK(unread == 0);
    CHECK(MessagingFixture::Run(api.RefreshNotifications(true)).Error() == Error::InvalidSession());
}

TEST_CASE("Each golfer who signs in gets pushes, and none after signing out")
{
    ManagerFixture app;
    app.Start();
    CHECK(app.Asked().empty());
    CHECK(app.Phone->Channels.empty()); // Nobody was asked for anything yet.
    app.Manager->TryRegisterPushToken(); // As a registration does, before there is an account.
    ManagerFixture::Settle();
    CHECK(app.Asked().empty());

    for (int i = 0; i < 2; ++i) { // The second time in the same run, too.
        CHECK(!MessagingFixture::Run(app.Session->Login("me@lark.example", "secret")).HasError());
        ManagerFixture::Settle();
        CHECK(app.Asked() == Strings{"POST login", "PUT user/8/devices"});
        CHECK(app.Server.Requests().back().Body == R"({"IsValid":true,"Provider":"FCM","Token":"simulated-device"})");
        CHECK(app.Recorded->Token == "FCM simulated-device on");
        // The server already has this token, so nothing is sent.
        app.Manager->TryRegisterPushToken();
        ManagerFixture::Settle();
        CHECK(app.Asked().empty());

        CHECK(!MessagingFixture::Run(app.Session->LogOut()));
        // The device goes first, while its owner is still signed in.
        CHECK(app.Asked() == Strings{"DELETE user/8/devices", "POST logout"});
        CHECK_FALSE(app.Phone->IsRegistered);
    }
    // One channel, though there were two sign-ins.
    CHECK(app.Phone->Channels.size() == 1);

    // A session that runs out has no sign-out.
    CHECK(!MessagingFixture::Run(app.Session->Login("me@lark.example", "secret")).HasError());
    ManagerFixture::Settle();
    CHECK(app.Phone->IsRegistered);
    // Nothing calls LogOut here, so the manager has to notice the cleared session and unregister
    // the phone.
    app.Session->Clear();
    CHECK_FALSE(app.Phone->IsRegistered);
}

TEST_CASE("Who wants no notifications while registering isn't asked by the new account, but by a later sign-in")
{
    ManagerFixture app;
    app.Start();
    app.Manager->Decline();
    app.IsNewUser = true;
    auto const signIn = [&] {
        CHECK(!MessagingFixture::Run(app.Session->Login("me@lark.example", "secret")).HasError());
        ManagerFixture::Settle();
    };
    signIn();
    CHECK_FALSE(app.Phone->IsRegistered);
    app.Start(); // With the stored session.
    // The same session is confirmed, now without the mark of a new user. That is no fresh sign-in,
    // so the refusal still holds.
    auto checked = app.Session->Data();
    checked.IsNewUser = false;
    app.Session->OnAuthenticated(checked);
    ManagerFixture::Settle();
    CHECK_FALSE(app.Phone->IsRegistered);

    CHECK(!MessagingFixture::Run(app.Session->LogOut()));
    app.IsNewUser = false;
    signIn();
    CHECK(app.Phone->IsRegistered);
}

TEST_CASE("A token that the server didn't take is sent again when the application is back in front")
{
    ManagerFixture app;
    app.SignIn();
    app.RefusesChanges = true;
    app.Start();
    // The token went out in Start and was answered with 500.
    CHECK(app.Recorded->Events.contains("DeviceTokenSendFailed"));
    app.RefusesChanges = false;
    app.Asked();
    Device::Lifecycle::Get().OnFocus(false);
    ManagerFixture::Settle();
    CHECK(app.Asked().empty());
    // Coming to the front refreshes the list as well as sending the token; going to the back did
    // neither.
    Device::Lifecycle::Get().OnFocus(true);
    ManagerFixture::Settle();
    CHECK(app.Asked() == Strings{"GET user/7/notifications?language=en", "PUT user/7/devices"});
}

TEST_CASE("A push tells its listeners and refreshes the count")
{
    ManagerFixture app;
    app.SignIn();
    app.Start();
    app.Asked();
    std::string link;
    auto const listening = app.Manager->OnPushReceived.Add(
        [&](bool isLaunch, Device::PushData const& data) { link = isLaunch ? data.at("deeplink") : "none"; });
    // Without a launch the listener must not look for a deeplink, as at() throws when the key is
    // missing.
    app.Phone->OnPushReceived(false, {});
    CHECK(link == "none");
    CHECK(app.Recorded->Events["OnPushReceived"]["isLaunch"] == "False");
    app.Phone->OnPushReceived(true, {{"deeplink", "corvelapp://feed"}});
    CHECK(link == "corvelapp://feed");
    CHECK(app.Recorded->Events["OnPushReceived"]["deeplink"] == "corvelapp://feed");
    ManagerFixture::Settle();
    // One count for each of the two pushes; the list itself isn't fetched.
    CHECK(app.Asked() == Strings{"GET user/7/notifications/counts", "GET user/7/notifications/counts"});
    CHECK(app.Notifications->NewNotificationsCount() == 3);
}
