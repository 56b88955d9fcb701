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

// Asks for the permission and lets the user pick a file of these types. The result has the type None if nothing was
// picked, and no texture if the file can't be read.
Task<MediaData> Get(MediaType types);

// Saves to the album: the file, or the texture if there is no path. Optionally tells the user when the permission is
// missing.
Task<ErrorPtr> Set(MediaData media, bool showErrorDialog);

// Null for what can't be read. Of a video it is the first frame.
Task<Stage::TexturePtr> CreateFromPath(MediaType type, std::string path, int longSide = MaxImageSize);

std::string GenerateFileName(std::string_view ext); // Returns the same name within one second.
MediaType TypeOf(std::string_view path);

}
