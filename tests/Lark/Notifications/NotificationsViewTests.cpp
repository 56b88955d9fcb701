#include <doctest/doctest.h>

#include "Device/Clock.h"
#include "Device/Notifications.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Notifications/Services/MessagingAPI.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/Globalization.h"

using namespace Lark;
using namespace Lark::Notifications;
using Device::NotificationPermission;
using Shell::Router;
namespace CommunityAPI = Social::CommunityAPI;

namespace {

bool IsServerDown = false;

void AnswerCall(Testing::ScriptedServer::Connection& connection, Testing::ReceivedRequest const& request)
{
    if (IsServerDown)
        return connection.Answer(503, "");
    auto const& target = request.Target;
    std::string data = "null";
    if (target.ends_with("/notifications"))
        data = R"([{"TargetType":"headersevendays"},
            {"InAppNotificationId":"1","Timestamp":1777622400,"IsNew":true,"Body":"wants to be your friend",
             "TargetType":"friends","Sender":{"UserId":9,"FullName":"Sofia <b>Brandt"}},
            {"TargetType":"ad"},{"TargetType":"headerearly"},
            {"InAppNotificationId":"2","Timestamp":1777000000,"Body":"liked your round","Reaction":"like","TargetType":"round",
             "Sender":{"UserId":8,"FullName":"Owen Hartley"},"Deeplink":"corvelapp://profile/8",
             "Round":{"Id":5,"Name":"Medal","CourseId":3,"CourseName":"Ternholm Links"}}])";
    else if (target.ends_with("/community"))
        data = R"([{"UserId":8,"IsFriend":true},{"UserId":9,"HasRequestedMyFriendship":true}])";
    else if (target.ends_with("/accept"))
        data = R"({"IsFriend":true})";
    else if (target.ends_with("/reject"))
        data = "{}";
    connection.Answer(200, R"({"Success":true,"Data":)" + data + "}");
}

struct NotificationsTest : Testing::SessionFixture, Shell::ShellTest {
    NotificationsTest() : SessionFixture(AnswerCall)
    {
        SignIn();
        CommunityAPI::ResetAll();
        auto& services = Services::Initialize();
        RegisterSession();
        services.Register(std::make_shared<Api::UserAPI>(*Session, MakeStore(Storage::AppDB::Users)));
        services.Register(std::make_shared<MessagingAPI>(*Session));
        services.Register(std::make_shared<Shell::FocusManager>());
        (void)Run(CommunityAPI::UserCommunityByID(7));
        DefineView("UI/Home/LandingPage");
        DefineView("UI/Profile/Profile");
        Router::Next("/landingpage");
    }
    ~NotificationsTest()
    {
        Services::Dispose();
        CommunityAPI::ResetAll();
    }

    bool WasAsked(std::string const& path)
    {
        return std::ranges::any_of(
            Server.Requests(), [&](auto const& request) { return request.Target.ends_with(path); });
    }
    void OpenList()
    {
        Router::Next("/notifications");
        REQUIRE(WaitUntil([&] { return WasAsked("/notifications/seen"); }));
        Wait(0.5f);
    }

    Device::StandIn<Device::SimulatedClock> Clock;
    Device::StandIn<Device::SimulatedNotifications> Phone;
};

}

TEST_CASE_FIXTURE(NotificationsTest, "Whoever opens the notifications has seen them")
{
    Router::Next("/notifications");
    auto const nothing = Canvas->GetNode()->FindDeep("Empty");
    CHECK_FALSE(nothing->IsActiveInHierarchy()); // Nobody knows yet.
    REQUIRE(WaitUntil([&] { return WasAsked("/notifications/seen"); }));
    Wait(0.5f);
    CHECK_FALSE(nothing->IsActiveInHierarchy());
    CHECK(Shows("Last 7 days"));
    CHECK(Shows("Sofia <b>Brandt wants to be your friend")); // As she has typed it.
    CHECK(Shows(Texts::Globalization::ToLocalizedDate(DateTime(2026, 5, 1, 8), "g")));
    CHECK(Shows("Earlier"));
    CHECK(Shows("Owen Hartley liked your round Medal"));
    CHECK(Shows(" | Ternholm Links"));
}

TEST_CASE_FIXTURE(NotificationsTest, "Without a server nobody says that all is quiet")
{
    IsServerDown = true;
    Router::Next("/notifications");
    auto const failed = Canvas->GetNode()->FindDeep("Failed");
    CHECK(WaitUntil([&] { return failed->IsActiveInHierarchy(); }));
    CHECK_FALSE(Canvas->GetNode()->FindDeep("Empty")->IsActiveInHierarchy());
    IsServerDown = false;
    Router::Next("/landingpage");
    Router::Next("/notifications");
    CHECK(WaitUntil([&] { return Shows("Earlier"); }));
    CHECK_FALSE(failed->IsActiveInHierarchy());
}

TEST_CASE_FIXTURE(NotificationsTest, "A request for friendship is answered in its row")
{
    OpenList();
    SUBCASE("accepted")
    {
        Tap(Canvas->GetNode()->FindDeep("AcceptButton"));
        REQUIRE(WaitUntil([&] { return CommunityAPI::IsFriend(9); }));
        Wait(0.5f);
        CHECK(Shows("Sofia <b>Brandt and you are now friends"));
        CHECK(WasAsked("/relationship/9/accept"));
    }
    SUBCASE("denied")
    {
        Tap(Canvas->GetNode()->FindDeep("DenyButton"));
        REQUIRE(WaitUntil([&] { return WasAsked("/relationship/9/reject"); }));
        CHECK(WaitUntil([&] { return !Shows("wants to be your friend"); }));
        CHECK(Shows("Owen Hartley"));
        Drag({540, 1500}, {540, 300}); // The server still has it.
        Wait(1);
        CHECK(WaitUntil([&] { return Shows("wants to be your friend"); }));
    }
}

TEST_CASE_FIXTURE(NotificationsTest, "While notifications are off, a banner says so once a week")
{
    Phone->CurrentPermission = NotificationPermission::Denied;
    OpenList();
    CHECK(Shows("Notifications are off"));
    Tap("Turn them on in settings");
    CHECK(Phone->SettingsOpened == 1);
    Phone->SetPermission(NotificationPermission::Authorized);
    CHECK_FALSE(Shows("Notifications are off"));

    Phone->SetPermission(NotificationPermission::Denied);
    CHECK_FALSE(Shows("Notifications are off"));
    Clock->Advance(TimeSpan::FromDays(7) + TimeSpan::FromSeconds(1));
    Services::Get<Shell::FocusManager>()->OnFocus(true);
    CHECK(Shows("Notifications are off"));
    Tap("icon:close");
    Wait(1);
    CHECK_FALSE(Shows("Notifications are off"));
}

TEST_CASE_FIXTURE(NotificationsTest, "Pulling the list down fetches it again")
{
    OpenList();
    auto const countFetches = [&] {
        return std::ranges::count_if(
            Server.Requests(), [](auto const& request) { return request.Target.ends_with("/notifications"); });
    };
    Drag({540, 1300}, {540, 1200});
    Wait(0.5f);
    CHECK(countFetches() == 1);
    Drag({540, 1500}, {540, 300});
    CHECK(WaitUntil([&] { return countFetches() == 2; }));
}
