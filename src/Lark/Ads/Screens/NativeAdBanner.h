#pragma once

#include "Lark/Ads/Screens/NativeAdBase.h"
#include "Lark/Controls/Layout/IHomeWidget.h"

namespace Lark::Ads {

// The ad on the home page: UI/Ads/NativeAdBanner. It takes no room without an ad.
class NativeAdBanner final : public NativeAdBase, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    // Fetches nothing while another view is open.
    void TryInitialize(Api::UserObjectPtr const& user, InHouseAdUnit unit);

    void Setup(Api::UserObjectPtr const& user) override { TryInitialize(user, InHouseAdUnit::LandingPage); }
    void Reset() override;

private:
    void UpdateLayout(Stage::TexturePtr const& texture) override;
};

}
