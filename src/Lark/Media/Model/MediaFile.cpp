/*
 * Chooses the address that can be shown as a still picture for a photo or video, and lists the
 * fields of the records for MemberTable. A video's own Url is never given as a picture; only its
 * first preview can stand for it.
 */
#include "Lark/Media/Model/MediaFile.h"

#include "Core/MemberTable.h"
#include "Lark/Media/Model/ContentTypes.h"

namespace Lark::Media {

// 1920 x 1080 gives about 1.78. A height of 0 must not reach the division, and a width of 0 would
// give a ratio of 0 instead of -1.
float MediaFile::AspectRatio() const { return Width != 0 && Height != 0 ? float(Width) / float(Height) : -1; }

std::string MediaFile::GetImage() const
{
    if (!ContentTypes::IsVideo(ContentType))
        return Url;
    return Previews.empty() ? "" : Previews.front().Url;
}

// A first preview with an empty address counts as none: a photo then falls back to its full Url, a
// video to an empty string.
std::string MediaFile::GetImagePreview() const
{
    auto const preview = Previews.empty() ? "" : Previews.front().Url;
    return preview.empty() && !ContentTypes::IsVideo(ContentType) ? Url : preview;
}

MemberTable const& FilePreview::Members()
{
    static auto const table = MemberTable::Of<FilePreview>({Field<&FilePreview::Url>()});
    return table;
}

MemberTable const& UploadInfo::Members()
{
    static auto const table = MemberTable::Of<UploadInfo>({Field<&UploadInfo::Url>()});
    return table;
}

MemberTable const& MediaFile::Members()
{
    static auto const table = MemberTable::Of<MediaFile>({
        Field<&MediaFile::Url>(),
        Field<&MediaFile::ContentType>(),
        Field<&MediaFile::Width>(),
        Field<&MediaFile::Height>(),
        Field<&MediaFile::Duration>(),
        Field<&MediaFile::Previews>(),
        Field<&MediaFile::Upload>(),
        Field<&MediaFile::IsDefault>(),
    });
    return table;
}

}
