#pragma once

#include <cstdint>
#include <string>

#include "Core/Error.h"
#include "Lark/Media/Model/MediaData.h"

// Whether something may be sent.
namespace Lark::Media::MediaValidator {

constexpr int64_t ImageSizeLimit = 50 * 1024 * 1024;
constexpr int64_t VideoSizeLimit = 200 * 1024 * 1024;

// Null if it is valid. A texture without a file is returned as encoded bytes: that takes longer than a frame, and belongs
// on another thread.
ErrorPtr Validate(MediaData const& mediaData, std::string& mediaBytes);
ErrorPtr Validate(MediaData const& mediaData);
// Why no picture could be made of a file.
ErrorPtr ExplainUnreadable(MediaData const& mediaData);

}
