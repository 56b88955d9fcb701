#pragma once

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Arc;
class Label;

}

namespace Lark::Achievements {

// A challenge as a logo with its progress: UI/Challenges/SmallCard.
class ChallengeElementSmall final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Challenge const& challenge);

private:
    Handle<Media::MediaCacheImage> _icon;
    Handle<Stage::Arc> _progressBar;
    Handle<Stage::Node> _progressElement;
    Handle<Stage::Node> _newBadge;
    Handle<Stage::Label> _progressText;
    Handle<Stage::Node> _joinText;
};

}
