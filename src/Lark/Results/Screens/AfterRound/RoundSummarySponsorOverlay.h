#pragma once

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <string>

namespace Lark::Media {

class VideoPlayer;

}

namespace Lark::Stage {

class CanvasGroup;

}

namespace Lark::Results {

// Plays a sponsor's video over the screen, rests on its last picture and fades out. A broken one is reported, and skipped.
class RoundSummarySponsorOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    void TryRun(); // If the user sees ads, in a country with a sponsor whose video has been fetched.
    Task<> Run(std::string filePath);
    void Stop();
    bool IsComplete() const;

private:
    Handle<Stage::CanvasGroup> _group;
    Handle<Media::VideoPlayer> _videoPlayer;
    float _animationDuration = 4; // A longer video is cut off.
    float _freezeDuration = 0.5f;
    float _fadeDuration = 0.25f;
    Stage::LatestLoad _playing{this};
};

}
