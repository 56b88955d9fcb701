#include <doctest/doctest.h>

#include "Device/Notifications.h"
#include "Lark/Account/SignedInTest.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Notifications/Screens/CountBadges.h"
#include "Lark/Notifications/Screens/NotificationsReminderOverlay.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Notifications;
using Device::NotificationPermission;
using Shell::Router;

namespace {

// A golfer at home who hasn't turned notifications on.
struct ReminderTest : Account::SignedInTest {
    ReminderTest()
    {
        Phone->CurrentPermission = NotificationPermission::Denied;
        DefineView("UI/Home/LandingPage");
        Router::Next("/landingpage");
        auto& services = *Services::Instance();
        auto const analytics = std::make_shared<Analytics::AnalyticsService>(
            *Session, Router::History(), std::vector<std::shared_ptr<Analytics::IAnalyticsService>>());
        auto const notifications = std::make_shared<MessagingAPI>(*Session);
        services.Register(analytics);
        services.Register(notifications);
        services.Register(std::make_shared<MessagingManager>(
            *Session, *notifications, *analytics, *Services::Get<Shell::FocusManager>()));
        Step(5);
    }

    Device::StandIn<Device::SimulatedNotifications> Phone;
};

}

TEST_CASE_FIXTURE(ReminderTest, "A golfer without pushes is reminded twice, half a year apart")
{
    auto const remind = [&] {
        bool const isOpen = NotificationsReminderOverlay::TryOpen(7);
        Wait(1);
        CHECK(Shows("Maybe later") == isOpen);
        if (isOpen)
            Tap("Maybe later");
        Wait(1);
        CHECK_FALSE(Shows("Maybe later"));
        return isOpen;
    };
    CHECK(remind());
    CHECK_FALSE(remind());
    CHECK(NotificationsReminderOverlay::TryOpen(8)); // Another golfer on the same phone.
    Wait(1);
    Tap({540, 100});
    Wait(1);
    Clock->Advance(TimeSpan::FromDays(179));
    CHECK_FALSE(remind());
    Clock->Advance(TimeSpan::FromDays(1));
    CHECK(remind());
    Clock->Advance(TimeSpan::FromDays(1000));
    CHECK_FALSE(remind());

    // Who has had them in between is reminded anew.
    Phone->CurrentPermission = NotificationPermission::Authorized;
    CHECK_FALSE(remind());
    Phone->CurrentPermission = NotificationPermission::Denied;
    CHECK(remind());
}

TEST_CASE_FIXTURE(ReminderTest, "Turning notifications on leads to the system's settings when they were refused")
{
    REQUIRE(NotificationsReminderOverlay::TryOpen(7));
    Wait(1);
    Tap("Keep me informed");
    CHECK(Phone->SettingsOpened == 1);
    Wait(1);
    CHECK_FALSE(Shows("Keep me informed"));
}

TEST_CASE_FIXTURE(ReminderTest, "A new golfer is reminded once there is something to hear about")
{
    using State = NotificationsReminderOverlay::ReminderNotificationTriggerState;
    State const fresh = {.IsNewUser = true};
    CHECK_FALSE(fresh.GetShouldTrigger(7)); // Nothing is known about the golfer.
    struct {
        int Rounds;
        int Friends;
        bool IsDue;
    } const cases[] = {{19, 9, false}, {20, 0, true}, {10, 9, false}, {10, 10, true}, {9, 50, false}};
    for (auto const& [rounds, friends, isDue] : cases) {
        CAPTURE(rounds);
        CAPTURE(friends);
        {
            std::lock_guard const lock(Mutex);
            Extras =
                R"({"RoundCount":)" + std::to_string(rounds) + R"(,"FriendsCount":)" + std::to_string(friends) + "}";
        }
        (void)Run(Services::Get<Api::UserAPI>()->GetExtrasByID(7, true));
        CHECK(fresh.GetShouldTrigger(7) == isDue);
    }
    State const reminded = {
        .IsNewUser = true, .TriggerCount = 1, .LastTriggerStamp = Clock->UtcNow() - TimeSpan::FromDays(364)};
    CHECK_FALSE(reminded.GetShouldTrigger(7));
    Clock->Advance(TimeSpan::FromDays(1));
    CHECK(reminded.GetShouldTrigger(7));
}

TEST_CASE_FIXTURE(ReminderTest, "The bell counts what is new, up to 99")
{
    auto const bar = Stage::Templates::Instantiate("Controls/TopBarWidget", Root);
    auto const badge = bar->FindDeep("NotificationsButton")->GetComponent<UIMessagingBadge>();
    auto const plate = badge->GetNode()->FindDeep("Badge");
    auto const text = plate->FindDeep("Label")->GetComponent<Stage::Label>();
    auto const notifications = Services::Get<MessagingAPI>();
    Step();
    struct {
        int Count;
        char const* Text;
    } const cases[] = {{1, "1"}, {-3, ""}, {99, "99"}, {0, ""}, {5000, "99"}};
    for (auto const& [count, shown] : cases) {
        notifications->NewNotificationsCount() = count;
        notifications->OnInAppNotificationCountsChanged({count});
        CHECK(text->Text() == shown);
        CHECK(plate->IsActiveInHierarchy() == (count > 0));
    }
    badge->GetNode()->SetActive(false);
    CHECK(text->Text().empty());
    notifications->NewNotificationsCount() = 4; // Learnt while the bell was hidden.
    badge->GetNode()->SetActive(true);
    CHECK(text->Text() == "4");
}

TEST_CASE_FIXTURE(ReminderTest, "Developers show themselves a notification, and send it as a push")
{
    std::string opened;
    auto const listening = Services::Get<MessagingManager>()->OnPushReceived.Add(
        [&](bool isLaunch, Device::PushData const& data) { opened = isLaunch ? data.at("deeplink") : ""; });
    Stage::Templates::Instantiate("UI/Developers/FakeNotification", Root);
    Tap("Tap the push");
    CHECK(opened == "corvelapp://notifications");
    Tap("Receive it as a push");
    CHECK(opened.empty());
    auto const row = Root->FindDeep("Row");
    CHECK_FALSE(row->IsSelfActive());
    Tap("Show it here");
    CHECK(row->IsSelfActive());
    CHECK(row->FindDeep("Text")->GetComponent<Stage::Label>()->Text().find("liked your round") != std::string::npos);
}
