#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class InputField;

}

namespace Lark::Notifications {

// For developers: a push as the server would send it.
class FakeNotificationCreateElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void CreateNotification(bool isTapped);

private:
    Handle<Stage::InputField> _notificationIdInput;
    Handle<Stage::InputField> _targetTypeInput;
    Handle<Stage::InputField> _deeplinkInput;
};

}
