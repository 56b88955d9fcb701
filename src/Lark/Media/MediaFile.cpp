/*
 * Lists the fields of three media records for MemberTable, in tables that are built on the first
 * call and kept from then on.
 */
#include "Lark/Media/MediaFile.h"

#include "Core/MemberTable.h"

namespace Lark::Media {

MemberTable const& FilePreview::Members()
{
    static auto const table = MemberTable::Of<FilePreview>({Field<&FilePreview::Url>("Url")});
    return table;
}

MemberTable const& UploadInfo::Members()
{
    static auto const table = MemberTable::Of<UploadInfo>({Field<&UploadInfo::Url>("Url")});
    return table;
}

MemberTable const& MediaFile::Members()
{
    // The names are separate strings, so renaming a member leaves its name in the table as it was.
    static auto const table = MemberTable::Of<MediaFile>({
        Field<&MediaFile::Url>("Url"),
        Field<&MediaFile::ContentType>("ContentType"),
        Field<&MediaFile::Width>("Width"),
        Field<&MediaFile::Height>("Height"),
        Field<&MediaFile::Duration>("Duration"),
        Field<&MediaFile::Previews>("Previews"),
        Field<&MediaFile::Upload>("Upload"),
        Field<&MediaFile::IsDefault>("IsDefault"),
    });
    return table;
}

}
