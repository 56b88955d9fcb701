#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Courses/Model/Course.h"

// The valid courses of the catalogue, the most likely one for a new round first. With `useFavoriteStatus` the user's
// favourites lead. Courses that tie keep the catalogue's order.
namespace Lark::Setup::CourseSortingUtils {

// The nearest first. Courses without a position come last, even favourites.
std::vector<Courses::CoursePtr> GetSortedByLocation(Maps::Geolocation currLocation, bool useFavoriteStatus);
std::vector<Courses::CoursePtr> GetSortedByCountry(int64_t countryId, bool useFavoriteStatus);

}
