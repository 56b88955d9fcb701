#pragma once

#include <functional>

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

class ChallengeJoinButton;

// The terms of a challenge, with a button that joins it.
class ChallengeOptIn final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The callback comes once the golfer has joined. Nothing opens for a challenge without terms.
    static void Open(ChallengePtr const& challenge, std::function<void()> callback);

private:
    void Setup(ChallengePtr const& challenge, std::function<void()> callback);
    void OnClick_Close();

    Handle<Media::MediaCacheImage> _image;
    Handle<Stage::Label> _text;
    Handle<ChallengeJoinButton> _challengeJoinButton;

    ChallengePtr _challenge;
};

}
