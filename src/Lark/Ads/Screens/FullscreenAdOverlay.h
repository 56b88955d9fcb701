#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class CanvasGroup;

}

namespace Lark::Ads {

class NativeAdImage;

// The ad at the start and after a round. It stays for its time, unless the golfer closes it or a link opens.
class FullscreenAdOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Callers have checked that the golfer sees ads and that the unit has one.
    static void Open(InHouseAdUnit unit, int timeInMilliseconds);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { Hide(); }

private:
    void Show(InHouseAdUnit unit, int timeInMilliseconds);
    Task<> Hold(int timeInMilliseconds);
    void Hide();
    void Finish();
    void OnClick_Close() { Hide(); }

    Handle<Stage::CanvasGroup> _canvasGroup;
    Handle<NativeAdImage> _nativeAd;
    float _animationDuration = 0.25f;

    bool _closed = false;
    Stage::TweenSlot _fade;
    Subscriptions _subscriptions;
    Stage::LatestLoad _hold{this, Stage::LatestLoad::Until::Released};
};

}
