/*
 * Loads, reshapes, encodes and captures pictures. Copy and RotateTexture build new pixels through
 * Rearrange, while the resizing functions go through ScreenCapture::Resize and hand back their
 * input where nothing is to be done. LoadTextureAsync gets the bytes and runs Decode on a worker,
 * which limits the size before and after the pixels are unpacked. Screenshots either read what a
 * camera has already drawn or, for a single node, set up a camera of their own for one frame.
 * Failure is mostly a null texture, so callers have to check.
 */
#include "Lark/Media/Services/TextureExtensions.h"

#include <algorithm>
#include <cmath>

#include "Core/IOUtils.h"
#include "Core/ImageDimensionUtils.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Device/HttpClient.h"
#include "Lark/Api/Uri.h"
#include "Stage/Drawing/Camera.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Drawing/Png.h"
#include "Stage/Scene.h"

namespace Lark::Media {

using namespace Stage;

namespace {

constexpr int JpegQuality = 70;
constexpr int LongSide = 1080;

// The pixel of each place is looked up in the source.
template<typename Place>
TexturePtr Rearrange(Texture const& source, int width, int height, Place const& place)
{
    // Widened before multiplying, so that the product can't overflow an int. The place must return
    // an index inside the source, as it isn't checked.
    std::vector<uint32_t> pixels(std::size_t(width) * std::size_t(height));
    auto target = pixels.begin();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            *target++ = source.Pixels()[std::size_t(place(x, y))];
    }
    return std::make_shared<Texture>(width, height, std::move(pixels), /*isReadable=*/true);
}

// "file:///photos/day%201.png" as the file system calls it.
std::string FilePath(std::string_view address)
{
    constexpr std::string_view Scheme = "file://";
    if (!address.starts_with(Scheme))
        return std::string(address);
    address.remove_prefix(Scheme.size());
    std::string path;
    for (std::size_t i = 0; i < address.size(); ++i) {
        unsigned code = 0;
        auto const digits = address.data() + i + 1;
        // Needs two hex digits after the sign: "%20" becomes a space, while "100%" and "%zz" stay
        // as they are.
        if (address[i] == '%' && i + 2 < address.size()
            && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            path += char(code);
            i += 2;
        } else {
            path += address[i];
        }
    }
    return path;
}

}

// ---- TextureExtensions

float TextureExtensions::AspectRatio(TexturePtr const& t)
{
    return t && t->Height() > 0 ? float(t->Width()) / float(t->Height()) : 1;
}

float TextureExtensions::AspectRatio(SpritePtr const& t) { return t && t->Size.Y > 0 ? t->Size.X / t->Size.Y : 1; }

// In shares of the picture, from 0 to 1. At 200 by 100 the ratio is 2, which gives a width of 0.5,
// a height of 1 and a left edge at 0.25.
Rect TextureExtensions::MiddleSquare(TexturePtr const& t)
{
    auto const ratio = AspectRatio(t);
    auto const width = std::min(1.f, 1 / ratio);
    auto const height = std::min(1.f, ratio);
    return {(1 - width) / 2, (1 - height) / 2, width, height};
}

TexturePtr TextureExtensions::Copy(TexturePtr const& source, bool flipVertical, bool flipHorizontal)
{
    if (!source || !source->IsReadable())
        return nullptr;
    auto const width = source->Width();
    auto const height = source->Height();
    return Rearrange(*source, width, height, [=](int x, int y) {
        // The index is row * width + column. In a picture 3 wide, flipVertical fills column 0 from
        // column 2 of the same row.
        return (flipHorizontal ? height - 1 - y : y) * width + (flipVertical ? width - 1 - x : x);
    });
}

TexturePtr TextureExtensions::RotateTexture(TexturePtr const& originalTexture, bool clockwise)
{
    if (!originalTexture || !originalTexture->IsReadable())
        return nullptr;
    auto const width = originalTexture->Width();
    auto const height = originalTexture->Height();
    // Width and height change places. For a source 3 wide and 2 high, the first pixel comes from
    // index 3, the start of the last row, when turning clockwise, and from index 2, the end of the
    // first row, otherwise.
    return Rearrange(*originalTexture, height, width,
        [=](int x, int y) { return clockwise ? (height - 1 - x) * width + y : x * width + width - 1 - y; });
}

