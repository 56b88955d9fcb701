#pragma once

#include <functional>
#include <string>

#include "Core/Task.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Label;
class LayoutElement;

}

namespace Lark::Achievements {

class ChallengeProgressComponent;

struct ChallengeCardOptions {
    std::function<void()> OnJoined;
    std::function<void(std::string const&)> OnOpenDetails; // Gets the id.
    float CustomWidth = 0;
};

// The card of a challenge: UI/Challenges/Card.
class ChallengeElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(ChallengePtr challenge, ChallengeCardOptions options = {});
    void RefreshJoinStatus();

private:
    void ViewChallenge();
    Task<> Join();
    void OnJoined(ChallengePtr const& challenge);

    Handle<Stage::LayoutElement> _elementRect;
    Handle<ChallengeProgressComponent> _progress;
    Handle<Stage::Label> daysLeft;
    Handle<Stage::Label> _daysCaption;
    Handle<Stage::Label> participants;
    Handle<Stage::Label> challengeTitle;
    Handle<Stage::Label> challengeSubTitle;
    Handle<Stage::Node> joinButton;
    Handle<Media::MediaCacheImage> _logo;
    Handle<Media::MediaCacheImage> _cover;
    Handle<Stage::Node> _newChallengeBadge;
    Handle<Stage::Node> _joinChallengeBadge;
    Handle<Stage::Node> _prizeIcon;
    bool hideSubtitleOnProgress = false;

    ChallengePtr _challenge;
    ChallengeCardOptions _options;
};

}
