#pragma once

#include <functional>
#include <vector>

#include "Lark/Api/Model/User.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class LayoutElement;
class ScrollView;

}

namespace Lark::Chat {

class GroupMemberElement;

// A strip of those who are picked for a group. It has no height while there are none.
class GroupMembersWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::vector<Api::User> const& members, std::function<void(Api::User const&)> const& removeMember);

private:
    Handle<Stage::LayoutElement> _layout;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<GroupMemberElement> _userElement;
    float _height = 220;
    float _animDuration = 0.4f;

    Stage::TweenSlot _resizing;
    Stage::TweenSlot _scrolling;
};

}
