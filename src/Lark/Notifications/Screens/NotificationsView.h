#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Device/Notifications.h"
#include "Lark/Notifications/Services/MessagingAPI.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/LatestLoad.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Ads {

class NativeAdFeed;

}

namespace Lark::Controls {

class ItemList;

}

namespace Lark::Stage {

class CanvasGroup;
class Label;
class LayoutElement;

}

namespace Lark::Notifications {

class NotificationElement;

// Kinds of rows.
enum class InAppNotificationType { Notification = 0, HeaderSevenDays = 2, HeaderEarly = 3 };

// A section header in the list of notifications.
class NotificationHeader final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(InAppNotificationType type);

private:
    Handle<Stage::Label> _text;
};

// All notifications of the signed-in user, who has seen them by opening it. A banner above them leads to the system's
// settings while notifications are off.
class NotificationsView final : public Shell::ViewBase, public IRefreshable {
public:
    static MemberTable const& Members();

    void Refresh() override;
    void ScrollToTop();
    void OnClick_Back();
    void OnClick_OpenSettings();
    void OnClick_CloseSettingReminder();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

private:
    void ShowNotifications();
    Task<> UpdateNotifications();
    void RefreshLayout(InAppNotificationPtr const& notification, bool discard);
    void OnNewSettings(Device::NotificationPermission permission);
    void CheckSettingsReminder();
    void SetSettingElementState(bool isShown);

    Handle<Controls::ItemList> _list;
    Handle<NotificationElement> _notificationTemplate;
    Handle<NotificationHeader> _headerTemplate;
    Handle<Ads::NativeAdFeed> _adTemplate;
    Handle<Stage::Node> _banner;
    Handle<Stage::CanvasGroup> _bannerGroup;
    Handle<Stage::LayoutElement> _bannerSlot;
    float _widgetHeight = 0; // Of the slot while the banner shows.
    float _targetScale = 1; // Of the banner once it is hidden.
    float _animationDuration = 0.24f;
    Stage::Ease _ease = Stage::Ease::OutCubic;

    Stage::LatestLoad _load{this};
    bool _isCommunityOutdated = false;
    Device::NotificationPermission _cachedPermissionStatus{};
    Stage::TweenSlot _bannerTween;
    Subscriptions _subscriptions; // While it is open.
};

}