TexturePtr TextureExtensions::ResizeToDimensionsFast(TexturePtr const& tex, int width, int height)
{
    auto const resized = tex ? ScreenCapture::Resize(*tex, width, height) : nullptr;
    return resized ? resized : tex;
}

TexturePtr TextureExtensions::ResizeFast(TexturePtr const& tex, int width, int height)
{
    if (!tex || (tex->Width() <= width && tex->Height() <= height))
        return tex;
    // With the default size, 2000 by 4000 has an aspect of 0.5 and becomes 540 by 1080, and 4000
    // by 2000 becomes 1080 by 540. A square takes the second way.
    auto const aspect = AspectRatio(tex);
    if (tex->Height() > LongSide && tex->Height() > tex->Width())
        return ResizeToDimensionsFast(tex, int(aspect * LongSide), height);
    return ResizeToDimensionsFast(tex, width, int(LongSide / aspect));
}

TexturePtr TextureExtensions::ShrinkTo(TexturePtr const& tex, int longSide)
{
    if (!tex || std::max(tex->Width(), tex->Height()) <= longSide)
        return tex;
    auto const share = float(longSide) / float(std::max(tex->Width(), tex->Height()));
    // At least one pixel: 10000 by 2 shrunk to 1000 would otherwise round to a height of 0.
    auto const shrink = [share](int length) { return std::max(1, int(std::lround(float(length) * share))); };
    auto const width = shrink(tex->Width());
    auto const height = shrink(tex->Height());
    // Halving is quick, and leaves little to do for the exact size.
    return ResizeToDimensionsFast(Texture::ForSize(tex, {float(width), float(height)}), width, height);
}

TexturePtr TextureExtensions::Decode(std::string_view fileContent, int longSide)
{
    // A JPEG shrinks while it is read. Other pictures need memory for all their pixels, and a small file can have many.
    constexpr int64_t mostPixels = int64_t(MaxSize) * MaxSize;
    auto const size = ImageDimensionUtils::ReadImageDimensions(fileContent);
    // Judged by the dimensions in the file, before memory is taken. The limit is 4096 * 4096, or
    // 16,777,216 pixels, so 5000 by 3000 still passes and is shrunk afterwards.
    if (!Jpeg::IsJpeg(fileContent) && (size.HasError() || size.Value().PixelCount() > mostPixels))
        return nullptr;
    // The JPEG decoder gets the limit too, but ShrinkTo has the last word on the size. It passes a
    // null on, so a failed decoding stays null.
    auto const texture = ShrinkTo(Jpeg::IsJpeg(fileContent) ? Jpeg::Decode(fileContent, longSide)
                                                            : Texture::Decode(fileContent, /*isReadable=*/true),
        longSide);
    Texture::ForSize(texture, {1, 1}); // Makes the smaller copies, which a frame would have to wait for.
    return texture;
}

Task<TexturePtr> TextureExtensions::LoadTextureAsync(std::string address, CancellationToken token, int longSide)
{
    if (token.IsCancelled())
        co_return nullptr;
    std::string content;
    std::string failure;
    // What doesn't parse as a web address is read as a file.
    bool const isRemote = Api::Uri::Parse(address).has_value();
    if (isRemote) {
        Device::HttpRequest request;
        request.Url = address;
        auto result = co_await Device::HttpClient::Get().Send(std::move(request), token);
        // Without a response the connection failed; with one, a status from 400 on counts as
        // failure, so that an error page isn't decoded as a picture.
        if (!result.Response)
            failure = std::string(ToString(result.State)) + " " + result.ErrorMessage;
        else if (result.Response->StatusCode >= 400)
            failure = "status " + std::to_string(result.Response->StatusCode);
        else
            content = std::move(result.Response->Body);
    }
    TexturePtr texture;
    if (failure.empty() && !token.IsCancelled()) {
        texture = co_await MainLoop::RunInBackground(
            [content = std::move(content), isRemote, path = FilePath(address), longSide] {
                // A file that can't be read counts as empty content, which Decode turns into null.
                return Decode(isRemote ? content : IOUtils::FileRead(path).value_or(""), longSide);
            });
        if (!texture)
            failure = "no picture that can be read";
    }
    // Comes before the warning, so that a cancelled load isn't logged as a failure. It also drops
    // a picture that was finished too late.
    if (token.IsCancelled())
        co_return nullptr;
    if (!texture)
        Log::Warning(
            "TextureExtensions::LoadTextureAsync: Failed to load texture from uri=" + address + ": " + failure);
    co_return texture;
}

