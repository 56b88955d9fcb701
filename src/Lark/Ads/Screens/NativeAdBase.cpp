/*
 * Fills a node with an ad from AdManager and reports when its picture has been seen or tapped.
 * InitAd leads to the virtual SetAdData, which hands the picture to the subclass through
 * UpdateLayout and then starts tracking. Tracking pauses while the canvas is closed or the
 * component is disabled, and _cachedAd stays, so that it can resume. Which impressions were
 * already reported is kept on the shared CachedAd. Taps count only while Initialized is set, as
 * MarkAsFresh does.
 */
#include "Lark/Ads/Screens/NativeAdBase.h"

#include "Device/Clock.h"
#include "Lark/Ads/Screens/AdTaps.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Ads/Services/ViewableImpressionTracker.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Ads {

using namespace Stage;

namespace {

constexpr double ContentDecayPeriod = 30; // Seconds.
// Met as soon as one percent of the picture is visible, with no waiting time.
constexpr AdTrackingConfig FirstGlimpse{.RequiredVisibilityPercentage = 1, .RequiredVisibleDuration = 0};

void ShowText(Handle<Label> const& label, std::string const& text)
{
    // Both labels are optional in the member table, so a template may leave them out.
    if (!label)
        return;
    label->SetText(Texts::Outside(text));
    label->GetNode()->SetActive(!text.empty());
}

}

void NativeContentAdImage::SetTextureAndScale(TexturePtr const& texture, float scale)
{
    _image->SetTexture(texture);
    // The ratio is width by height: a picture of 1200 x 600 gives 2.
    if (auto const fitter = GetComponent<AspectRatioFitter>())
        fitter->SetAspectRatio(texture->Size().X / texture->Size().Y);
    if (!IgnoreScaling)
        GetNode()->SetSize(texture->Size() * scale);
}

void NativeAdBase::InitAd(InHouseAdUnit unit)
{
    // The answer may come after the screen is gone, hence the handle instead of a bare this.
    Services::Need<AdManager>().ShowAd(unit, [self = Handle<NativeAdBase>(this), unit](CachedAdPtr const& ad) {
        if (!self)
            return;
        // Set before SetAdData, which may start tracking: impressions and clicks are reported with
        // this unit.
        if (ad)
            self->_adUnit = unit;
        self->SetAdData(ad);
        // Makes room for the next ad in the cache. The one shown here lives on through _cachedAd.
        Services::Need<AdManager>().ConsumeAd(unit);
        self->GetNode()->SetActive(true);
    });
}

void NativeAdBase::SetAdData(CachedAdPtr const& ad)
{
    if (!ad)
        return;
    StopTracking(); // Time that the former ad was seen doesn't count for this one.
    // Replaced only after StopTracking, which reads the keys to stop from the former ad.
    _cachedAd = ad;
    ShowText(HeadlineText, ad->AdData.Creative.Header);
    ShowText(BodyText, ad->AdData.Creative.Body);
    // An ad without a picture still shows its texts, but it is neither laid out nor tracked.
    AdImage->GetNode()->SetActive(bool(ad->MainTexture));
    if (!ad->MainTexture)
        return;
    UpdateLayout(ad->MainTexture);
    StartTracking();
}

void NativeAdBase::MarkAsFresh()
{
    Initialized = true;
    _contentRefreshTime = Device::Clock::Get().Uptime();
}

// An ad marked at uptime 100 is fresh until just before 130. Clearing Initialized ends the
// freshness at once.
bool NativeAdBase::IsFresh() const
{
    return Initialized && Device::Clock::Get().Uptime() - _contentRefreshTime < ContentDecayPeriod;
}

void NativeAdBase::OnCanvasOpen()
{
    _isViewClosed = false;
    // A picture that is hidden, itself or through a parent, isn't watched.
    if (AdImage->GetNode()->IsActiveInHierarchy())
        StartTracking();
}

void NativeAdBase::OnCanvasClose()
{
    _isViewClosed = true;
    StopTracking();
}

