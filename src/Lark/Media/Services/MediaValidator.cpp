/*
 * Decides whether a medium may be sent, by its type and its size in bytes. Validate picks the
 * check for the type, and an image or video that has data ends in CheckSize. Null means that it
 * passes; Refuse logs the reason for an error on its way back.
 */
#include "Lark/Media/Services/MediaValidator.h"

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/Text.h"
#include "Lark/Media/Services/TextureExtensions.h"

namespace Lark::Media::MediaValidator {

namespace {

ErrorPtr Refuse(std::string const& reason, ErrorPtr error)
{
    Log::Error("MediaValidator::Validate: " + reason);
    return error;
}

ErrorPtr CheckSize(int64_t size, int64_t limit)
{
    // A size of zero or less counts as no file at all. A file of exactly the limit still passes.
    if (size <= 0)
        return Refuse("Empty or missing file", Error::MediaInvalid());
    if (size <= limit)
        return nullptr;
    return Refuse("Too large file: " + IOUtils::GetBytesReadable(size), Error::MediaTooLarge());
}

ErrorPtr ValidateImage(MediaData const& mediaData, std::string& mediaBytes)
{
    // The path wins over a texture given with it. mediaBytes then stays empty, which tells
    // WriteCopy to read the file itself.
    if (!Text::IsBlank(mediaData.MediaPath)) // The file is what is sent.
        return CheckSize(IOUtils::FileSize(mediaData.MediaPath), ImageSizeLimit);
    if (!mediaData.Texture)
        return Refuse("Invalid image path", Error::MediaInvalid());
    auto encoded = TextureUtils::TryEncode(mediaData.Texture);
    if (!encoded)
        return Refuse("Texture encoding failed", Error::MediaEncodingFailed());
    mediaBytes = std::move(encoded->Bytes);
    return CheckSize(int64_t(mediaBytes.size()), ImageSizeLimit);
}

ErrorPtr ValidateVideo(std::string const& path)
{
    if (Text::IsBlank(path))
        return Refuse("Invalid video path", Error::MediaInvalid());
    return CheckSize(IOUtils::FileSize(path), VideoSizeLimit);
}

}

ErrorPtr Validate(MediaData const& mediaData, std::string& mediaBytes)
{
    // Cleared first, so bytes left from an earlier call can't pass for this medium's.
    mediaBytes.clear();
    switch (mediaData.Type) {
    case MediaType::None:
        return Error::MediaInvalid();
    case MediaType::Image:
        return ValidateImage(mediaData, mediaBytes);
    case MediaType::Video:
        return ValidateVideo(mediaData.MediaPath);
    default:
        return Error::InvalidParameters();
    }
}

ErrorPtr Validate(MediaData const& mediaData)
{
    // A texture is encoded here just to learn its size, and the bytes are dropped.
    std::string mediaBytes;
    return Validate(mediaData, mediaBytes);
}

ErrorPtr ExplainUnreadable(MediaData const& mediaData)
{
    auto const error = Validate(mediaData);
    // For a medium that passes the checks but still can't be read, so the caller gets an error
    // either way.
    return error ? error : Error::MediaInvalid();
}

}
