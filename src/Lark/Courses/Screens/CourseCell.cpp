/*
 * Fills a row in a list of courses and the heading over a group of them, and decides what a tap on
 * a row does. SetValues keeps the course and the callback, and ViewCourseClicked acts on whatever
 * was stored last, so the same row can be filled again for another course. PositionForCourseLists
 * is the single test of whether a position may be used, for the distances here as well as for the
 * sorting of lists.
 */
#include "Lark/Courses/Screens/CourseCell.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using Texts::Outside;

std::optional<Maps::Geolocation> PositionForCourseLists()
{
    // Both must hold: lists are allowed to use GPS, and a location has been found. Callers see no
    // difference between the two refusals.
    auto const& location = Services::Need<Maps::LocationService>();
    if (!CourseAPI::UseGpsForCourseListing() || !location.HasLocation())
        return std::nullopt;
    return location.CurrentLocation().AsGeolocation();
}

// ---- CourseCell

void CourseCell::SetValues(CoursePtr const& course, OnPicked onPicked)
{
    // A null course is allowed. Every element is written in either case, so nothing of the row's
    // former course stays behind when it is filled again.
    _course = course;
    _onPicked = std::move(onPicked);
    _clubName->SetText(course ? Outside(course->ClubName) : "-");
    _courseName->SetText(course ? Outside(course->CourseName + ", " + course->Holes + "/" + course->Par) : "-");
    _location->SetText(course ? Outside(course->GetLocationString(/*includeState=*/false)) : "-");
    _rating->SetStarRating(course ? course->Rating : 0);
    _rating->GetNode()->SetActive(course && course->Rating > 0); // None of five stars would be a verdict.
    _favoriteIcon->SetActive(course && UserCoursesAPI::IsFavorite(course->CourseId));

    // A distance needs both ends. If the course has no valid position, the device's isn't even
    // asked for, and the icon and the text go empty together.
    bool const hasPosition = course && course->Geolocation.IsValid();
    auto const here = hasPosition ? PositionForCourseLists() : std::nullopt;
    _hasGPSIcon->SetActive(here.has_value());
    _distance->SetText(here ? Shell::UserUnits::MetersToDistance(
                                  course->DistanceTo(*here), Services::Need<Shell::CurrentUser>().Units.UseMetric())
                            : "");
}

Task<> CourseCell::ViewCourseClicked()
{
    if (!_course)
        co_return;
    // Without a callback the page opens directly, and no SelectCourse event is logged.
    if (!_onPicked) {
        CourseScreens::OpenCourse(_course->CourseId);
        co_return;
    }
    constexpr float highestHandicap = -54; // As handicaps are stored.
    auto const user = Shell::SignedInUser();
    // Someone who isn't signed in is counted in the group of handicap -54.
    Analytics::Log(
        "SelectCourse", {{"hcp_class", Handicaps::HCPUtils::GroupByHcp(user ? user->Hcp : highestHandicap)}});
    co_await _onPicked(_course);
}

MemberTable const& CourseCell::Members()
{
    static auto const table = MemberTable::Of<CourseCell>({
        Field<&CourseCell::_clubName>(),
        Field<&CourseCell::_courseName>(),
        Field<&CourseCell::_location>(),
        Field<&CourseCell::_distance>(),
        Field<&CourseCell::_rating>(),
        Field<&CourseCell::_hasGPSIcon>(),
        Field<&CourseCell::_favoriteIcon>(),
        Handler<&CourseCell::ViewCourseClicked>(),
    });
    return table;
}

// ---- CourseListHeader

void CourseListHeader::SetData(Header const& header)
{
    auto const title = Outside(Texts::Globalization::ToLocalizedCountry(header.CountryCode, header.Title));
    // A title "Spain" with 12 courses reads "Spain (12)", and with a count of 0 just "Spain".
    _headerText->SetText(header.Count < 1 ? title : title + " (" + std::to_string(header.Count) + ")");
    _flagImage->Setup(header.CountryCode);
}

MemberTable const& CourseListHeader::Members()
{
    static auto const table = MemberTable::Of<CourseListHeader>({
        Field<&CourseListHeader::_headerText>(),
        Field<&CourseListHeader::_flagImage>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<CourseCell>("CourseCell"),
    Stage::ComponentType::Add<CourseListHeader>("CourseListHeader"),
};

}
