/*
 * Describes the fields of AdFile and AdSpot in tables built once, at the first call. AdFile's
 * table also names MediaFile, the struct it extends.
 */
#include "Lark/Ads/Model/AdSpot.h"

#include "Core/MemberTable.h"

namespace Lark::Ads {

MemberTable const& AdFile::Members()
{
    static auto const table = MemberTable::Of<AdFile, Media::MediaFile>({
        Field<&AdFile::ClickthroughUrl>(),
        Field<&AdFile::ClickTrackingUrl>(),
        Field<&AdFile::ImpressionTrackingUrl>(),
    });
    return table;
}

MemberTable const& AdSpot::Members()
{
    static auto const table = MemberTable::Of<AdSpot>({Field<&AdSpot::Placement>(), Field<&AdSpot::Files>()});
    return table;
}

}
