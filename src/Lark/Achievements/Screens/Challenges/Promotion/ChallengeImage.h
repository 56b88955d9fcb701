#pragma once

#include <functional>

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Achievements {

// A challenge's cover with its logo, which can be flipped over. A highlight picture takes the logo's place.
class ChallengeImage final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(Challenge const& challenge);
    void FlipLogo(bool backside, std::function<void()> onCompleteAction); // Calls back only for the back.

private:
    void OnDisable() override { _flip.Kill(); }
    void SetLogoStates(bool highlightEnabled);

    Handle<Media::MediaCacheImage> _logoImage;
    Handle<Media::MediaCacheImage> _logoHighlightImage;
    Handle<Media::MediaCacheImage> _challengeCover;
    Handle<Stage::Node> _logoBackside;
    Handle<Stage::Node> _logoRect;

    Stage::TweenSlot _flip;
};

}
