/*
 * Picks the course and the start time to propose for a new round. The search goes from what is
 * known locally to a request for the home club, then to the whole catalogue, and ends by fetching
 * the chosen course.
 */
#include "Lark/Tournaments/Services/NewRounds.h"

#include <algorithm>

#include "Lark/Base/TimeService.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Tournaments::NewRounds {

using Courses::CoursePtr;

namespace {

CoursePtr FirstValid(std::vector<CoursePtr> const& courses)
{
    // Null entries are allowed, so lookups that found nothing can be passed in as they are.
    auto const found =
        std::ranges::find_if(courses, [](CoursePtr const& course) { return course && course->IsValid(); });
    return found == courses.end() ? nullptr : *found;
}

}

Task<Result<CoursePtr>> FetchDefaultCourse(int64_t formerCourseId, CoursePtr fallback)
{
    auto const user = Shell::SignedInUser();
    if (!user)
        co_return Error::ServiceNotFound();
    auto& catalogue = Services::Need<Courses::CourseAPI>();
    bool const hasHomeClub = user->HomeClubId > 0;
    auto const homeClubId = std::to_string(user->HomeClubId);

    // The order of the list is the order of preference.
    auto course = FirstValid(
        {catalogue.GetById(formerCourseId), hasHomeClub ? catalogue.GetByClubId(homeClubId) : nullptr, fallback});
    if (!course && hasHomeClub) { // The catalogue may not have arrived yet.
        // A failed request ends the search with its error, and the catalogue's list is not tried.
        auto const club = co_await Courses::ClubAPI::ClubById(homeClubId);
        if (club.HasError())
            co_return club.Error();
        if (club.Value() && club.Value()->Courses)
            course = FirstValid(*club.Value()->Courses);
    }
    if (!course)
        course = FirstValid(catalogue.GetCourseList());
    if (!course)
        co_return Error::InvalidCourse();
    auto const fetched = co_await catalogue.FetchById(course->CourseId);
    // A success without a course becomes an error, so callers never get a null course as a good
    // result.
    if (!fetched.HasError() && !fetched.Value())
        co_return Error::InvalidCourse();
    co_return fetched;
}

DateTime GetDefaultStartTime(Courses::Course const& course)
{
    return DateTimeOffsetUtils::RoundToNextOnTheHour(TimezoneUtils::GetCurrentTimeInZone(course.ClubTimezone));
}

}
