#pragma once

#include <string>
#include <string_view>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Media/Services/TextureExtensions.h"

// The user's own photos and videos on the device.
namespace Lark::Media::MediaGallery {

constexpr int MaxImageSize = TextureExtensions::MaxSize;
constexpr int MaxVideoPreviewSize = 1024;
constexpr char Album[] = "Corvel"; // Holds what this application has saved.

// Lets the user pick one of these kinds. The type None when nothing was picked; without a texture when the file can't
// be read. Asks for the permission.
Task<MediaData> Get(MediaType types);

// Into the album. A picture in memory is saved when there is no path. Without the permission the user is told of it if
// wanted.
Task<ErrorPtr> Set(MediaData media, bool showErrorDialog);

// None for what can't be read. Of a video it is the first frame, or a plain dark picture when this device can't draw that.
Task<Stage::TexturePtr> CreateFromPath(MediaType type, std::string path, int longSide = MaxImageSize);

std::string GenerateFileName(std::string_view ext); // The same within a second.
MediaType TypeOf(std::string_view path);

}
