/*
 * Draws a review's ratings, or a course's averages, as one bar for each category. Whole stars are
 * turned into floats first, so both kinds of rating take the same path. The bars are fixed and
 * paired with the categories by index; one without a rating gets 0 and hides itself.
 */
#include "Lark/Courses/Screens/ReviewCategoriesElement.h"

#include <algorithm>

#include "Core/Format.h"
#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Courses/Model/CourseReview.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

namespace {

constexpr float MaxRating = 5;

}

void ReviewCategoryElement::Setup(std::string const& key, float rating)
{
    // The texts and the fill are still set on a hidden bar.
    GetNode()->SetActive(rating > 0);
    _categoryTitle->SetText(CourseReviewUtils::CategoryTitle(key));
    _ratingNumber->SetText(Format::Number(rating, "0.0"));
    // A rating of 4 fills 4 / 5 = 0.8 of the bar.
    _imageFiller->SetFill(rating / MaxRating);
}

void ReviewCategoriesElement::Setup(std::map<std::string, int> const& ratings, bool showTitle)
{
    std::map<std::string, float> averages;
    for (auto const& [key, stars] : ratings)
        averages[key] = float(stars);
    // The map of floats selects the other overload, so this does not call itself.
    Setup(averages, showTitle);
}

void ReviewCategoriesElement::Setup(std::map<std::string, float> const& ratingAverages, bool showTitle)
{
    // The title needs at least one rating above 0, or it would stand over no bars.
    _title->SetActive(showTitle && std::ranges::any_of(ratingAverages, [](auto const& it) { return it.second > 0; }));
    for (std::size_t i = 0; i < _reviewCategoryElements.size(); ++i) {
        // There must be no more bars than categories, and both must be in the same order.
        auto const key = CourseReviewUtils::Categories.at(i);
        auto const found = ratingAverages.find(key);
        _reviewCategoryElements[i]->Setup(key, found == ratingAverages.end() ? 0 : found->second);
    }
}

MemberTable const& ReviewCategoryElement::Members()
{
    static auto const table = MemberTable::Of<ReviewCategoryElement>({
        Field<&ReviewCategoryElement::_categoryTitle>(),
        Field<&ReviewCategoryElement::_ratingNumber>(),
        Field<&ReviewCategoryElement::_imageFiller>(),
    });
    return table;
}

MemberTable const& ReviewCategoriesElement::Members()
{
    static auto const table = MemberTable::Of<ReviewCategoriesElement>({
        Field<&ReviewCategoriesElement::_title>(),
        Field<&ReviewCategoriesElement::_reviewCategoryElements>(),
    });
    return table;
}

static auto const RegisteredBar = Stage::ComponentType::Add<ReviewCategoryElement>("ReviewCategoryElement");
static auto const RegisteredBars = Stage::ComponentType::Add<ReviewCategoriesElement>("ReviewCategoriesElement");

}
