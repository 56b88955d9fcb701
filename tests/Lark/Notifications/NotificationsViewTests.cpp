/*
 * Drives the notifications page of the running application against the test server. SignIn happens
 * in the constructor, and OpenList opens the page and waits for the work to end. Tests that care
 * about the order of answers call Hold before the request goes out and Release when the answer may
 * arrive. A SUBCASE runs the whole test again from its first line, with a new fixture, so each one
 * starts from a freshly opened list.
 */
#include "Device/Notifications.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/AppTest.h"
#include "Backend/Database.h"
#include "Lark/Notifications/Screens/NotificationElement.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Stage/Node.h"

using namespace Lark;
using Device::NotificationPermission;
using Testing::AppTest;
namespace CommunityAPI = Social::CommunityAPI;

namespace {

struct NotificationsTest : AppTest {
    NotificationsTest() { SignIn(); }
    void OpenList()
    {
        Open("/notifications");
        Settle();
    }
};

}

TEST_CASE_FIXTURE(NotificationsTest, "Whoever opens the notifications has seen them")
{
    Server.ChangeUser("elsa.norrman", R"({"lastName":"<b>Norrman","fullName":"Elsa <b>Norrman"})");
    // 1777622400 is 1 May 2026, 08:00 UTC, the time that the localized date below is made from.
    Server.Db().Execute("UPDATE Notifications SET Time = 1777622400 WHERE Reaction = 'clap'");
    Server.Hold("GET notifications");
    OpenList();
    CHECK_FALSE(Shows("All quiet")); // Nobody knows yet.
    // Opening alone isn't seeing: the mark waits until the list has come.
    CHECK(Server.Count("PUT notifications/seen") == 0);
    Server.Release();
    Settle();
    CHECK(Server.Count("PUT notifications/seen") == 1);
    CHECK_FALSE(Shows("All quiet"));
    CHECK(Shows("Last 7 days"));
    CHECK(Shows("Elsa <b>Norrman wants to be your friend")); // As she has typed it.
    CHECK(Shows(Texts::Globalization::ToLocalizedDate(DateTime(2026, 5, 1, 8), "g")));
    CHECK(Shows("Earlier"));
    CHECK(Shows("Henrik Sandell liked your round"));
    CHECK(Shows(" | "));
}

TEST_CASE_FIXTURE(NotificationsTest, "What was seen isn't new again when an older answer comes late")
{
    auto& api = Services::Need<Notifications::MessagingManager>().API;
    REQUIRE(!Await(api.RefreshNotificationCounts()).HasError());
    // Without anything new, MarkAllAsSeen would send nothing and the test would prove nothing.
    REQUIRE(api.NewNotificationsCount() > 0);
    Server.Hold("GET notifications");
    Server.Hold("GET notifications/counts");
    auto const list = api.RefreshNotifications(/*forceRefresh=*/true);
    auto const counts = api.RefreshNotificationCounts();
    // Gives both requests time to go out, so that they are older than the mark.
    Wait(1);
    CHECK(!Await(api.MarkAllAsSeen()));
    Server.Release("GET notifications");
    Server.Release("GET notifications/counts");
    CHECK(!Await(list).HasError());
    CHECK(!Await(counts).HasError());
    CHECK(api.NewNotificationsCount() == 0);
    CHECK(std::ranges::count(api.Notifications(), true, &Notifications::InAppNotification::IsNew) == 0);
}

TEST_CASE_FIXTURE(NotificationsTest, "Without a server nobody says that all is quiet")
{
    Server.Disconnect();
    OpenList();
    CHECK(FindNode("Failed"));
    CHECK_FALSE(Shows("All quiet"));
    Server.Restore();
    // Leaving and opening again is what loads the list anew.
    Open("/landingpage");
    OpenList();
    CHECK(Shows("Earlier"));
    CHECK_FALSE(FindNode("Failed"));
}

TEST_CASE_FIXTURE(NotificationsTest, "A request for friendship is answered in its row")
{
    OpenList();
    SUBCASE("accepted")
    {
        TapNode("AcceptButton");
        CHECK(Sees("Marcus Ellery and you are now friends"));
        CHECK(CommunityAPI::IsFriend(Server.UserId("marcus.ellery")));
    }
    SUBCASE("denied")
    {
        TapNode("DenyButton");
        // Only the answered row goes; Elsa's request stays.
        CHECK(Gone("Marcus Ellery"));
        CHECK(Shows("Elsa Norrman wants to be your friend"));
        CHECK(Server.Count("POST relationship/*/reject") == 1);
    }
}

TEST_CASE_FIXTURE(NotificationsTest, "An answer to a request shows also when the list has come again meanwhile")
{
    OpenList();
    Open("/landingpage");
    Server.Hold("GET notifications");
    // The rows are those of the first visit, as the new list is held back.
    OpenList();
    Server.Hold("POST accept");
    TapNode("AcceptButton");
    // New rows take the place of the tapped one while its answer is still on the way, so the
    // answer has to reach whatever row now shows the request.
    Server.Release("GET notifications");
    Settle();
    Server.Release("POST accept");
    CHECK(Sees("Marcus Ellery and you are now friends"));
}

