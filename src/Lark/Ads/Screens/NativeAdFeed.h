#pragma once

#include <functional>
#include <vector>

#include "Lark/Ads/Screens/NativeAdBase.h"

namespace Lark::Stage {

class LayoutElement;

}

namespace Lark::Ads {

struct FeedAdOptions {
    bool ReInit = true; // Takes the next ad once the shown one is 30 seconds old.
    bool UseFullWidthBackground = false; // Instead of a card with a shadow.
    bool EnableSpacers = false; // Room above and below.
    std::function<void()> OnForceRebuild; // After the first Initialize, for a list that has to measure its row again.
};

// An ad as a row of a list: UI/Ads/NativeAdFeed. Add the row only if AdManager::HasAd.
class NativeAdFeed final : public NativeAdBase {
public:
    static MemberTable const& Members();

    void Initialize(InHouseAdUnit unit, FeedAdOptions const& options = {});

private:
    void SetAdData(CachedAdPtr const& ad) override;
    void UpdateLayout(Stage::TexturePtr const& texture) override;
    void OnEnable() override;

    Handle<Stage::Node> _adElements;
    Handle<Stage::LayoutElement> _adContainer;
    Handle<Stage::Graphic> _dropShadow;
    Handle<Stage::Graphic> _fullWidthBackground;
    std::vector<Handle<Stage::Node>> _spacers;
    bool _forceRebuild = true;
};

}
