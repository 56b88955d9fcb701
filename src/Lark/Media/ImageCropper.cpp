/*
 * Moves and scales a picture beneath a window and answers with the pixels that the window covers.
 * Crop opens the overlay and Setup fills it; gestures and the wheel then change _position and
 * _scale, and Place keeps the window covered and lays the picture out. Finish turns both values
 * back into a rectangle of pixels, cuts it out and has it shrunk on a worker. Meanwhile _isCutting
 * holds off further gestures and clicks on Done.
 */
#include "Lark/Media/ImageCropper.h"

#include <algorithm>
#include <cmath>

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Media/TextureExtensions.h"
#include "Lark/Shell/AppCanvas.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;

namespace {

// Relative to the smallest scale that fills the window, not to the picture's own pixels.
constexpr float MaxZoom = 6;
constexpr float ZoomOfWheel = 1.1f; // For each notch.
constexpr float SurroundingsWidth = 2400; // Beyond the edges of every screen.
constexpr float LineWidth = 6;

// Pixels lie row by row, so in a picture 100 wide the part with left 10 and top 2 begins at index
// 210. The part has to lie within the picture, which Finish ensures with its clamps.
TexturePtr Cut(Texture const& picture, int left, int top, int width, int height)
{
    std::vector<uint32_t> pixels;
    pixels.reserve(std::size_t(width) * std::size_t(height));
    for (int y = top; y < top + height; ++y) {
        auto const row = picture.Pixels().begin() + std::ptrdiff_t(y) * picture.Width() + left;
        pixels.insert(pixels.end(), row, row + width);
    }
    return std::make_shared<Texture>(width, height, std::move(pixels), true);
}

}

Task<TexturePtr> ImageCropper::Crop(TexturePtr picture, float aspectRatio, bool hasAvatarGuideline)
{
    auto const canvas = Shell::AppCanvas::Instance();
    // Cutting reads the pixels, so a picture that isn't readable is refused at once, with the same
    // null as when the user gives up.
    auto const cropper = canvas && TextureUtils::IsValid(picture) && picture->IsReadable()
        ? canvas->OpenResourceToView<ImageCropper>("UI/Overlays/ImageCropper", true)
        : nullptr;
    if (!cropper)
        return Task<TexturePtr>::FromValue(nullptr);
    cropper->Setup(picture, aspectRatio, hasAvatarGuideline);
    return cropper->Ask();
}

void ImageCropper::OnCreate()
{
    auto const drag = GetNode()->AddComponent<DragGesture>();
    drag->MaxFingers = 2;
    drag->Area = _touchArea;
    _gestures += drag->OnGesture.Add([this](Gesture const& gesture) { Move(gesture); });
    auto const pinch = GetNode()->AddComponent<PinchGesture>();
    pinch->Area = _touchArea;
    _gestures += pinch->OnGesture.Add([this](Gesture const& gesture) { Zoom(gesture.ScaleDelta, gesture.Position); });
}

void ImageCropper::OnDisable()
{
    _picture->SetTexture(nullptr); // Large, and of no use in the pool.
    AnswerOverlay::OnDisable();
}

// Reset comes last, because it measures the window and the texture, which must both be set by
// then.
void ImageCropper::Setup(TexturePtr const& picture, float aspectRatio, bool hasAvatarGuideline)
{
    _isCutting = false;
    _picture->SetTexture(picture);
    _window->SetAspectRatio(aspectRatio);
    auto const radius = hasAvatarGuideline ? 9999.f : 0; // A box makes a circle of it.
    _surroundings->SetRadius(radius);
    _guideline->SetRadius(radius);
    _guideline->SetBorderWidth(LineWidth);
    _surroundings->SetBorderWidth(SurroundingsWidth);
    // The box reaches 2400 beyond the window on each side and its border is just as wide, so only
    // the window stays clear.
    _surroundings->GetNode()->SetSizeDelta({SurroundingsWidth * 2, SurroundingsWidth * 2});
    Reset();
}

void ImageCropper::OnRectChanged()
{
    // The layout may change before Setup or after OnDisable, when there is no picture to measure.
    // Otherwise the user's choice is given up, since it was made for another window size.
    if (_picture && _picture->GetTexture())
        Reset();
}

