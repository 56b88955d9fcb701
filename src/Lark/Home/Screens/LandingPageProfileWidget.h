#pragma once

#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;
class UserAvatar;

}

namespace Lark::Social {

class FriendAvatarList;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Home {

// The user's card on the home page: picture, name, a greeting for the time of day, handicap and friends.
class LandingPageProfileWidget : public Stage::Component, public Controls::IHomeWidget, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(Api::UserObjectPtr const& user) override;
    void SetExtraData(Api::UserExtraProperties const& props) override;
    void Reset() override;

    void OnClick_Friends();
    void OnClick_Search();
    void OnClick_OpenQRCode();

private:
    void ClearUI();
    void SetWelcomeText(DateTime userCreated);
    void SetInfoText(std::string const& key);
    void SetInfoText(std::vector<std::string> const& keys, DateTime expirationTime);

    Handle<Media::MediaCacheImage> _cover; // In place of the drawn course.
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _nameObject;
    Handle<Stage::Label> _infoObject; // The greeting.
    Handle<Stage::Label> _friendsCount;
    Handle<Social::FriendAvatarList> _friendAvatarList;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Node> _hasFriendsElement;
    Handle<Stage::Node> _noFriendsElement;

    // The terms of the greetings; one is picked at random.
    std::vector<std::string> _newUserKeys;
    std::vector<std::string> _away14Keys;
    std::vector<std::string> _away30Keys;
    std::vector<std::string> _away180Keys;
    std::vector<std::string> _awayMoreThan180Keys;
    std::vector<std::string> _morningKeys;
    std::vector<std::string> _eveningKeys;
    std::vector<std::string> _basicGreetingKeys;

    Api::UserObjectPtr _user;
};

}
