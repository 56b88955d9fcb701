#pragma once

#include <string>

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

// A challenge's pictures and name, leading to its page: UI/Challenges/ProfileCard.
class ProfileChallengeCard final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Challenge const& challenge);
    void Reset() { Setup({}); }

private:
    void OnClick_ViewChallenge();

    Handle<Media::MediaCacheImage> _background;
    Handle<Media::MediaCacheImage> _icon;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;

    std::string _challengeId;
};

}
