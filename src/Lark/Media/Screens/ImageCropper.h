#pragma once

#include "Lark/Controls/Overlays/AnswerOverlay.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class PinchToScale;

}

namespace Lark::Stage {

class AspectRatioFitter;
class Box;
class RawImage;

}

namespace Lark::Media {

// Lets the user choose a part of a picture, which moves and grows below a window.
class ImageCropper final : public Controls::AnswerOverlay<Stage::TexturePtr> {
public:
    static constexpr int MaxSize = 1080; // Of the answer's longer side, in pixels.

    // Null if the user cancels. The guideline shows the round area that an avatar keeps.
    static Task<Stage::TexturePtr> Crop(Stage::TexturePtr picture, float aspectRatio, bool hasAvatarGuideline);

    void OnClick_Done();
    void OnClick_Cancel() { Answer(nullptr); }

    static MemberTable const& Members();

protected:
    void OnRectChanged() override;
    void OnDisable() override;

private:
    void Setup(Stage::TexturePtr const& picture, float aspectRatio, bool hasAvatarGuideline);
    void Reset(); // The whole height or width is to be seen.
    Task<> Finish();

    Handle<Controls::PinchToScale> _scaler;
    Handle<Stage::AspectRatioFitter> _window;
    Handle<Stage::Box> _surroundings; // Dims all but the window.
    Handle<Stage::Box> _guideline; // Its edge.
    Handle<Stage::RawImage> _picture;
    float _unitsPerPixel = 1; // Before the user has enlarged it.
    bool _isCutting = false;
    Stage::LatestLoad _cutting{this, Stage::LatestLoad::Until::Released};
};

}
