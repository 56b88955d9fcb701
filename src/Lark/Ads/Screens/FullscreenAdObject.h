#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class CanvasGroup;

}

namespace Lark::Ads {

class NativeAdImage;

// An ad that covers the screen for a moment and goes by itself: between holes, and after a handicap round was sent.
class FullscreenAdObject final : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class FSAAnimationType { None, LRSlide, RLSlide, UDSlide, DUSlide, Fade };

    // Only if the golfer sees ads and the unit has one at hand. The setting holds the time in milliseconds.
    // The task ends when it has gone.
    static Task<> TryShow(InHouseAdUnit unit, std::string const& showTimeKey);

    Task<> Init(InHouseAdUnit unit, int timeInMilliseconds, FSAAnimationType animation);
    void Hide();

private:
    static constexpr int MaxWaitTimeMs = 5000;
    static constexpr int PollingIntervalMs = 100;

    Task<> Animate(FSAAnimationType type, int timeInMilliseconds);
    Task<> Wait(int milliseconds);

    Handle<NativeAdImage> _nativeAd;
    Handle<Stage::Node> _contentRect;
    Handle<Stage::CanvasGroup> _contentGroup;
    float _animationDuration = 0.25f;

    Stage::TweenSlot _movement;
    Stage::LatestLoad _showing{this, Stage::LatestLoad::Until::Released};
};

}
