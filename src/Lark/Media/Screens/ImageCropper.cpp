#include "Lark/Media/Screens/ImageCropper.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Motion/PinchToScale.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;

namespace {

constexpr float SurroundingsWidth = 2400; // Beyond the edges of every screen.
constexpr float LineWidth = 6;

// What shows through is white, as in the feed.
uint32_t OnWhite(uint32_t pixel) { return (pixel + (255 - (pixel >> 24)) * 0x010101) | 0xff000000; }

TexturePtr Cut(Texture const& picture, int left, int top, int width, int height)
{
    std::vector<uint32_t> pixels;
    pixels.reserve(std::size_t(width) * std::size_t(height));
    for (int y = top; y < top + height; ++y) {
        auto const row = picture.Pixels().begin() + std::ptrdiff_t(y) * picture.Width() + left;
        std::transform(row, row + width, std::back_inserter(pixels), OnWhite);
    }
    return std::make_shared<Texture>(width, height, std::move(pixels), true);
}

}

Task<TexturePtr> ImageCropper::Crop(TexturePtr picture, float aspectRatio, bool hasAvatarGuideline)
{
    auto const canvas = Shell::AppCanvas::Instance();
    auto const cropper = canvas && TextureUtils::IsValid(picture) && picture->IsReadable()
        ? canvas->OpenResourceToView<ImageCropper>("UI/Media/ImageCropper", true)
        : nullptr;
    if (!cropper)
        return Task<TexturePtr>::FromValue(nullptr);
    cropper->Setup(picture, aspectRatio, hasAvatarGuideline);
    return cropper->Ask();
}

void ImageCropper::OnDisable()
{
    _picture->SetTexture(nullptr); // Large, and of no use in the pool.
    AnswerOverlay::OnDisable();
}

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
    _surroundings->GetNode()->SetSizeDelta({SurroundingsWidth * 2, SurroundingsWidth * 2});
    Reset();
}

void ImageCropper::OnRectChanged()
{
    if (_picture && _picture->GetTexture())
        Reset();
}

void ImageCropper::Reset()
{
    auto const window = _window->GetNode()->Size();
    auto const picture = _picture->GetTexture()->Size();
    _unitsPerPixel = std::max(window.X / picture.X, window.Y / picture.Y);
    _scaler->Setup(picture * _unitsPerPixel);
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
    auto const scale = _unitsPerPixel * _scaler->Scale();
    auto const position = _scaler->Position() / scale;
    auto const size = _window->GetNode()->Size() / scale;
    auto const width = std::clamp(int(std::lround(size.X)), 1, picture->Width());
    auto const height = std::clamp(int(std::lround(size.Y)), 1, picture->Height());
    auto const left = std::lround((picture->Size().X - size.X) / 2 - position.X);
    auto const top = std::lround((picture->Size().Y - size.Y) / 2 + position.Y);
    auto const x = std::clamp(int(left), 0, picture->Width() - width);
    auto const y = std::clamp(int(top), 0, picture->Height() - height);
    auto cropped = co_await _cutting.Only(MainLoop::RunInBackground([picture, x, y, width, height] {
        return TextureExtensions::ShrinkTo(Cut(*picture, x, y, width, height), MaxSize);
    }));
    Answer(std::move(cropped));
}

MemberTable const& ImageCropper::Members()
{
    static auto const table = MemberTable::Of<ImageCropper>({
        Field<&ImageCropper::_scaler>(),
        Field<&ImageCropper::_window>(),
        Field<&ImageCropper::_surroundings>(),
        Field<&ImageCropper::_guideline>(),
        Field<&ImageCropper::_picture>(),
        Handler<&ImageCropper::OnClick_Done>(),
        Handler<&ImageCropper::OnClick_Cancel>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ImageCropper>("ImageCropper");

}
