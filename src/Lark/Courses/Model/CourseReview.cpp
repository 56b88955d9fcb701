/*
 * Serves the tags and categories of course reviews and the member tables of the review records.
 * One table says which tags are offered for which number of stars; GetTagsByRating filters it, and
 * IsTag checks keys against it. Titles and tag texts are looked up by putting a fixed prefix
 * before the key.
 */
#include "Lark/Courses/Model/CourseReview.h"

#include <algorithm>
#include <initializer_list>

#include "Core/MemberTable.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Courses {

namespace {

constexpr char CategoryPrefix[] = "CourseReview_Category_";
constexpr char ChipPrefix[] = "ReviewChip_";

// Sets one bit for each number of stars, the lowest for one star. Stars(1, 2) is binary 11, or 3,
// and Stars(3, 5) is binary 10100, or 20. Counts have to start at 1, as the shift is by one less.
constexpr unsigned Stars(auto... counts) { return ((1u << (counts - 1)) | ...); }

struct ReviewTag {
    char const* Key;
    unsigned OfferedFor;
};

// The order matters, as GetTagsByRating returns tags in the order of this table.
constexpr ReviewTag ReviewTags[] = {
    {"poorservice", Stars(1)},
    {"poorfacilities", Stars(1)},
    {"toughtowalk", Stars(1)},
    {"tooexpensive", Stars(1)},
    {"poorconditions", Stars(1, 2)},
    {"norestaurant", Stars(1, 2)},
    {"nopracticeareas", Stars(1, 2)},
    {"weakguidance", Stars(1, 2)},
    {"accessibilityissues", Stars(1, 2)},
    {"unfriendlyatmosphere", Stars(1, 2)},
    {"poorgreens", Stars(1, 2)},
    {"nobathrooms", Stars(1, 2)},
    {"slowplay", Stars(1, 2, 3)},
    {"bitexpensive", Stars(2, 3)},
    {"buggyrecommended", Stars(2, 3)},
    {"inconsistentgreens", Stars(3)},
    {"beginnerfriendly", Stars(3, 4)},
    {"warmatmosphere", Stars(3, 4)},
    {"niceviews", Stars(3, 4, 5)},
    {"goodguidance", Stars(3, 4, 5)},
    {"goodrestaurant", Stars(3, 4, 5)},
    {"saunaspa", Stars(4, 5)},
    {"hiddengem", Stars(4, 5)},
    {"greatvalue", Stars(4, 5)},
    {"greatgreens", Stars(4, 5)},
    {"greatpracticeareas", Stars(4, 5)},
    {"greatservice", Stars(4, 5)},
    {"greatconditions", Stars(4, 5)},
    {"worldclass", Stars(5)},
    {"greatfacilities", Stars(5)},
    {"dogfriendly", Stars(3, 5)},
};

}

std::map<std::string, int> CourseReviewUtils::GetDefaultRatings()
{
    std::map<std::string, int> ratings;
    for (auto const key : Categories)
        ratings[key] = 0;
    return ratings;
}

std::vector<std::string> CourseReviewUtils::GetTagsByRating(int rating)
{
    std::vector<std::string> keys;
    // A rating of 0, which stands for no choice yet, would make Stars shift by a negative number.
    if (rating < 1 || rating > 5)
        return keys;
    for (auto const& tag : ReviewTags) {
        // For 3 stars the bit is 4, so a tag with mask 7 is taken and one with mask 3 is not.
        if (tag.OfferedFor & Stars(rating))
            keys.emplace_back(tag.Key);
    }
    return keys;
}

std::string CourseReviewUtils::CategoryTitle(std::string const& key)
{
    return Texts::ScriptLocalization::Get(CategoryPrefix + key);
}

bool CourseReviewUtils::IsTag(std::string const& key)
{
    // The projection picks each tag's key, and comparing it with a std::string goes by content,
    // not by pointer.
    return std::ranges::count(ReviewTags, key, &ReviewTag::Key) > 0;
}

std::string CourseReviewUtils::TagText(std::string const& key)
{
    return Texts::ScriptLocalization::Get(ChipPrefix + key);
}

MemberTable const& ReviewAuthorData::Members()
{
    // Built on the first call and shared by later ones; the language makes this initialization
    // thread-safe. The other records do the same.
    static auto const table = MemberTable::Of<ReviewAuthorData>({
        Field<&ReviewAuthorData::Id>(),
        Field<&ReviewAuthorData::Name>(),
        Field<&ReviewAuthorData::CountryId>(),
        Field<&ReviewAuthorData::AvatarUrl>(),
    });
    return table;
}

MemberTable const& ReviewRatingData::Members()
{
    static auto const table = MemberTable::Of<ReviewRatingData>({
        Field<&ReviewRatingData::Overall>(),
        Field<&ReviewRatingData::Ratings>(),
        Field<&ReviewRatingData::Chips>(),
        Field<&ReviewRatingData::Comment>(),
        Field<&ReviewRatingData::CreatedAt>(),
    });
    return table;
}

MemberTable const& CourseReview::Members()
{
    static auto const table = MemberTable::Of<CourseReview>({
        Field<&CourseReview::Author>(),
        Field<&CourseReview::Review>(),
    });
    return table;
}

// Ratings are fractional here, as a summary holds averages, while a single review has whole stars.
MemberTable const& CourseReviewSummary::Members()
{
    static auto const table = MemberTable::Of<CourseReviewSummary>({
        Field<&CourseReviewSummary::CourseId>(),
        Field<&CourseReviewSummary::CourseName>(),
        Field<&CourseReviewSummary::CourseLocation>(),
        Field<&CourseReviewSummary::Overall>(),
        Field<&CourseReviewSummary::Ratings>(),
        Field<&CourseReviewSummary::Chips>(),
        Field<&CourseReviewSummary::ReviewCount>(),
        Field<&CourseReviewSummary::UpdatedAt>(),
    });
    return table;
}

}
