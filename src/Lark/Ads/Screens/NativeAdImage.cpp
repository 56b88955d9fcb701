/*
 * Switches a node between an ad's picture and one of two fallback logos. UpdateLayout brings in
 * the picture, DisplayFallbackTexture the logo, and Initialized tells which of them is valid.
 */
#include "Lark/Ads/Screens/NativeAdImage.h"

#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Ads {

void NativeAdImage::Initialize(InHouseAdUnit unit)
{
    if (!IsFresh())
        InitAd(unit);
}

void NativeAdImage::DisplayFallbackTexture(bool isRvbLeaderboardView)
{
    Initialized = false; // A tap on the logo mustn't open the former ad.
    // The former ad stays in _cachedAd, but hidden, so it mustn't count as seen.
    StopTracking();
    GetNode()->SetActive(true);
    _adElements->SetActive(false);
    _rvbLeaderboardFallbackLogo->SetActive(isRvbLeaderboardView);
    _fallbackColorLogo->SetActive(!isRvbLeaderboardView);
}

void NativeAdImage::SetAdData(CachedAdPtr const& ad)
{
    // With nothing but a picture to show, an ad without one is treated like no ad.
    if (ad && ad->MainTexture)
        NativeAdBase::SetAdData(ad);
    else
        DisplayFallbackTexture(/*isRvbLeaderboardView=*/false);
}

void NativeAdImage::UpdateLayout(Stage::TexturePtr const& texture)
{
    // Must be set first, as SetTextureAndScale reads it.
    AdImage->IgnoreScaling = _ignoreScaling;
    // A picture half as wide as the reference resolution gets scale 2, and its height grows alike.
    AdImage->SetTextureAndScale(texture, Shell::AppCanvas::RefResolution.X / texture->Size().X);
    _adElements->SetActive(true);
    _fallbackColorLogo->SetActive(false);
    _rvbLeaderboardFallbackLogo->SetActive(false);
    // Only a laid out ad is fresh. After a fallback the next Initialize asks for an ad again.
    MarkAsFresh();
}

MemberTable const& NativeAdImage::Members()
{
    static auto const table = MemberTable::Of<NativeAdImage, NativeAdBase>({
        Field<&NativeAdImage::_ignoreScaling>(),
        Field<&NativeAdImage::_adElements>(),
        Field<&NativeAdImage::_fallbackColorLogo>(),
        Field<&NativeAdImage::_rvbLeaderboardFallbackLogo>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<NativeAdImage>("NativeAdImage");

}
