#pragma once

#include <functional>

#include "Lark/Api/Model/User.h"
#include "Stage/Component.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class CanvasGroup;
class Label;
class Toggle;

}

namespace Lark::Chat {

// A golfer to write to, to pick for a group, or who is in one (template UI/Chat/UserRow).
class ConversationUserElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class Pick { None, Open, Picked, Locked }; // Locked: in the group already.

    // The row offers what it has an action for.
    struct Options {
        std::function<void()> OnClick;
        Pick Picking = Pick::None;
        bool IsAdmin = false;
        std::function<void(bool isAdmin)> OnAdminToggled;
        std::function<void()> OnRemove;
    };
    void Setup(Api::User const& user, Options options);

private:
    void OnClick_User();
    void AdminToggled(bool isAdmin);
    void OnClick_Remove();

    Handle<Stage::CanvasGroup> _content;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _favoriteBadge;
    Handle<Stage::Label> _info;
    Handle<Stage::Node> _pickedIcon;
    Handle<Stage::Node> _notPickedIcon;
    Handle<Stage::Node> _adminMark; // While the list isn't being edited.
    Handle<Stage::Toggle> _adminToggle;
    Handle<Stage::Node> _removeButton;
    float _lockedAlpha = 0.5f;

    Options _options;
};

}
