/*
 * Runs the course reviews through the app's API and its test server, then the star, rating and
 * category elements through their UI templates. The first test sends one golfer's review straight
 * to the server and the signed-in user's through the API, so that the summary, the pager and the
 * course itself have two reviews to combine. The later tests need no review in the database: they
 * pass values to an element and look at what it reports or draws.
 */
#include "Backend/Database.h"
#include "Core/MainLoop.h"
#include "Lark/AppTest.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/ReviewCategoriesElement.h"
#include "Lark/Courses/Screens/ReviewInputs.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using MainLoop::RunUntilEnd;
using namespace Lark::Courses;
using namespace CourseReviewAPI;
using Stage::Templates::Instantiate;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "A review is written, counted in the averages, listed and deleted")
{
    constexpr int64_t CourseId = 1001;
    auto const userId = SignIn();
    // The counts and averages below are exact, so reviews left in the table would change them.
    Server.Db().Execute("DELETE FROM Reviews");
    Server.Send(
        "henrik.sandell", "PUT 3/user/me/course/1001/review", R"({"overall":5,"ratings":{"pace":2},"comment":"Fine"})");
    auto const none = RunUntilEnd(GetUserReview(CourseId, userId));
    // Having no review is a good result with an empty value; the end of this test tells it apart
    // from a failed request.
    CHECK_FALSE(none.HasError());
    CHECK_FALSE(none.Value());
    CHECK(RunUntilEnd(LoadSummaryByID(CourseId)).Value()->ReviewCount == 1);

    // Six stars are refused, and so is a review under another user's id.
    CHECK(RunUntilEnd(SendReview(userId, CourseId, {.Overall = 6})).HasError());
    CHECK(RunUntilEnd(SendReview(Server.UserId("henrik.sandell"), CourseId, {.Overall = 1})).HasError());
    CHECK(RunUntilEnd(SendReview(userId, CourseId, {.Overall = 3})).Value()->CreatedAt > 0);
    CHECK(Server.Last("PUT review").Body == R"({"overall":3})");
    CHECK_FALSE(
        RunUntilEnd(SendReview(userId, CourseId, {.Overall = 4, .Ratings = {{"pace", 5}}, .Chips = {"niceviews"}}))
            .HasError());
    // The summary loaded above is kept, so it still counts one review until a load is forced. By
    // then the user's 4 has replaced the 3: (5 + 4) / 2 = 4.5 overall, and (2 + 5) / 2 = 3.5 for
    // pace.
    CHECK(RunUntilEnd(LoadSummaryByID(CourseId)).Value()->ReviewCount == 1);
    auto const summary = RunUntilEnd(LoadSummaryByID(CourseId, /*force=*/true)).Value();
    CHECK(summary->Overall == 4.5f);
    CHECK(summary->Ratings == std::map<std::string, float>{{"pace", 3.5f}});
    CHECK_FALSE(summary->CourseName.empty());
    CHECK(Server.Send("henrik.sandell", "GET 2/course/1001").find(R"("Rating":4.5)") != std::string::npos);

    auto const pager = GetCourseReviewPager(CourseId, "written");
    RunUntilEnd(pager->Next());
    REQUIRE(pager->FetchedCount() == 2);
    // This order puts the review with a comment first, though the other is newer.
    CHECK(pager->Data()[0].Author.Name == "Henrik Sandell");
    CHECK(pager->Data()[1].Review.Chips == std::vector<std::string>{"niceviews"});

    CHECK_FALSE(RunUntilEnd(DeleteReview(userId, CourseId)));
    CHECK_FALSE(RunUntilEnd(GetUserReview(CourseId, userId)).Value());
    Server.Fail("GET review");
    CHECK(RunUntilEnd(GetUserReview(CourseId, userId)).HasError());
}

TEST_CASE_FIXTURE(AppTest, "Each number of stars offers its own tags, and all have a text")
{
    std::vector<std::size_t> counts;
    // 0 and 6 lie just outside the range of stars and offer no tags.
    for (int stars = 0; stars <= 6; ++stars) {
        auto const tags = CourseReviewUtils::GetTagsByRating(stars);
        counts.push_back(tags.size());
        for (auto const& tag : tags)
            CHECK_FALSE(CourseReviewUtils::TagText(tag).starts_with("ReviewChip_"));
    }
    CHECK(counts == std::vector<std::size_t>{0, 13, 11, 10, 12, 13, 0});
}

TEST_CASE_FIXTURE(AppTest, "Stars report a change at once and its end once, and clear only where that is allowed")
{
    bool canClear = false;
    SUBCASE("overall") {}
    SUBCASE("a category") { canClear = true; }
    auto const node = Instantiate(canClear ? "UI/Courses/CategoryInput" : "UI/Courses/StarInput", Canvas());
    std::string calls;
    node->GetComponentInChildren<CourseReviewStarElement>()->Setup(
        4, "pace", [&](auto const& key, int rating) { calls += key + std::to_string(rating) + " "; },
        [&](int rating) { calls += "end" + std::to_string(rating) + " "; });
    // The second tap hits the star that is already set: it clears the rating to 0 where that is
    // allowed, and otherwise reports nothing.
    for (int i = 0; i < 2; ++i) {
        TapNode("Star2");
        Wait(0.3f);
    }
    CHECK(calls == (canClear ? "pace2 end2 pace0 end0 " : "pace2 end2 "));
    CHECK(node->FindDeep("Star3")->Find("Fill")->LocalScale().X == 0);
}

TEST_CASE_FIXTURE(AppTest, "Ratings show in tenths, and categories without one take no room")
{
    auto const rating = Instantiate<CourseRatingElement>("UI/Courses/Rating", Canvas());
    // 3.25 counts as 3.2, which leaves 0.2 for the fourth star.
    rating->SetStarRating(3.25f);
    CHECK(rating->GetNode()->Find("Star4/Fill")->GetComponent<Stage::Image>()->FillAmount() == doctest::Approx(0.2));

    auto const bars = Instantiate<ReviewCategoriesElement>("UI/Courses/CategoryBars", Canvas());
    bars->Setup(std::map<std::string, float>{{"value", 3.66f}, {"pace", 0}}, /*showTitle=*/true);
    CHECK(Sees("3.7"));
    CHECK_FALSE(Shows("Pace of play"));
    bars->Setup(CourseReviewUtils::GetDefaultRatings(), /*showTitle=*/true);
    Step();
    CHECK(bars->GetNode()->Height() == 0);
}
