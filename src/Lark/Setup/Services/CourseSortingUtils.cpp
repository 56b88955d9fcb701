#include "Lark/Setup/Services/CourseSortingUtils.h"

#include <algorithm>
#include <tuple>

#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"

namespace Lark::Setup::CourseSortingUtils {

using namespace Courses;

namespace {

// Ascending. Each key is computed once: the catalogue is large, and a distance isn't cheap.
template<typename GetKey>
std::vector<CoursePtr> SortCatalogue(GetKey const& getKey)
{
    using Keyed = std::pair<std::invoke_result_t<GetKey, Course const&>, CoursePtr>;
    auto courses = CourseExtensions::FilterInvalid(Services::Need<CourseAPI>().GetCourseList());
    std::vector<Keyed> keyed;
    for (auto const& course : courses)
        keyed.emplace_back(getKey(*course), course);
    std::ranges::stable_sort(keyed, {}, &Keyed::first);
    std::ranges::transform(keyed, courses.begin(), &Keyed::second);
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
