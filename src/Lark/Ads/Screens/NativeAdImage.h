#pragma once

#include "Lark/Ads/Screens/NativeAdBase.h"

namespace Lark::Ads {

// An ad that is only a picture, in a corner or over the whole screen: UI/Ads/NativeAdImage. Without an ad it shows
// Lark's own logo.
class NativeAdImage final : public NativeAdBase {
public:
    static MemberTable const& Members();

    void Initialize(InHouseAdUnit unit); // Keeps an ad that is less than 30 seconds old.
    void DisplayFallbackTexture(bool isRvbLeaderboardView);

private:
    void SetAdData(CachedAdPtr const& ad) override;
    void UpdateLayout(Stage::TexturePtr const& texture) override;
    void OnEnable() override { _adElements->SetActive(Initialized); }

    bool _ignoreScaling = false; // The picture is fitted into the node instead of being as wide as the screen.
    Handle<Stage::Node> _adElements;
    Handle<Stage::Node> _fallbackColorLogo;
    Handle<Stage::Node> _rvbLeaderboardFallbackLogo;
};

}
