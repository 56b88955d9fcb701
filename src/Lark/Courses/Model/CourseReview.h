#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Courses {

struct ReviewAuthorData {
    int64_t Id = 0;
    std::string Name;
    int CountryId = 0;
    std::string AvatarUrl;

    static MemberTable const& Members();
};

struct ReviewRatingData {
    int Overall = 0; // Stars, 1 to 5. 0 while none are chosen.
    std::map<std::string, int> Ratings; // Stars by category.
    std::vector<std::string> Chips; // Tags, in the order in which they were chosen.
    std::string Comment;
    int64_t CreatedAt = 0; // Unix seconds.

    static MemberTable const& Members();
};
using ReviewRatingDataPtr = std::shared_ptr<ReviewRatingData>;

struct CourseReview {
    ReviewAuthorData Author;
    ReviewRatingData Review;

    static MemberTable const& Members();
};

// The averages of all reviews of a course.
struct CourseReviewSummary {
    int64_t CourseId = 0;
    std::string CourseName;
    std::string CourseLocation;
    float Overall = 0;
    std::map<std::string, float> Ratings;
    std::vector<std::string> Chips;
    int ReviewCount = 0;
    int64_t UpdatedAt = 0; // Unix seconds.

    static MemberTable const& Members();
};
using CourseReviewSummaryPtr = std::shared_ptr<CourseReviewSummary>;

namespace CourseReviewUtils {

constexpr char CategoryKeyValue[] = "value";
constexpr char CategoryKeyCondition[] = "condition";
constexpr char CategoryKeyGreens[] = "greens";
constexpr char CategoryKeyPace[] = "pace";
constexpr char CategoryKeyDifficulty[] = "difficulty";
// The order in which they are shown, which a map of ratings doesn't keep.
constexpr std::array<char const*, 5> Categories{
    CategoryKeyValue, CategoryKeyCondition, CategoryKeyGreens, CategoryKeyPace, CategoryKeyDifficulty};

std::map<std::string, int> GetDefaultRatings(); // 0 for each category.
std::vector<std::string> GetTagsByRating(int rating); // Those on offer for so many stars.

std::string CategoryTitle(std::string const& key);
bool IsTag(std::string const& key); // Newer versions may have others.
std::string TagText(std::string const& key);

}

}
