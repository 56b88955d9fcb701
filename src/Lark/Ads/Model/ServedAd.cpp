/*
 * Describes the data exchanged with the ad server: the context that goes out and the response that
 * comes back, with its creative and its placement. Each table is built at the first call and then
 * shared. CachedAd has no table, since its picture and its flags exist only in the application.
 */
#include "Lark/Ads/Model/ServedAd.h"

#include "Core/MemberTable.h"

namespace Lark::Ads {

MemberTable const& AdServingContext::Members()
{
    // These fields state their JSON names, which begin in lower case, unlike the members. The
    // tables below give no names of their own.
    static auto const table = MemberTable::Of<AdServingContext>({
        Field<&AdServingContext::UserIdentifier>().Json("userIdentifier"),
        Field<&AdServingContext::AdUnit>().Json("adUnit"),
        Field<&AdServingContext::UserType>().Json("userType"),
        Field<&AdServingContext::Country>().Json("country"),
        Field<&AdServingContext::Language>().Json("language"),
        Field<&AdServingContext::Gender>().Json("gender"),
        Field<&AdServingContext::Age>().Json("age"),
    });
    return table;
}

MemberTable const& CreativeContent::Members()
{
    static auto const table = MemberTable::Of<CreativeContent>({
        Field<&CreativeContent::Url>(),
        Field<&CreativeContent::Header>(),
        Field<&CreativeContent::Body>(),
        Field<&CreativeContent::ClickThroughUrl>(),
    });
    return table;
}

MemberTable const& PlacementConfig::Members()
{
    static auto const table = MemberTable::Of<PlacementConfig>({
        Field<&PlacementConfig::WidthPx>(),
        Field<&PlacementConfig::HeightPx>(),
        Field<&PlacementConfig::IsClickable>(),
        Field<&PlacementConfig::AllowsTextContent>(),
    });
    return table;
}

MemberTable const& ServeAdResponse::Members()
{
    static auto const table = MemberTable::Of<ServeAdResponse>({
        Field<&ServeAdResponse::AdRequestId>(),
        Field<&ServeAdResponse::Creative>(),
        Field<&ServeAdResponse::Placement>(),
    });
    return table;
}

}