// ---- TextureUtils

std::optional<TextureUtils::Encoded> TextureUtils::TryEncode(TexturePtr const& tex, std::optional<bool> hasAlpha)
{
    if (!IsValid(tex) || !tex->IsReadable())
        return std::nullopt;
    // The top byte is the alpha. One pixel below 255 is enough to choose PNG, since JPEG has no
    // transparency.
    if (!hasAlpha)
        hasAlpha = std::ranges::any_of(tex->Pixels(), [](uint32_t pixel) { return pixel >> 24 != 255; });
    Encoded result = *hasAlpha ? Encoded{Png::Encode(*tex), ".png"} : Encoded{Jpeg::Encode(*tex, JpegQuality), ".jpg"};
    if (result.Bytes.empty())
        return std::nullopt;
    return result;
}

// ---- CameraExtensions

TexturePtr CameraExtensions::TakeScreenshot(Camera* cam, Node* rt)
{
    if (!cam || !rt)
        return nullptr;
    auto const corners = rt->WorldCorners();
    auto const from = cam->WorldToScreen(corners[0]);
    auto const to = cam->WorldToScreen(corners[2]);
    // Corners 0 and 2 lie opposite each other. The size is cut from the difference, not from the
    // cut ends: from 10.6 to 20.4 gives a start of 10 and a width of 9.
    Rect const pixels{std::trunc(from.X), std::trunc(from.Y), std::trunc(to.X - from.X), std::trunc(to.Y - from.Y)};
    return cam->Target ? ScreenCapture::Read(*cam->Target, pixels) : ScreenCapture::Take(cam->GetScene(), pixels);
}

Routine CameraExtensions::CaptureUIObjectToTexture(
    Handle<Node> uiObject, int width, int height, std::function<void(TexturePtr)> onComplete)
{
    TexturePtr picture;
    if (uiObject) {
        // Goes with the routine, also when that is stopped.
        struct TemporaryCamera {
            Handle<Node> Home = Node::Create("UI_Capture_Camera");
            Camera* Eye = Home->AddComponent<Camera>();
            ~TemporaryCamera()
            {
                // The scene may have destroyed the node already, hence the check of the handle.
                if (Home)
                    Home->DestroyNow();
            }
        } const camera;
        auto const corners = uiObject->WorldCorners();
        auto const diagonal = (corners[2] - corners[0]).Length();
        camera.Home->SetWorldPosition(Lerp(corners[0], corners[2], 0.5f));
        // Half the diagonal, so a node of 300 by 400 gives 250.
        camera.Eye->OrthographicSize = std::max(diagonal, (corners[1] - corners[0]).Length()) / 2;
        camera.Eye->Depth = -1; // Never the main one.
        camera.Eye->Only = uiObject;
        camera.Eye->Target = Texture::CreateTarget(width, height);
        co_await EndOfFrame();
        // Both handles are checked again, as either node may have been destroyed during the wait.
        if (uiObject && camera.Home) {
            camera.Eye->Render();
            picture = ScreenCapture::Read(*camera.Eye->Target, {0, 0, float(width), float(height)});
        }
    }
    // Called with null too when the node is gone, so the caller isn't left waiting. The temporary
    // camera has been destroyed by then.
    if (onComplete)
        onComplete(picture);
}

}
