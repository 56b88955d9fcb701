/*
 * Turns the chosen course type and the search into a query for the map's markers. Type, search
 * text and country are kept between calls, so a change of one builds the whole query anew from all
 * three and hands it to MapManager.
 */
#include "Lark/Maps/Screens/CourseMapView.h"

#include "Lark/Api/Model/UserObject.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using Filter = Courses::CourseAPI::Filter;

namespace {

constexpr int NearbyZoom = 8;

}

void CourseMapView::FilterCourses(std::string filter, std::string country)
{
    _filter = std::move(filter);
    _country = std::move(country);
    // Show reads both texts from the fields, so they must be stored before this.
    SetTypeFilter(Filter::All);
}

// Without a search, the map of all courses opens on the golfer's position, or else on the home country.
void CourseMapView::Show(Filter type, bool keepsPlace)
{
    // Kept for ShowHere and ShowAgain, which repeat the last choice.
    _type = type;
    allActiveImage->SetActive(type == Filter::All);
    playedActiveImage->SetActive(type == Filter::Played);
    bucketlistActiveImage->SetActive(type == Filter::BucketList);

    CourseMarkerGenerator::Query query{.SearchFilter = _filter,
        .Country = _country,
        .CourseFilter = type,
        .Zoom = NearbyZoom,
        .KeepsPlace = keepsPlace};
    if (auto const& location = Services::Need<LocationService>(); location.HasLocation())
        query.AlternativeCenter = location.CurrentLocation().LocationVector;
    if (auto const user = Shell::SignedInUser())
        query.HomeCountry = user->Country;
    // For played or bucket list courses, or within a chosen country, no country gets the focus,
    // and the view may be fitted to whatever is found.
    if (type == Filter::All && _country.empty()) {
        // A search text rules out the forced zoom, because its results may lie far from the
        // golfer.
        query.ForceZoom = _filter.empty() && query.AlternativeCenter;
        query.FocusOnCountry = query.HomeCountry;
    }
    MapManager::Instance().TryGenerateMarkers(std::move(query));
}

MemberTable const& CourseMapView::Members()
{
    static auto const table = MemberTable::Of<CourseMapView>({
        Field<&CourseMapView::allActiveImage>(),
        Field<&CourseMapView::playedActiveImage>(),
        Field<&CourseMapView::bucketlistActiveImage>(),
        Handler<&CourseMapView::OnClick_SetTypeToAll>(),
        Handler<&CourseMapView::OnClick_SetTypeToPlayed>(),
        Handler<&CourseMapView::OnClick_SetTypeToBucketList>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<CourseMapView>("CourseMapView");

}
