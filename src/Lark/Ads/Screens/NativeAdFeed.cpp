/*
 * Shows an ad as a list row whose container is sized after the picture. Initialize sets the look
 * each time but asks for an ad only when the row needs one; the answer comes back through
 * SetAdData and UpdateLayout.
 */
#include "Lark/Ads/Screens/NativeAdFeed.h"

#include <algorithm>

#include "Stage/Drawing/Texture.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Ads {

using namespace Stage;

namespace {

constexpr float MaxAdSize = 975;

}

void NativeAdFeed::Initialize(InHouseAdUnit unit, FeedAdOptions const& options)
{
    _dropShadow->SetEnabled(!options.UseFullWidthBackground);
    _fullWidthBackground->SetEnabled(options.UseFullWidthBackground);
    for (auto const& spacer : _spacers)
        spacer->SetActive(options.EnableSpacers);
    // Without ReInit a row that has had an ad keeps it; otherwise 30 seconds must have passed.
    if ((Initialized && !options.ReInit) || IsFresh())
        return;
    InitAd(unit);
    // The flag is spent here even if no callback was given.
    if (std::exchange(_forceRebuild, false) && options.OnForceRebuild)
        options.OnForceRebuild();
}

void NativeAdFeed::SetAdData(CachedAdPtr const& ad)
{
    if (!ad)
        return;
    _adElements->SetActive(true);
    _adContainer->GetNode()->SetActive(bool(ad->MainTexture));
    // Marked here and not in UpdateLayout, which isn't called for an ad without a picture.
    MarkAsFresh();
    NativeAdBase::SetAdData(ad);
}

void NativeAdFeed::UpdateLayout(TexturePtr const& texture)
{
    Vec2 const size = texture->Size();
    // The longer side becomes 975: 1200 x 600 is scaled by 0.8125 to 975 x 487.5. Smaller pictures
    // are enlarged.
    float const scale = MaxAdSize / std::max(size.X, size.Y);
    _adContainer->SetPreferredWidth(size.X * scale);
    _adContainer->SetPreferredHeight(size.Y * scale);
    AdImage->SetTextureAndScale(texture, scale);
}

void NativeAdFeed::OnEnable()
{
    _adElements->SetActive(Initialized);
    // OnDisable has stopped the tracking.
    StartTracking();
}

MemberTable const& NativeAdFeed::Members()
{
    static auto const table = MemberTable::Of<NativeAdFeed, NativeAdBase>({
        Field<&NativeAdFeed::_adElements>(),
        Field<&NativeAdFeed::_adContainer>(),
        Field<&NativeAdFeed::_dropShadow>(),
        Field<&NativeAdFeed::_fullWidthBackground>(),
        Field<&NativeAdFeed::_spacers>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<NativeAdFeed>("NativeAdFeed");

}
