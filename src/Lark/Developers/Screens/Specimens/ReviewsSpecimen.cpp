// Fills resources/UI/Developers/SpecimenReviews.xml.

#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/ReviewCategoriesElement.h"
#include "Lark/Courses/Screens/ReviewInputs.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

// Fills the review widgets with fixed values, so the page looks the same at each start and needs
// no course or reviews.
class ReviewsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members();

private:
    void OnStart() override
    {
        _stars->Setup(4, {}, {});
        _category->Setup("pace", 3, {});
        // The three tags show three states by position: switched on, left as set up, and not
        // interactable. The list in the page must hold at least three, as at() throws otherwise.
        _tags.at(0)->Setup("niceviews", {});
        _tags.at(0)->SetToggleGraphic(true);
        _tags.at(1)->Setup("slowplay", {});
        _tags.at(2)->Setup("hiddengem", {});
        _tags.at(2)->SetInteractable(false);
        // The stars and the printed average are set separately; the element is given both, so the
        // two values have to be changed together.
        _rating->SetStarRating(3.6f);
        _rating->SetAverageScore("3.6");
        _rating->SetTitle("128 reviews");
        // One full bar, one low and one with two decimals. A std::map iterates by key, so the
        // order is condition, pace, value, not the order written here.
        _bars->Setup(
            std::map<std::string, float>{{"value", 3.66f}, {"condition", 5}, {"pace", 1.2f}}, /*showTitle=*/true);
    }

    Handle<Courses::CourseRatingElement> _rating;
    Handle<Courses::CourseReviewStarElement> _stars;
    Handle<Courses::CourseReviewCategoryElement> _category;
    std::vector<Handle<Courses::CourseReviewTagToggle>> _tags;
    Handle<Courses::ReviewCategoriesElement> _bars;
};

MemberTable const& ReviewsSpecimen::Members()
{
    static auto const table = MemberTable::Of<ReviewsSpecimen>({
        Field<&ReviewsSpecimen::_rating>(),
        Field<&ReviewsSpecimen::_stars>(),
        Field<&ReviewsSpecimen::_category>(),
        Field<&ReviewsSpecimen::_tags>(),
        Field<&ReviewsSpecimen::_bars>(),
    });
    return table;
}

auto const Registered = Stage::ComponentType::Add<ReviewsSpecimen>("ReviewsSpecimen");

}

}
