#pragma once

#include "Core/Task.h"
#include "Lark/Chat/Services/EventNotifierService.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Chat {

// A banner that slides in at the top of any screen. A tap opens what it tells of, and a swipe upwards sends it away.
class EventNotificationUIElement final : public Stage::Component, public Stage::DragHandler {
public:
    static MemberTable const& Members();

    static void Show(EventNotification const& notification); // In place of the one that shows.

    void OnDrag(Stage::PointerEvent& event) override;

private:
    Task<> Setup(EventNotification notification);
    void Close(float seconds);
    void OnClick_Open();

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<Stage::Label> _message;
    float _slideInTime = 0.3f;
    float _showTime = 2; // From the beginning of the slide.
    float _slideOutTime = 0.3f;
    float _slideOutTimeFast = 0.1f;
    float _startY = 320; // Above the screen.
    float _targetY = -12; // From the status bar.

    std::function<void()> _onOpen;
    bool _isClosing = false;
    Stage::TweenSlot _slide;
    Stage::LatestLoad _showing{this, Stage::LatestLoad::Until::Released};

    static inline Handle<EventNotificationUIElement> _current;
};

}
