#pragma once

#include "Lark/Controls/AnswerOverlay.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Geometry.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {

class AspectRatioFitter;
class Box;
class RawImage;
struct Gesture;

}

namespace Lark::Media {

// Lets the user choose a part of a picture: one finger moves it below the window, two fingers or the mouse wheel change
// its size.
class ImageCropper final : public Controls::AnswerOverlay<Stage::TexturePtr>, public Stage::ScrollHandler {
public:
    static constexpr int MaxSize = 1080; // Of the answer's longer side, in pixels.

    // None when the user gives up. The guideline shows what is left of an avatar, which is round.
    static Task<Stage::TexturePtr> Crop(Stage::TexturePtr picture, float aspectRatio, bool hasAvatarGuideline);

    void OnClick_Done();
    void OnClick_Cancel() { Answer(nullptr); }
    void OnScroll(Stage::PointerEvent& event) override;

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnRectChanged() override;
    void OnDisable() override;

private:
    void Setup(Stage::TexturePtr const& picture, float aspectRatio, bool hasAvatarGuideline);
    void Reset(); // The whole height or width is to be seen.
    void Move(Stage::Gesture const& drag);
    void Zoom(float factor, Stage::Vec2 screenPoint); // The point stays where it is.
    void Place();
    float SmallestScale() const;
    Task<> Finish();

    Handle<Stage::Node> _touchArea;
    Handle<Stage::AspectRatioFitter> _window;
    Handle<Stage::Box> _surroundings; // Dims all but the window.
    Handle<Stage::Box> _guideline; // Its edge.
    Handle<Stage::RawImage> _picture;
    Subscriptions _gestures;
    float _scale = 1; // Units for a pixel.
    Stage::Vec2 _position; // Of the picture's middle, from the middle of the window.
    bool _isCutting = false;
};

}
