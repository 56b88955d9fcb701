/*
 * Builds the tables that name the fields of ad files and ad spots. Each is built once, on first
 * use, and that of AdFile also names MediaFile as its base.
 */
#include "Lark/Ads/AdSpot.h"

#include "Core/MemberTable.h"

namespace Lark::Ads {

MemberTable const& AdFile::Members()
{
    static auto const table = MemberTable::Of<AdFile, Media::MediaFile>({
        Field<&AdFile::ClickthroughUrl>("ClickthroughUrl"),
        Field<&AdFile::ClickTrackingUrl>("ClickTrackingUrl"),
        Field<&AdFile::ImpressionTrackingUrl>("ImpressionTrackingUrl"),
    });
    return table;
}

MemberTable const& AdSpot::Members()
{
    static auto const table =
        MemberTable::Of<AdSpot>({Field<&AdSpot::Placement>("Placement"), Field<&AdSpot::Files>("Files")});
    return table;
}

}
