#pragma once

#include "Core/Error.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Social {

// Invites the golfer, once a week at most, to follow the featured players.
class StarsFeaturePromoOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static constexpr char IsEnabledKey[] = "StarsFeaturePromoOverlayIsEnabled_13.0";
    static constexpr char IntervalKey[] = "StarsFeaturePromoOverlayInterval";
    static constexpr char LastSeenPromoKey[] = "LastSeenStarsFeaturePromo";
    static constexpr char StarsPromoImageUrlKey[] = "StarsPromoImageUrl";

    static MemberTable const& Members();

    static ErrorPtr TryOpen(); // Null whether or not it is due.
    static void ForceOpen();
    static void ClearSeenKey();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

private:
    static Task<> Open();
    void Setup(Stage::TexturePtr const& picture);
    void OnDisable() override;
    void OnClick_Accept();
    void OnClick_Close();

    Handle<Media::MediaCacheImage> _starPromoImage; // Covers the built-in picture.
    bool _finishesAction = false; // Unless the list of featured players takes that over.
};

}
