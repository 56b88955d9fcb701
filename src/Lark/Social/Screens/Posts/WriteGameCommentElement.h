#pragma once

#include <cstdint>
#include <string>

#include "Core/Task.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Social/Model/Post.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class MobileKeyboardPanelAdjuster;

}

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class InputField;

}

namespace Lark::Social {

// A bar that comes with the keyboard, to comment on a player's or a team's game in the feed of the current round:
// UI/Social/Posts/GameCommentBar, the last node of its page. It goes with the keyboard, unless its text couldn't be sent.
class WriteGameCommentElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int64_t targetId, std::string customTargetName = {}); // A team has to be named.

private:
    void OnCreate() override;
    void OnMoveOutComplete();
    Task<> OnClick_Submit();
    void OnClick_Cancel();

    Handle<Stage::InputField> _inputField;
    Handle<Media::UserAvatar> _avatar;
    Handle<Controls::MobileKeyboardPanelAdjuster> _panelAdjuster;

    PostAction _action;
    Controls::UnsentText _unsent;
    bool _isUnsent = false;
    Stage::LatestLoad _sending{this};
};

}
