#pragma once

#include <functional>

#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/ReviewCategoriesElement.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// The averages above a course's reviews: UI/Courses/Reviews/Summary.
class ReviewSummaryElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(CourseReviewSummaryPtr const& summary); // Null while it isn't known.

private:
    Handle<Stage::Label> _ratingAverageText;
    Handle<Stage::Label> _reviewCountText;
    Handle<CourseRatingElement> _stars;
    Handle<ReviewCategoriesElement> _categoryElement;
};

// Names the order of the reviews: UI/Courses/Reviews/SortBy.
class ReviewSortByElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string const& sortTerm, std::function<void()> onClickAction);

private:
    void OnClick_Sort() { _onClickAction(); }

    Handle<Stage::Label> _sortByText;
    std::function<void()> _onClickAction;
};

}
