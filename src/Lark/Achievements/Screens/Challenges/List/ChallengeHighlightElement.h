/*
 * Declares a card with three texts and two pictures, filled in one call to SetData and then left
 * to wait for a tap.
 */
#pragma once

#include <functional>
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

// The card of a challenge that has just been completed: UI/Challenges/Highlight.
class ChallengeHighlightElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(Challenge const& challenge, std::function<void()> onOpened);

private:
    void OnClick_OpenChallenge();

    Handle<Stage::Label> _subtitle;
    Handle<Stage::Label> _info;
    Handle<Stage::Label> _subinfo;
    Handle<Media::MediaCacheImage> _logoImage;
    Handle<Media::MediaCacheImage> _backgroundImage;

    // Set by SetData, and read only when the card is tapped.
    std::string _challengeId;
    // May be empty; the tap then just opens the details.
    std::function<void()> _onOpened;
};

}
