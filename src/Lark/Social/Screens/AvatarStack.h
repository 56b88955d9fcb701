#pragma once

#include <vector>

#include "Lark/Api/Model/User.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Stage/Component.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// Overlapping avatars, and a "+3" for those that have no place: UI/Social/AvatarStack.
class AvatarStack final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(std::vector<Api::User> const& users, int total);

private:
    std::vector<Handle<Media::UserAvatar>> _avatars;
    Handle<Stage::Node> _excessAvatarsRoot;
    Handle<Stage::Label> _excessAvatars;
    int _maxCount = 6;
};

}
