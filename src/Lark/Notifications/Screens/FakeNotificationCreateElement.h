#pragma once

#include <vector>

#include "Core/Handle.h"
#include "Core/MemberTable.h"
#include "Lark/Notifications/Model/InAppNotification.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class InputField;
class Toggle;

}

namespace Lark::Notifications {

class NotificationElement;

// For developers: shows a notification as its list would, or lets it come as a push.
class FakeNotificationCreateElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    InAppNotificationPtr CreateNotification() const; // From what is typed, new, and sent by the signed-in user.
    void OnClick_Show();
    void OnClick_Push(bool isTapped);

private:
    std::vector<Handle<Stage::Toggle>> _targetTypes; // Their nodes are called like them.
    Handle<Stage::InputField> _notificationIdInput;
    Handle<Stage::InputField> _reactionInput;
    Handle<Stage::InputField> _bodyInput;
    Handle<Stage::InputField> _shoutOutIconInput;
    Handle<Stage::InputField> _previewInput;
    Handle<Stage::InputField> _deeplinkInput;
    Handle<NotificationElement> _row;
};

}
