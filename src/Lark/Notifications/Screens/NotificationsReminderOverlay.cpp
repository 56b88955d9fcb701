/*
 * Decides whether to ask for push notifications and shows the panel that asks. TryOpen is the way
 * in: it reads a small state kept per user in the device's preferences, lets GetShouldTrigger
 * judge it, opens the overlay and only then counts the reminder. The buttons and the drag all end
 * in Close, which leaves the rest to the slide animation, whose OnClose gives the overlay back to
 * the pool.
 */
#include "Lark/Notifications/Screens/NotificationsReminderOverlay.h"

#include "Core/Json.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Account/Screens/Registration/NotificationsGraphicAnimation.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Notifications {

using State = NotificationsReminderOverlay::ReminderNotificationTriggerState;

namespace {

constexpr int TriggerRoundLimitNoFriends = 20;
constexpr int TriggerRoundCountLimitWhenHasFriends = 10;
constexpr int TriggerFriendsLimit = 10;

// One key per user, so golfers who share a device are reminded independently: user 42 has
// "Notifications_Reminder_Trigger_State_42".
std::string PreferenceKey(int64_t userId) { return "Notifications_Reminder_Trigger_State_" + std::to_string(userId); }

void SaveTriggerState(State const& state, int64_t userId)
{
    Device::Preferences::Get().SetString(PreferenceKey(userId), Json::Write(state));
    Device::Preferences::Get().Save();
}

State LoadTriggerState(int64_t userId)
{
    // IsNewUser is taken from the session only until a state is saved. Later calls use the saved
    // value, even if the session says otherwise by then.
    State const fresh = {.IsNewUser = Services::Need<Api::ISession>().Data().IsNewUser};
    auto const text = Device::Preferences::Get().GetString(PreferenceKey(userId));
    if (text.empty())
        SaveTriggerState(fresh, userId); // At the next start nobody is new.
    return text.empty() ? fresh : Json::Read<State>(text).Default(fresh);
}

}

// TriggerCount picks the case: 0 has not been asked, 1 waits for the second reminder, and from 2
// on the answer is no.
bool State::GetShouldTrigger(int64_t userId) const
{
    // The wait runs from the first reminder: 365 days for those who were new when the state was
    // first saved, 180 for the others.
    if (TriggerCount == 1)
        return Device::Clock::Get().UtcNow() - LastTriggerStamp >= TimeSpan::FromDays(IsNewUser ? 365 : 180);
    if (TriggerCount != 0)
        return false;
    if (!IsNewUser)
        return true;
    auto const extras = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(userId).Value();
    // Either enough rounds alone or fewer rounds with enough friends: 20 rounds and no friends
    // will do, 12 rounds and 10 friends too, but not 12 rounds and 9 friends.
    return extras.RoundCount >= TriggerRoundLimitNoFriends
        || (extras.RoundCount >= TriggerRoundCountLimitWhenHasFriends && extras.FriendsCount >= TriggerFriendsLimit);
}

bool NotificationsReminderOverlay::TryOpen(int64_t userId)
{
    // Being registered resets the count, so someone who turns notifications off later is asked
    // anew, and as a golfer who isn't new.
    if (Services::Need<MessagingManager>().PushService.IsRegisteredForNotifications()) {
        SaveTriggerState({}, userId);
        return false;
    }
    auto state = LoadTriggerState(userId);
    // Open runs only when a reminder is due. If it fails, nothing is saved, and the next call may
    // try again.
    if (!state.GetShouldTrigger(userId) || !Open())
        return false;
    state.LastTriggerStamp = Device::Clock::Get().UtcNow();
    ++state.TriggerCount;
    SaveTriggerState(state, userId);
    return true;
}

bool NotificationsReminderOverlay::Open()
{
    // Without a canvas there is nowhere to show the overlay; that counts as not opened, just like
    // a failed load.
    auto const canvas = Shell::AppCanvas::Instance();
    auto const overlay = canvas ? canvas->OpenResourceToView<NotificationsReminderOverlay>(
                                      "UI/Overlays/NotificationsReminderOverlay", /*ignoreStatusBarAndSafeArea=*/true)
                                : nullptr;
    if (overlay)
        overlay->Setup();
    return overlay;
}

void NotificationsReminderOverlay::OnCreate()
{
    _slideAnimation->OnClose.Add(this, [this] { Stage::PoolingSystem::Release(this); });
}

void NotificationsReminderOverlay::Setup()
{
    Stage::Layout::Rebuild(_slideAnimation->GetNode()); // It comes from as far below as it is high.
    _notificationsGraphicAnimation->Play();
    _slideAnimation->Open();
    // Dragging the panel away goes through the same handler as the close button, so it is logged
    // too, but skips the movement animation.
    _draggablePanel->Setup([this] { OnClick_Close(/*skipAnimation=*/true); });
}

void NotificationsReminderOverlay::Close(bool skipAnimation)
{
    if (skipAnimation)
        _slideAnimation->Hide(/*skipMovementAnimation=*/true);
    else
        _slideAnimation->Close();
}

void NotificationsReminderOverlay::OnClick_Close(bool skipAnimation)
{
    Analytics::Log("NotificationsReminderOverlay_Close");
    Close(skipAnimation);
}

void NotificationsReminderOverlay::OnClick_MaybeLater()
{
    Analytics::Log("NotificationsReminderOverlay_MaybeLater");
    Close(/*skipAnimation=*/false);
}

void NotificationsReminderOverlay::OnClick_KeepMeInformed()
{
    Analytics::Log("NotificationsReminderOverlay_KeepMeInformed");
    Services::Need<MessagingManager>().TurnOn();
    Close(/*skipAnimation=*/false);
}

MemberTable const& State::Members()
{
    // LastTriggerStamp has to outlast a restart along with the count, as the second reminder is
    // measured from it.
    static auto const table = MemberTable::Of<State>({
        Field<&State::IsNewUser>(),
        Field<&State::TriggerCount>(),
        Field<&State::LastTriggerStamp>(),
    });
    return table;
}

MemberTable const& NotificationsReminderOverlay::Members()
{
    using Overlay = NotificationsReminderOverlay;
    static auto const table = MemberTable::Of<Overlay>({
        Field<&Overlay::_notificationsGraphicAnimation>(),
        Field<&Overlay::_slideAnimation>(),
        Field<&Overlay::_draggablePanel>(),
        Handler<&Overlay::OnClick_Close>(),
        Handler<&Overlay::OnClick_MaybeLater>(),
        Handler<&Overlay::OnClick_KeepMeInformed>(),
    });
    return table;
}

static Stage::ComponentType const Registered =
    Stage::ComponentType::Add<NotificationsReminderOverlay>("NotificationsReminderOverlay");

}
