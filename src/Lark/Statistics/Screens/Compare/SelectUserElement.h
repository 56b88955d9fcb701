#pragma once

#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// One of the two places of a head-to-head comparison.
class SelectUserElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Api::UserObjectPtr user); // Null empties it.
    Api::UserObjectPtr const& User() const { return _user; }

private:
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _plusIcon;
    Handle<Stage::Label> _name;
    Handle<Stage::Node> _change;
    Api::UserObjectPtr _user;
};

}
