#pragma once

#include <string>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class CanvasGroup;
class Label;

}

namespace Lark::Chat {

// A notice that fades in at its place, stays for a while and fades out (template UI/Chat/Notice).
class ConversationNotificationComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void ShowNotification(std::string const& text); // Rich text. Its time begins anew.

private:
    void OnDisable() override;

    Handle<Stage::Label> _message;
    Handle<Stage::CanvasGroup> _canvasGroup;
    float _visibilityTime = 4; // Seconds, from the beginning of the fade.
    float _animationDuration = 0.2f;
    Stage::TweenSlot _fade;
};

}
