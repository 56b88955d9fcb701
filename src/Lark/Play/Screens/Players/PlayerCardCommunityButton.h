#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <string>

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::Play {

// The button of a player's card that follows the golfer or asks for friendship. It hides when neither can be done.
class PlayerCardCommunityButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Api::UserObjectPtr const& user, std::string source); // `source` names the screen, for analytics.
    void Hide();

private:
    void Show(bool isSent);
    void OnClick_Send();
    Task<> Send();

    Handle<Stage::Box> _plate;
    Handle<Stage::Label> _icon;
    Handle<Stage::Label> _text;
    Api::UserObjectPtr _user;
    std::string _source;
    bool _follows = false;
    Stage::LatestLoad _load{this};
};

}
