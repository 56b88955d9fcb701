/*
 * Reads, writes and deletes course reviews at the server. LoadSummaryByID fills a cache per user
 * that GetSummaryByID reads without a request. The calls for a golfer's own review share the path
 * from ReviewPath and leave that cache untouched, so a summary stays as it was until it expires or
 * is loaded by force.
 */
#include "Lark/Courses/Services/CourseReviewAPI.h"

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Courses::CourseReviewAPI {

using Api::APIRequest;

namespace {

constexpr int ApiVersion = 3;

// Gives the cache its expiration time through a default initializer, so that a State can be made
// without arguments.
struct State {
    Storage::Cache<CourseReviewSummaryPtr> Summaries{{.ExpirationTime = TimeSpan::FromDays(1)}};
};
PerUser<State> s_state;

// Members without a value aren't sent.
struct ReviewBody {
    // Not optional, so it is sent even when it is 0.
    int Overall = 0;
    std::optional<std::map<std::string, int>> Ratings;
    std::optional<std::vector<std::string>> Chips;
    std::optional<std::string> Comment;

    static MemberTable const& Members();
};

MemberTable const& ReviewBody::Members()
{
    static auto const table = MemberTable::Of<ReviewBody>({
        Field<&ReviewBody::Overall>().Json("overall"),
        Field<&ReviewBody::Ratings>().Json("ratings"),
        Field<&ReviewBody::Chips>().Json("chips"),
        Field<&ReviewBody::Comment>().Json("comment"),
    });
    return table;
}

template<typename T>
std::optional<T> UnlessEmpty(T const& value)
{
    return value.empty() ? std::nullopt : std::optional(value);
}

// The user comes first: user 7 and course 42 give "user/7/course/42/review". Both ids have the
// same type, so the compiler doesn't notice when they are swapped.
std::string ReviewPath(int64_t userId, int64_t courseId)
{
    return Format::Text("user/{0}/course/{1}/review", userId, courseId);
}

}

Task<Result<CourseReviewSummaryPtr>> LoadSummaryByID(int64_t courseId, bool force)
{
    if (courseId == 0)
        return Task<Result<CourseReviewSummaryPtr>>::FromValue(Error::InvalidParameters());
    auto const fetch = [courseId] {
        auto const path = Format::Text("course/{0}/reviewaggregate", courseId);
        return APIRequest::Get(path, ApiVersion).Do<CourseReviewSummaryPtr>();
    };
    // The key has to be formed as in GetSummaryByID, which finds only what was stored here.
    return s_state->Summaries.Get(std::to_string(courseId), fetch, force);
}

CourseReviewSummaryPtr GetSummaryByID(int64_t courseId)
{
    return s_state->Summaries.GetNoFetch(std::to_string(courseId));
}

std::shared_ptr<Api::Pager<CourseReview>> GetCourseReviewPager(int64_t courseId, std::string const& sortingType)
{
    if (courseId < 1)
        return nullptr;
    return std::make_shared<Api::Pager<CourseReview>>(Format::Text("course/{0}/reviews", courseId), /*pageSize=*/100,
        ApiVersion, Api::RequestWrapper::Pairs{{"sort", sortingType}});
}

Task<Result<ReviewRatingDataPtr>> GetUserReview(int64_t courseId, int64_t userId)
{
    auto const review = co_await APIRequest::Get(ReviewPath(userId, courseId), ApiVersion).Do<ReviewRatingDataPtr>();
    // The server reports a review that doesn't exist as an error. It becomes a success with null
    // here, while other errors pass through.
    if (review.HasError() && Api::Connection::IsMissing(*review.Error()))
        co_return ReviewRatingDataPtr();
    co_return review;
}

Task<Result<ReviewRatingDataPtr>> SendReview(int64_t userId, int64_t courseId, ReviewRatingData const& review)
{
    // With Overall 4 and the rest empty, the three optionals have no value and SkipNulls drops
    // them, leaving {"overall":4}.
    ReviewBody const body{
        review.Overall, UnlessEmpty(review.Ratings), UnlessEmpty(review.Chips), UnlessEmpty(review.Comment)};
    return APIRequest::Put(ReviewPath(userId, courseId), ApiVersion)
        .SetBodyJSON(body, /*logBody=*/false, {.SkipNulls = true})
        .Do<ReviewRatingDataPtr>();
}

Task<ErrorPtr> DeleteReview(int64_t userId, int64_t courseId)
{
    return APIRequest::Delete(ReviewPath(userId, courseId), ApiVersion).DoError();
}

}