void NativeAdBase::StartTracking()
{
    // Callers needn't check anything first: without an open view, an ad and its picture this does
    // nothing.
    if (!_enableVisibilityTracking || _isViewClosed || !_cachedAd || !_cachedAd->MainTexture)
        return;
    auto const track = [this](std::string const& key, AdTrackingConfig config, void (NativeAdBase::*onViewed)()) {
        Services::Need<ViewableImpressionTracker>().TrackAdCreative(
            key, AdImage->GetNode(), config, [self = Handle<NativeAdBase>(this), onViewed] {
                if (self)
                    (self.Get()->*onViewed)();
            });
    };
    auto const& data = _cachedAd->AdData;
    // Each kind of impression has its own key and is left out once registered, so reopening the
    // view doesn't report it again.
    if (!_cachedAd->IsImpressionRegistered)
        track(data.AdRequestImpressionId(), FirstGlimpse, &NativeAdBase::OnAdImpressionTracked);
    if (!_cachedAd->IsViewableImpressionRegistered) {
        // By default this asks for a threshold of 50 percent and a duration of 2.
        track(data.AdRequestViewableImpressionId(), {_visibilityThreshold, _visibilityDuration},
            &NativeAdBase::OnAdViewableImpressionTracked);
    }
}

void NativeAdBase::StopTracking()
{
    auto const tracker = Services::Get<ViewableImpressionTracker>(); // Gone when the application ends.
    if (!tracker || !_cachedAd)
        return;
    tracker->StopTrackingAdCreative(_cachedAd->AdData.AdRequestImpressionId());
    tracker->StopTrackingAdCreative(_cachedAd->AdData.AdRequestViewableImpressionId());
}

void NativeAdBase::OnAdImpressionTracked()
{
    // The flag is set before sending, so a second call sends nothing, and neither is a failed
    // report repeated. _cachedAd can't be null here: tracking starts only with an ad, and
    // SetAdData never replaces it by null.
    if (!std::exchange(_cachedAd->IsImpressionRegistered, true))
        Services::Need<AdManager>().SendImpression(_cachedAd->AdData.AdRequestId, _adUnit);
}

void NativeAdBase::OnAdViewableImpressionTracked()
{
    if (!std::exchange(_cachedAd->IsViewableImpressionRegistered, true))
        Services::Need<AdManager>().SendViewableImpression(_cachedAd->AdData.AdRequestId, _adUnit);
}

void NativeAdBase::OnPointerClick(PointerEvent&)
{
    if (!_cachedAd || !Initialized || !AcceptsAdTaps())
        return;
    auto const& data = _cachedAd->AdData;
    // Without a link, or in a placement that isn't clickable, a tap neither opens nor reports
    // anything.
    if (data.Creative.ClickThroughUrl.empty() || !data.Placement.IsClickable)
        return;
    Shell::URL::Open(data.Creative.ClickThroughUrl);
    Services::Need<AdManager>().SendClickImpression(data.AdRequestId, _adUnit);
}

MemberTable const& NativeContentAdImage::Members()
{
    static auto const table = MemberTable::Of<NativeContentAdImage>({
        Field<&NativeContentAdImage::_image>(),
        Field<&NativeContentAdImage::IgnoreScaling>(),
    });
    return table;
}

MemberTable const& NativeAdBase::Members()
{
    static auto const table = MemberTable::Of<NativeAdBase>({
        Field<&NativeAdBase::AdImage>(),
        Field<&NativeAdBase::HeadlineText>().Optional(),
        Field<&NativeAdBase::BodyText>().Optional(),
        Field<&NativeAdBase::_enableVisibilityTracking>(),
        Field<&NativeAdBase::_visibilityThreshold>(),
        Field<&NativeAdBase::_visibilityDuration>(),
    });
    return table;
}

// NativeAdBase is abstract and so isn't registered itself. Its subclasses name it as the parent of
// their member tables.
static auto const Registered = ComponentType::Add<NativeContentAdImage>("NativeContentAdImage");

}
