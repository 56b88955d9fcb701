#pragma once

#include <string>

#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;
class UserAvatar;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Account {

class ProfileBadge;

// What the heads of all profiles show: cover, photo, name with its marks, handicap and club, and description.
class ProfileHead : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnClick_OpenAvatar();
    void OnClick_OpenCover();

protected:
    void ShowUser(Api::UserObjectPtr const& user, Api::UserExtraProperties const& extras);

    Api::UserObjectPtr _user;

private:
    Handle<Media::MediaCacheImage> _cover;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<ProfileBadge> _profileBadge;
    Handle<Stage::Node> _verifiedBadge;
    Handle<Stage::Label> _info;
    Handle<Stage::Label> _description;

    std::string _coverUrl;
};

}
