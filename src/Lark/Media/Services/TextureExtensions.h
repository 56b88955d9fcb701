#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Cancellation.h"
#include "Core/Task.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Routine.h"

namespace Lark::Stage {

class Camera;
class Node;

}

// Image operations. Textures are immutable and reference-counted, so each operation returns a new one.
namespace Lark::Media {

using Stage::TexturePtr;

namespace TextureExtensions {

// Width / height; 1 for none and for an empty one.
float AspectRatio(TexturePtr const& t);
float AspectRatio(Stage::SpritePtr const& t);
Stage::Rect MiddleSquare(TexturePtr const& t); // As a RawImage's UvRect.

// "Vertical" swaps left and right, "horizontal" top and bottom: it names the axis that the picture is turned about.
TexturePtr Copy(TexturePtr const& source, bool flipVertical = false, bool flipHorizontal = false);
TexturePtr RotateTexture(TexturePtr const& originalTexture, bool clockwise); // By a quarter turn.
// The picture itself when it can't be resized.
TexturePtr ResizeToDimensionsFast(TexturePtr const& tex, int width, int height);
// Shrinks large pictures to 1080 pixels: a portrait's height, else the width.
TexturePtr ResizeFast(TexturePtr const& tex, int width = 1080, int height = 1080);
TexturePtr ShrinkTo(TexturePtr const& tex, int longSide); // Smaller ones stay. On any thread.

constexpr int MaxSize = 4096; // Of the longer side, in pixels. Many GPUs take no larger ones.

// From a PNG or JPEG file's content. Takes longer than a frame and belongs on another thread. Null when it can't be
// read.
TexturePtr Decode(std::string_view fileContent, int longSide = MaxSize);
// From a file, a file:// address or the network. Null when it fails, which is logged, or was cancelled.
Task<TexturePtr> LoadTextureAsync(std::string address, CancellationToken token = {}, int longSide = MaxSize);

}

namespace TextureUtils {

inline bool IsValid(TexturePtr const& t) { return t && t->Width() > 0 && t->Height() > 0; }

struct Encoded {
    std::string Bytes;
    std::string Extension; // ".png" for pictures with transparent parts, else ".jpg".
};
// Null on failure. Pass whether it has transparency to save scanning for it.
std::optional<Encoded> TryEncode(TexturePtr const& tex, std::optional<bool> hasAlpha = {});

}

namespace CameraExtensions {

// What the camera sees in the node's rectangle: in its target when it has one, else on the screen. Null unless all of
// the rectangle lies there.
TexturePtr TakeScreenshot(Stage::Camera* cam, Stage::Node* rt);

// Draws a node with all that is below it, and nothing else, at the end of the frame. To be started on a component.
Stage::Routine CaptureUIObjectToTexture(
    Handle<Stage::Node> uiObject, int width, int height, std::function<void(TexturePtr)> onComplete);

}

}
