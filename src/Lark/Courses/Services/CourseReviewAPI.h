#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Pager.h"
#include "Lark/Courses/Model/CourseReview.h"

// What golfers say about a course.
namespace Lark::Courses::CourseReviewAPI {

// Cached for a day. Force it after the golfer has written or deleted a review.
Task<Result<CourseReviewSummaryPtr>> LoadSummaryByID(int64_t courseId, bool force = false);
CourseReviewSummaryPtr GetSummaryByID(int64_t courseId); // The cached one, however old, or null.

// The sorting is "latest" or "written". Null for an id below 1.
std::shared_ptr<Api::Pager<CourseReview>> GetCourseReviewPager(int64_t courseId, std::string const& sortingType);

// Succeeds with null when the golfer hasn't reviewed the course. Unlike the others, it takes the course first.
Task<Result<ReviewRatingDataPtr>> GetUserReview(int64_t courseId, int64_t userId);
// Returns the stored review. The caller removes categories that aren't rated.
Task<Result<ReviewRatingDataPtr>> SendReview(int64_t userId, int64_t courseId, ReviewRatingData const& review);
Task<ErrorPtr> DeleteReview(int64_t userId, int64_t courseId);

}
