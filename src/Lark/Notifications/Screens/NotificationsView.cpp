/*
 * Fills the list of notifications from MessagingAPI and runs the banner that reminds of
 * switched-off notifications. Opening shows what the service already holds, then fetches, shows
 * the result and marks everything as seen. Rows work on copies of the service's entries, so
 * removing one goes by its id and rebuilds the list. The banner follows the device's permission,
 * which is checked on opening, on permission changes and whenever the app regains focus; a saved
 * timestamp limits how often it appears.
 */
#include "Lark/Notifications/Screens/NotificationsView.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Ads/Screens/NativeAdFeed.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Notifications/Screens/NotificationElement.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Lark/ServerEvents/RemoteHappenings.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Notifications {

using namespace Stage;
using Device::Notifications;
namespace TargetType = InAppNotificationTargetType;

namespace {

constexpr char SavedTimestampKey[] = "LastNotificationRemindedTimestamp";
constexpr char NotifPermissionCheckInterval[] = "NotificationPermissionCheckIntervalDays";

// Everything that isn't one of the two headers counts as a notification, advertisements included,
// so ShowNotifications has to pick those out before it calls this.
InAppNotificationType GetNotificationType(InAppNotification const& notification)
{
    if (notification.TargetType == TargetType::HeaderSevenDays)
        return InAppNotificationType::HeaderSevenDays;
    return notification.TargetType == TargetType::HeaderEarly ? InAppNotificationType::HeaderEarly
                                                              : InAppNotificationType::Notification;
}

}

void NotificationHeader::Setup(InAppNotificationType type)
{
    _text->SetText(Texts::ScriptLocalization::Get(type == InAppNotificationType::HeaderEarly
            ? "NotificationItem_HeaderEarly"
            : "NotificationItem_HeaderSevenDays"));
    GetNode()->SetActive(true);
}

void NotificationsView::OnOpen(Shell::ViewContext const&, bool)
{
    auto& device = Notifications::Get();
    // Taken before the subscriptions below, so that OnNewSettings has a value to compare with and
    // logs only real changes.
    _cachedPermissionStatus = device.Permission();
    CheckSettingsReminder();
    // With entries at hand they show at once and the fetch below replaces them; the loading state
    // is only for an empty list.
    if (Services::Need<MessagingAPI>().Notifications().empty())
        _list->ShowLoading();
    else
        ShowNotifications();
    TaskUtils::Forget(UpdateNotifications());
    _subscriptions.Clear(); // Another language opens it again.
    _subscriptions += device.OnPermissionChanged.Add(
        [this](Device::NotificationPermission permission) { OnNewSettings(permission); });
    // The permission can change in the system's settings while the app is in the background, so it
    // is read again on return.
    _subscriptions += Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) {
        if (hasFocus)
            OnNewSettings(Notifications::Get().Permission());
    });
    // Somebody asks for friendship or thinks again. The rows' buttons need the new community.
    _subscriptions += Services::Need<ServerEvents::RemoteHappenings>().OnReceived.Add(
        [this](Happening happening) { _isCommunityOutdated |= happening == Happening::Relationship; });
    _subscriptions += Social::CommunityAPI::OnUserCommunityChanged().Add([this](int64_t ownerId, auto const&) {
        // The order matters: the flag is cleared only by a change to the user's own community.
        // Another owner's change leaves it set, and an own change without a preceding relationship
        // event doesn't fetch.
        if (ownerId == Shell::SignedInUserId() && std::exchange(_isCommunityOutdated, false))
            Refresh();
    });
}

// The handlers capture this view and would go on refreshing it after it has closed.
void NotificationsView::OnClose(bool) { _subscriptions.Clear(); }

// Builds all rows anew from the service's list, in its order. Called after a fetch, after a
// removal, and on opening when something is already there.
void NotificationsView::ShowNotifications()
{
    Controls::RowList rows;
    for (auto const& known : Services::Need<MessagingAPI>().Notifications()) {
        auto const notification =
            std::make_shared<InAppNotification>(*known); // Stays marked as new after MarkAllAsSeen.
        if (notification->TargetType == TargetType::Advertisement) {
            constexpr auto Unit = Ads::InHouseAdUnit::Notifications;
            auto const user = Shell::SignedInUser();
            // HasAd comes last because asking may start a fetch, which is pointless for users who
            // hide ads. Without an ad the entry gets no row at all.
            if (user && !user->HideAds && Services::Need<Ads::AdManager>().HasAd(Unit, /*fetchIfNotFound=*/true))
                rows.AddWith(
                    _adTemplate, [](Ads::NativeAdFeed& row) { row.Initialize(Unit, {.EnableSpacers = true}); });
            continue;
        }
        if (auto const type = GetNotificationType(*notification); type != InAppNotificationType::Notification) {
            rows.Add(_headerTemplate, type);
            continue;
        }
        // The callback holds the row's own copy of the notification, which RefreshLayout needs for
        // its id.
        rows.AddWith(_notificationTemplate, [this, notification](NotificationElement& row) {
            row.SetPostData(notification, [this, notification](bool discard) { RefreshLayout(notification, discard); });
        });
    }
    _list->Show(std::move(rows));
}

Task<> NotificationsView::UpdateNotifications()
{
    auto& messaging = Services::Need<MessagingAPI>();
    auto const refreshed = co_await _load.Only(messaging.RefreshNotifications(/*forceRefresh=*/true));
    // A failed fetch is shown only when there is nothing else; otherwise the entries known so far
    // stay on screen.
    if (refreshed.HasError() && messaging.Notifications().empty()) {
        _list->ShowFailed(refreshed.Error());
        co_return;
    }
    // The rows have to take their copies before MarkAllAsSeen clears IsNew on the service's
    // entries, or the marks for new ones could be lost.
    ShowNotifications();
    TaskUtils::Forget(messaging.MarkAllAsSeen());
}