TEST_CASE_FIXTURE(NotificationsTest, "While notifications are off, a banner says so once a week")
{
    auto& phone = Phone<Device::SimulatedNotifications>();
    phone.CurrentPermission = NotificationPermission::Denied;
    OpenList();
    CHECK(Shows("Notifications are off"));
    Tap("Turn them on in settings");
    CHECK(phone.SettingsOpened == 1);
    phone.SetPermission(NotificationPermission::Authorized);
    CHECK_FALSE(Shows("Notifications are off"));

    // The banner was shown less than a week ago, so a new refusal doesn't bring it back.
    phone.SetPermission(NotificationPermission::Denied);
    CHECK_FALSE(Shows("Notifications are off"));
    // Just past the week; getting the focus back makes the page look again.
    AdvanceClock(TimeSpan::FromDays(7) + TimeSpan::FromSeconds(1));
    SetFocus(false);
    SetFocus(true);
    CHECK(Shows("Notifications are off"));
    Tap("icon:close");
    Wait(1);
    CHECK_FALSE(Shows("Notifications are off"));
}

TEST_CASE_FIXTURE(NotificationsTest, "Pulling the list down fetches it again")
{
    OpenList();
    // Too short a pull, 100 against 1200 below: the count stays at the one fetch from opening.
    Drag({540, 1300}, {540, 1200});
    Wait(0.5f);
    CHECK(Server.Count("GET notifications") == 1);
    Drag({540, 1500}, {540, 300});
    CHECK(WaitUntil([&] { return Server.Count("GET notifications") == 2; }));
}

TEST_CASE_FIXTURE(NotificationsTest, "A notification about a round leads there only when the round can be watched")
{
    OpenList();
    SUBCASE("it is there")
    {
        Tap("Henrik Sandell liked your round");
        CHECK(WaitUntil([&] { return OpenRoute() != "/notifications"; }));
        CHECK(GameSession::GameManager::Current()->Id() != 0);
    }
    SUBCASE("it is private, and she no longer plays in it")
    {
        // Changes the stored record itself, so the server decides by its own rules. json() makes
        // true a boolean and [] an array; without it both would be stored as text.
        Server.Db().Execute("UPDATE Games SET Record = json_set(Record, '$.IsPrivate', json('true'), '$.Players', "
                            "json('[]')) WHERE CreatorId = ?",
            Server.UserId("nora.lindqvist"));
        Tap("Henrik Sandell liked your round");
        CHECK(Sees("Only its players can see it"));
        CHECK(GameSession::GameManager::Current()->Id() == 0);
        CHECK(OpenRoute() == "/notifications");
    }
    SUBCASE("it has become private since")
    {
        // A bare 403 has to read the same as the refusal above, while a 404 below says that the
        // game is gone.
        Server.Fail({}, {.Status = 403});
        Tap("Henrik Sandell liked your round");
        CHECK(Sees("Only its players can see it"));
    }
    SUBCASE("it has been deleted")
    {
        Server.Fail({}, {.Status = 404});
        Tap("Henrik Sandell liked your round");
        CHECK(Sees("Game no longer available"));
        CHECK(OpenRoute() == "/notifications");
    }
}

TEST_CASE_FIXTURE(NotificationsTest, "An offer to follow goes with the tap, and comes back when that has failed")
{
    OpenList();
    CHECK_FALSE(FindNode("FollowButton"));
    auto const starId = Server.UserId("lucia.montoro");
    // Sent to the server past the phone, as if she had unfollowed from another device.
    Server.Send("nora.lindqvist", "POST 2/user/me/relationship/" + std::to_string(starId) + "/unfollow");
    Settle(); // The phone hears of it, and loads the list again.
    auto const notification = std::make_shared<Notifications::InAppNotification>();
    *notification = {.Timestamp = 1777622400, .Sender = std::make_shared<Api::UserObject>(), .Body = "follows you"};
    notification->Sender->UserId = starId;
    auto const row = FindNode("Card")->GetComponentInParent<Notifications::NotificationElement>();
    // Puts a notification made by hand into an existing row; the offer to follow then concerns its
    // sender.
    row->SetPostData(notification, [](bool) {});
    row->OfferToFollow();

    // The first tap fails, and the button must return for the second tap to find it.
    Server.Fail("POST follow");
    TapNode("FollowButton");
    Settle();
    CHECK(Server.Count("POST follow") == 1);
    Server.Restore();
    TapNode("FollowButton");
    Settle();
    CHECK_FALSE(FindNode("FollowButton"));
    CHECK(CommunityAPI::IsFollowed(starId));
}
