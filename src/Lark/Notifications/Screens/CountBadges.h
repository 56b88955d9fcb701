#pragma once

#include <cstdint>

#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Notifications {

// A badge with the number of new items, on a button or row. Hidden for 0.
class UINewMessagesBadge : public Stage::Component, public IRefreshable {
public:
    static MemberTable const& Members();

    void SetInAppNotificationCount(int64_t count); // From 100 on it stays at 99.
    void ResetNotificationCount() { SetInAppNotificationCount(0); }
    void Refresh() override {} // For subclasses that fetch their own count.

protected:
    void OnDisable() override { ResetNotificationCount(); }

private:
    Handle<Stage::Node> Badge;
    Handle<Stage::Label> CountText;
};

// Counts the signed-in user's new notifications.
class UIMessagingBadge final : public UINewMessagesBadge {
public:
    static MemberTable const& Members();

    void Refresh() override;

protected:
    void OnStart() override;
    void OnEnable() override { Refresh(); }

private:
    Subscription _counts;
};

}
