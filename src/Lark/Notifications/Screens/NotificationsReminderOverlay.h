#pragma once

#include <cstdint>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Stage/Component.h"

namespace Lark::Account {

class NotificationsGraphicAnimation;

}

namespace Lark::Controls {

class DraggablePanel;
class SlideAnimationComponent;

}

namespace Lark::Notifications {

// Asks a golfer to turn on push notifications: once, and again after half a year or a year. New golfers are asked when
// they have something to be notified of.
class NotificationsReminderOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct ReminderNotificationTriggerState {
        bool IsNewUser = false; // As of when the reminders started.
        int TriggerCount = 0;
        DateTime LastTriggerStamp;

        bool GetShouldTrigger(int64_t userId) const;

        static MemberTable const& Members();
    };

    static bool TryOpen(int64_t userId); // True when it has opened.

    void OnClick_Close(bool skipAnimation);
    void OnClick_MaybeLater();
    void OnClick_KeepMeInformed();

protected:
    void OnCreate() override;

private:
    static bool Open();
    void Setup();
    void Close(bool skipAnimation);

    Handle<Account::NotificationsGraphicAnimation> _notificationsGraphicAnimation;
    Handle<Controls::SlideAnimationComponent> _slideAnimation;
    Handle<Controls::DraggablePanel> _draggablePanel;
};

}
