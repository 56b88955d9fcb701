/*
 * Lets the golfer rate the review's categories and writes each reported rating straight into the
 * shared form. SetData pairs the elements with the category names by position and fills in the
 * ratings that the form already holds. A change then runs UpdateButtons, which shows continue once
 * some rating is above zero and skip otherwise.
 */
#include <algorithm>

#include "Lark/Courses/Screens/ReviewInputs.h"
#include "Lark/Courses/Screens/Reviews/CourseReviewFormPage.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

// Stars for each category. They may all be left out.
class CourseReviewFormDetails final : public CourseReviewFormPage {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseReviewFormDetails, CourseReviewFormPage>({
            Field<&CourseReviewFormDetails::_categoryElements>(),
            Field<&CourseReviewFormDetails::_continueButton>(),
            Field<&CourseReviewFormDetails::_skipButton>(),
            Field<&CourseReviewFormDetails::_scrollRect>(),
        });
        return table;
    }

    void SetData() override
    {
        _scrollRect->SetVerticalPosition(1);
        for (size_t i = 0; i < _categoryElements.size(); ++i) {
            // at throws when the template holds more elements than there are categories.
            std::string const category = CourseReviewUtils::Categories.at(i);
            // Indexing Ratings adds a 0 for a category not rated yet, so UpdateButtons has to test
            // the values and not whether the map is empty.
            _categoryElements[i]->Setup(category, _form->Review.Ratings[category],
                [this](std::string const& key, int rating) { UpdateRating(key, rating); });
        }
        UpdateButtons();
    }

private:
    void UpdateRating(std::string const& key, int rating)
    {
        _form->Review.Ratings[key] = rating;
        UpdateButtons();
    }

    void UpdateButtons()
    {
        bool const hasRating =
            std::ranges::any_of(_form->Review.Ratings, [](auto const& entry) { return entry.second > 0; });
        _continueButton->SetActive(hasRating);
        _skipButton->SetActive(!hasRating);
    }

    std::vector<Handle<CourseReviewCategoryElement>> _categoryElements; // In the order of the categories.
    Handle<Stage::Node> _continueButton;
    Handle<Stage::Node> _skipButton;
    Handle<Stage::ScrollView> _scrollRect;
};

static auto const Registered = Stage::ComponentType::Add<CourseReviewFormDetails>("CourseReviewFormDetails");

}
