#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Api {

class UserObject;

}

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

// A user, a player or a team to choose.
class SelectPlayerElement final : public Stage::Component {
public:
    using Callback = std::function<void(int64_t id)>;

    static MemberTable const& Members();

    void Setup(Api::UserObject const& user, Callback onSelected);
    void Setup(Game::Player const& player, Callback onSelected);
    void Setup(Game::GameEvent const& game, int64_t roundId, Game::Team const& team, Callback onSelected);
    void SetSelection(bool isSelected);

private:
    void Show(int64_t id, std::string const& name, std::string const& subtitle, Callback onSelected);
    void OnClickSelectPlayer();

    Handle<Stage::Label> _name;
    Handle<Stage::Label> _subTitle;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _selectIcon;
    int64_t _id = 0;
    Callback _onSelected;
};

}
