#pragma once

#include <optional>

#include "Core/DateTime.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Lark/Ads/Model/ServedAd.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Ads {

// The picture of an ad. A fitter on its node is told its shape.
class NativeContentAdImage final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Unless scaling is ignored, the node takes the picture's size times the scale.
    void SetTextureAndScale(Stage::TexturePtr const& texture, float scale);
    Stage::RawImage& Picture() const { return *_image.Get(); }

    bool IgnoreScaling = false;

private:
    Handle<Stage::RawImage> _image;
};

// Shows an ad of AdManager inside a screen, reports when it has been seen, and opens its link on a tap.
class NativeAdBase : public Stage::Component, public Stage::PointerClickHandler, public Shell::ICanvasListener {
public:
    static MemberTable const& Members();

    // Shows the unit's ad as soon as there is one, and has the next one fetched.
    void InitAd(InHouseAdUnit unit);
    void OnPointerClick(Stage::PointerEvent& event) override;
    // Nothing is tracked in a closed view, so that an idle application sleeps.
    void OnCanvasOpen() override;
    void OnCanvasClose() override;

    bool Initialized = false; // An ad has been laid out.

protected:
    virtual void SetAdData(CachedAdPtr const& ad); // Null when there is no ad.
    virtual void UpdateLayout(Stage::TexturePtr const& texture) = 0;
    void OnDisable() override { StopTracking(); }
    void OnParentChanged() override { _isViewClosed = false; }

    void StartTracking();
    void StopTracking();
    void MarkAsFresh();
    bool IsFresh() const; // It got its ad less than 30 seconds ago.

    Handle<NativeContentAdImage> AdImage;

private:
    void OnAdImpressionTracked();
    void OnAdViewableImpressionTracked();

    Handle<Stage::Label> HeadlineText;
    Handle<Stage::Label> BodyText;
    bool _enableVisibilityTracking = true;
    float _visibilityThreshold = 50;
    float _visibilityDuration = 2;

    CachedAdPtr _cachedAd;
    InHouseAdUnit _adUnit = InHouseAdUnit::None;
    double _contentRefreshTime = 0; // In device uptime.
    bool _isViewClosed = false;
};

}
