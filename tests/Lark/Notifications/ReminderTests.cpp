/*
 * Checks when golfers without pushes are reminded of them, and how the bell and the developers'
 * page present notifications. Time passes through AdvanceClock and permission through Pushes, so
 * the half-year and one-year waits take no real time. Reminders are counted for each golfer, by
 * user id, and the tests go through the overlay itself except where a state is built by hand to
 * ask GetShouldTrigger.
 */
#include "Core/MainLoop.h"
#include "Device/Notifications.h"
#include "Lark/Notifications/Screens/CountBadges.h"
#include "Lark/Notifications/Screens/NotificationsReminderOverlay.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Text/Label.h"
#include "Lark/AppTest.h"
#include "Device/Clock.h"
#include "Lark/Api/UserAPI.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Notifications;
using Device::NotificationPermission;
using Testing::AppTest;

namespace {

// A golfer at home who has turned notifications off since the sign-in.
struct ReminderTest : AppTest {
    // Runs after the members below are set, so the sign-in still happens with the permission as it
    // was.
    ReminderTest() { Pushes.CurrentPermission = NotificationPermission::Denied; }

    int64_t const UserId = SignIn();
    Device::SimulatedNotifications& Pushes = Phone<Device::SimulatedNotifications>();
};

}

TEST_CASE_FIXTURE(ReminderTest, "A golfer without pushes is reminded twice, half a year apart")
{
    // Tries to open the reminder, puts it off if it came, and returns whether it did, so each call
    // can count as one reminder.
    auto const remind = [&] {
        bool const isOpen = NotificationsReminderOverlay::TryOpen(UserId);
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
    CHECK(NotificationsReminderOverlay::TryOpen(UserId + 1)); // Another golfer on the same phone.
    Wait(1);
    // This tap beside the overlay has to close it, or the next check would still find it.
    Tap({540, 100});
    Wait(1);
    AdvanceClock(TimeSpan::FromDays(179));
    CHECK_FALSE(remind());
    // 179 and 1 make 180 days, which is just enough.
    AdvanceClock(TimeSpan::FromDays(1));
    CHECK(remind());
    AdvanceClock(TimeSpan::FromDays(1000));
    CHECK_FALSE(remind());

    // A golfer who has had them in between is reminded anew.
    Pushes.CurrentPermission = NotificationPermission::Authorized;
    // This attempt opens nothing, but the golfer's earlier two reminders no longer count after it.
    CHECK_FALSE(remind());
    Pushes.CurrentPermission = NotificationPermission::Denied;
    CHECK(remind());
}

TEST_CASE_FIXTURE(ReminderTest, "Turning notifications on leads to the system's settings when they were refused")
{
    REQUIRE(NotificationsReminderOverlay::TryOpen(UserId));
    Tap("Keep me informed");
    CHECK(Pushes.SettingsOpened == 1);
    Wait(1);
    CHECK_FALSE(Shows("Keep me informed"));
}

TEST_CASE_FIXTURE(ReminderTest, "A new golfer is reminded once there is something to hear about")
{
    using State = NotificationsReminderOverlay::ReminderNotificationTriggerState;
    State const fresh = {.IsNewUser = true};
    CHECK_FALSE(fresh.GetShouldTrigger(UserId + 1)); // Nothing is known about the golfer.
    // Twenty rounds are enough alone; with ten friends, ten rounds do. Fewer than ten rounds are
    // too few, even with 50 friends.
    struct {
        int Rounds;
        int Friends;
        bool IsDue;
    } const cases[] = {{19, 9, false}, {20, 0, true}, {10, 9, false}, {10, 10, true}, {9, 50, false}};
    for (auto const& [rounds, friends, isDue] : cases) {
        CAPTURE(rounds);
        CAPTURE(friends);
        // Fetched by force below, because the numbers of the case before would otherwise still be
        // known.
        Server.Replace("GET extra", fmt::format(R"({{"RoundCount":{},"FriendsCount":{}}})", rounds, friends));
        (void)MainLoop::RunUntilEnd(Services::Need<Api::UserAPI>().GetExtrasByID(UserId, /*force=*/true));
        CHECK(fresh.GetShouldTrigger(UserId) == isDue);
    }
    // The second reminder comes after 365 days and doesn't look at the numbers: the last case, 9
    // rounds and 50 friends, wasn't due.
    State const reminded = {.IsNewUser = true,
        .TriggerCount = 1,
        .LastTriggerStamp = Device::Clock::Get().UtcNow() - TimeSpan::FromDays(364)};
    CHECK_FALSE(reminded.GetShouldTrigger(UserId));
    AdvanceClock(TimeSpan::FromDays(1));
    CHECK(reminded.GetShouldTrigger(UserId));
}

TEST_CASE_FIXTURE(ReminderTest, "The bell counts what is new, up to 99")
{
    auto const badge = FindNode("NotificationsButton")->GetComponent<UIMessagingBadge>();
    auto const plate = badge->GetNode()->FindDeep("Badge");
    auto const text = plate->FindDeep("Label")->GetComponent<Stage::Label>();
    auto const notifications = Services::Get<MessagingAPI>();
    Step();
    // Zero and below hide the plate and empty its text, and more than 99 still reads 99.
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
    // No event is raised for this, so the badge has to read the count when it is shown again.
    notifications->NewNotificationsCount() = 4; // Learnt while the bell was hidden.
    badge->GetNode()->SetActive(true);
    CHECK(text->Text() == "4");
}

TEST_CASE_FIXTURE(ReminderTest, "Developers show themselves a notification, and send it as a push")
{
    std::string opened;
    auto const listening = Services::Get<MessagingManager>()->OnPushReceived.Add(
        [&](bool isLaunch, Device::PushData const& data) { opened = isLaunch ? data.at("deeplink") : ""; });
    auto const page = Stage::Templates::Instantiate("UI/Developers/FakeNotification", Canvas());
    page->SetTag(Shell::RouteViewController::ViewTag); // The push's link would close an overlay.
    Tap("Tap the push");
    CHECK(opened == "corvelapp://notifications");
    Tap("Receive it as a push");
    // Empty only if the second push arrived without a launch; the first had left its link here.
    CHECK(opened.empty());
    auto const row = page->FindDeep("Row");
    CHECK_FALSE(row->IsSelfActive());
    Tap("Show it here");
    CHECK(row->IsSelfActive());
    CHECK(row->FindDeep("Text")->GetComponent<Stage::Label>()->Text().find("liked your round") != std::string::npos);
}
