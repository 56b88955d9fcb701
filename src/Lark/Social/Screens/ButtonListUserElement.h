#pragma once

#include <functional>
#include <string>

#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Social {

// A golfer in a list of reactions, with the one thing to do next: ask for friendship, follow, or write.
// See resources/Controls/MenuUserRow.xml.
class ButtonListUserElement : public Stage::Component {
public:
    static MemberTable const& Members();

    // The reaction is an emoji or none. The action is called when the row has opened another view.
    void Setup(Api::User user, std::function<void()> onViewChange, std::string const& reaction = {});

    void OnClick_Profile();
    void OnClick_SendFriendRequest();
    void OnClick_FollowUser();
    Task<> OnClick_OpenChat();

private:
    void ShowAction();
    bool IsOther() const; // Not the signed-in user.
    void ChangeView();
    Task<> ChangeRelationship(Social::RelationshipAction action);

    Handle<Stage::Label> _text;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _reactionImage;
    Handle<Stage::Node> _friendRequestButton;
    Handle<Stage::Node> _followButton;
    Handle<Stage::Node> _messageButton;
    Handle<Stage::Node> _requestSentSceneNode; // In place of the button, from the tap on.
    Handle<Stage::Graphic> _loadingIcon;
    Handle<Stage::Graphic> _requestCheckMark;
    Stage::Color _friendRequestColor;
    Stage::Color _followColor;

    Api::User _user;
    std::function<void()> _onViewChangeAction;
    bool _profileOpenBlocked = false; // While a request is under way.
    Stage::LatestLoad _change{this, Stage::LatestLoad::Until::Released};
};

}
