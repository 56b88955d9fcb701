#include "Lark/Setup/Services/CourseSortingUtils.h"

#include <algorithm>
#include <tuple>

#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"

namespace Lark::Setup::CourseSortingUtils {

using namespace Courses;

namespace {

// Ascending, and the oldest of a club's courses first. Each key is computed once: the catalogue is large, and a distance isn't cheap.
template<typename GetKey>
std::vector<CoursePtr> SortCatalogue(GetKey const& getKey)
{
    using Key = std::pair<std::invoke_result_t<GetKey, Course const&>, int64_t>;
    auto courses = CourseExtensions::FilterInvalid(Services::Need<CourseAPI>().GetCourseList());
    std::vector<std::pair<Key, CoursePtr>> keyed;
    for (auto const& course : courses)
        keyed.emplace_back(Key(getKey(*course), course->CourseId), course);
    std::ranges::sort(keyed, {}, &std::pair<Key, CoursePtr>::first);
    std::ranges::transform(keyed, courses.begin(), &std::pair<Key, CoursePtr>::second);
    return courses;
}

}

std::vector<CoursePtr> GetSortedByLocation(Maps::Geolocation currLocation, bool useFavoriteStatus)
{
    return SortCatalogue([&](Course const& course) {
        bool const isPreferred = useFavoriteStatus && UserCoursesAPI::IsFavorite(course.CourseId);
        return std::tuple(!course.Geolocation.IsValid(), !isPreferred, course.DistanceTo(currLocation));
    });
}

std::vector<CoursePtr> GetSortedByCountry(int64_t countryId, bool useFavoriteStatus)
{
    return SortCatalogue([&](Course const& course) {
        bool const isPreferred = useFavoriteStatus && UserCoursesAPI::IsFavorite(course.CourseId);
        return std::pair(!isPreferred, course.CountryId != countryId);
    });
}

}