void NotificationsView::Refresh() { TaskUtils::Forget(UpdateNotifications()); }

void NotificationsView::ScrollToTop() { _list->Scroll().ScrollToListItem(0, 0, 5000); }

void NotificationsView::OnClick_Back() { Shell::Router::PreviousOrDefault(); }

void NotificationsView::RefreshLayout(InAppNotificationPtr const& notification, bool discard)
{
    // A row that only changed its size needs the list fitted again, not refilled.
    if (!discard) {
        _list->Scroll().Refit(/*forceRebuild=*/true);
        return;
    }
    // Compares ids, since the row's copy is never the same object as the service's entry. If the
    // entry is gone already, nothing is erased and the list is just rebuilt.
    std::erase_if(
        Services::Need<MessagingAPI>().Notifications(), [&](auto const& held) { // It may have been fetched again.
            return held->InAppNotificationId == notification->InAppNotificationId;
        });
    ShowNotifications();
}

void NotificationsView::OnNewSettings(Device::NotificationPermission permission)
{
    // Stores the new permission and compares the previous one in one step, so regaining focus with
    // nothing changed logs nothing.
    if (std::exchange(_cachedPermissionStatus, permission) != permission)
        Analytics::Log("notification_setting_changed", {{"result", permission}});
    CheckSettingsReminder();
}

// Hides the banner as soon as notifications are allowed. Otherwise shows it if the interval since
// it last appeared is over.
void NotificationsView::CheckSettingsReminder()
{
    if (Notifications::Get().AreAllowed()) {
        SetSettingElementState(false);
        return;
    }
    int64_t const days = Services::Need<Settings::AppSettingsService>().GetInt(NotifPermissionCheckInterval);
    auto& preferences = Device::Preferences::Get();
    int64_t const last = preferences.GetInt(SavedTimestampKey);
    auto const now = int64_t(Device::Clock::Get().UtcNow().UnixSeconds());
    // With 7 days the wait is 604800 seconds: a banner shown at 1000000 is due again from 1604801.
    // Returning early leaves the banner as it is, so one that has just appeared survives the next
    // check.
    if (last + days * 86400 >= now)
        return;
    SetSettingElementState(true);
    preferences.SetInt(SavedTimestampKey, int(now));
    preferences.Save();
}

void NotificationsView::SetSettingElementState(bool isShown)
{
    // A closing animation still running would go on writing alpha, scale and height over the
    // values set here.
    _bannerTween.Kill();
    _banner->SetActive(isShown);
    // The hidden values are those at which the closing animation ends, so both ways of hiding
    // leave the same state.
    _bannerGroup->SetAlpha(isShown ? 1 : 0);
    _banner->SetLocalScale(isShown ? 1 : _targetScale);
    _bannerSlot->SetMinHeight(isShown ? _widgetHeight : 0);
}

void NotificationsView::OnClick_OpenSettings()
{
    Analytics::Log("notification_setting_reminder_clicked");
    // The banner stays for now; once notifications are allowed, OnNewSettings hides it.
    Services::Need<MessagingManager>().TurnOn();
}

void NotificationsView::OnClick_CloseSettingReminder()
{
    Analytics::Log("notification_setting_reminder_closed");
    if (!_banner->IsSelfActive())
        return;
    // The share falls from 1 to 0 and takes the scale from 1 to _targetScale: with a target of
    // 0.8, half way gives 0.8 + 0.2 * 0.5 = 0.9.
    auto const fade = Tweens::Value(1, 0, _animationDuration, [this](float share) {
        _bannerGroup->SetAlpha(share);
        _banner->SetLocalScale(_targetScale + (1 - _targetScale) * share);
    })->SetEase(_ease);
    auto const close = Tweens::Value(1, 0, _animationDuration, [this](float share) {
        _bannerSlot->SetMinHeight(_widgetHeight * share);
    })->SetEase(_ease);
    // First the banner fades, then its slot collapses, so the gap closes only after the banner has
    // vanished. With the default duration that takes 0.48 seconds, and the node is switched off at
    // the very end.
    _bannerTween = Tweens::NewSequence()->Append(fade)->Append(close)->SetOwner(this)->OnComplete(
        [this] { _banner->SetActive(false); });
}

MemberTable const& NotificationHeader::Members()
{
    static auto const table = MemberTable::Of<NotificationHeader>({Field<&NotificationHeader::_text>()});
    return table;
}

MemberTable const& NotificationsView::Members()
{
    using View = NotificationsView;
    static auto const table = MemberTable::Of<View, ViewBase>({
        Field<&View::_list>(),
        Field<&View::_notificationTemplate>(),
        Field<&View::_headerTemplate>(),
        Field<&View::_adTemplate>(),
        Field<&View::_banner>(),
        Field<&View::_bannerGroup>(),
        Field<&View::_bannerSlot>(),
        Field<&View::_widgetHeight>(),
        Field<&View::_targetScale>(),
        Field<&View::_animationDuration>(),
        Field<&View::_ease>(),
        Handler<&View::Refresh>(),
        Handler<&View::ScrollToTop>(),
        Handler<&View::OnClick_Back>(),
        Handler<&View::OnClick_OpenSettings>(),
        Handler<&View::OnClick_CloseSettingReminder>(),
    });
    return table;
}

static ComponentType const RegisteredHeader = ComponentType::Add<NotificationHeader>("NotificationHeader");
static ComponentType const RegisteredView = ComponentType::Add<NotificationsView>("NotificationsView");

}