// The larger ratio wins, so that the picture covers the window both ways. For a window of 300 x
// 300 and a picture of 1200 x 600 they are 0.25 and 0.5; with 0.5 the picture is 600 x 300.
float ImageCropper::SmallestScale() const
{
    auto const window = _window->GetNode()->Size();
    auto const picture = _picture->GetTexture()->Size();
    return std::max(window.X / picture.X, window.Y / picture.Y);
}

void ImageCropper::Reset()
{
    _scale = SmallestScale();
    _position = {};
    Place();
}

void ImageCropper::Move(Gesture const& drag)
{
    if (_isCutting)
        return;
    // Two points are converted and subtracted, so that the origin of the window's coordinates
    // cancels out and only the distance is left.
    _position += _window->GetNode()->ToLocal(drag.Position) - _window->GetNode()->ToLocal(drag.Position - drag.Delta);
    Place();
}

void ImageCropper::OnScroll(PointerEvent& event) { Zoom(std::pow(ZoomOfWheel, event.ScrollDelta.Y), event.Position); }

void ImageCropper::Zoom(float factor, Vec2 screenPoint)
{
    if (_isCutting)
        return;
    auto const smallest = SmallestScale();
    auto const scale = std::clamp(_scale * factor, smallest, smallest * MaxZoom);
    auto const point = _window->GetNode()->ToLocal(screenPoint);
    // Uses the scale after clamping, so that nothing shifts at the limits, and needs the old
    // _scale, which is set only afterwards. With the point at 50 and the middle at 10, doubling
    // moves the middle to 50 - 40 * 2 = -30.
    _position = point + (_position - point) * (scale / _scale);
    _scale = scale;
    Place();
}

void ImageCropper::Place()
{
    auto const size = _picture->GetTexture()->Size() * _scale;
    // The window never shows more than the picture.
    for (int axis = 0; axis < 2; ++axis) {
        // A picture 600 wide in a window of 300 may move 150 either way. Rounding could make the
        // room slightly negative, and std::clamp must not get a lower bound above the upper one.
        auto const room = std::max(0.f, (size[axis] - _window->GetNode()->Size()[axis]) / 2);
        _position[axis] = std::clamp(_position[axis], -room, room);
    }
    _picture->GetNode()->SetSize(size);
    _picture->GetNode()->SetAnchoredPosition(_position);
}

void ImageCropper::OnClick_Done()
{
    if (!_isCutting)
        TaskUtils::Forget(Finish());
}

Task<> ImageCropper::Finish()
{
    _isCutting = true;
    auto const picture = _picture->GetTexture();
    auto const size = _window->GetNode()->Size() / _scale;
    auto const width = std::clamp(int(std::lround(size.X)), 1, picture->Width());
    auto const height = std::clamp(int(std::lround(size.Y)), 1, picture->Height());
    // With a picture 1200 wide, scale 0.5 and a window of 300, the part is 600 wide and starts at
    // 300; moving the picture 150 to the right brings that to 0.
    auto const left = std::lround((picture->Size().X - size.X) / 2 - _position.X / _scale);
    // The sign differs from the line before because positions grow upwards and rows downwards: a
    // picture moved up shows lower rows.
    auto const top = std::lround((picture->Size().Y - size.Y) / 2 + _position.Y / _scale);
    auto const x = std::clamp(int(left), 0, picture->Width() - width);
    auto const y = std::clamp(int(top), 0, picture->Height() - height);
    auto cropped = co_await MainLoop::RunInBackground(
        [part = Cut(*picture, x, y, width, height)] { return TextureExtensions::ShrinkTo(part, MaxSize); });
    if (_picture->GetTexture() == picture) // Not closed meanwhile.
        Answer(std::move(cropped));
}

MemberTable const& ImageCropper::Members()
{
    static auto const table = MemberTable::Of<ImageCropper>({
        Field<&ImageCropper::_touchArea>("_touchArea"),
        Field<&ImageCropper::_window>("_window"),
        Field<&ImageCropper::_surroundings>("_surroundings"),
        Field<&ImageCropper::_guideline>("_guideline"),
        Field<&ImageCropper::_picture>("_picture"),
        Handler<&ImageCropper::OnClick_Done>("OnClick_Done"),
        Handler<&ImageCropper::OnClick_Cancel>("OnClick_Cancel"),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ImageCropper>("ImageCropper");

}
