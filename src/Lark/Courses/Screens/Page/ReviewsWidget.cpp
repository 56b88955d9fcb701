/*
 * Lists how the courses linked to a profile are rated, one row for each id. ShowProfile clears the
 * old rows and starts Load, which asks for the summaries in turn and adds a row as each answer
 * comes. A row looks up the course's name itself and opens the reviews on a tap.
 */
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// The average and the number of a course's reviews: UI/Courses/Profile/ReviewRow.
class ProfileReviewElement final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ProfileReviewElement>({
            Field<&ProfileReviewElement::_courseName>(),
            Field<&ProfileReviewElement::_average>(),
            Field<&ProfileReviewElement::_reviews>(),
            Field<&ProfileReviewElement::_ratingStars>(),
            Handler<&ProfileReviewElement::OnClick_OpenReviews>(),
        });
        return table;
    }

    // Without a summary it only names the course.
    void Setup(int64_t courseId, CourseReviewSummaryPtr const& summary)
    {
        _courseId = courseId;
        // The course may not be found; the name is then left blank.
        auto const course = Services::Need<CourseAPI>().GetById(courseId);
        _courseName->SetText(course ? Texts::Outside(course->CourseName) : "");
        // This and the two lines below also write the case without a summary, since a pooled row
        // could still show another course's figures.
        _average->SetText(summary ? Format::Number(summary->Overall, "#.#") : "");
        _reviews->SetText(summary ? std::to_string(summary->ReviewCount) : "");
        _ratingStars->SetStarRating(summary ? summary->Overall : 0);
    }

private:
    void OnClick_OpenReviews() { CourseScreens::OpenReviews(_courseId); }

    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _average;
    Handle<Stage::Label> _reviews;
    Handle<CourseRatingElement> _ratingStars;
    int64_t _courseId = 0;
};

// How the courses that are linked to a profile are rated: UI/Courses/Profile/Reviews.
class ReviewsWidget final : public Stage::Component, public Controls::IWidget, public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ReviewsWidget>({
            Field<&ReviewsWidget::_reviewsContainer>(),
            Field<&ReviewsWidget::_reviewElement>(),
        });
        return table;
    }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        Reset();
        // Depends on the ids alone, so the widget is visible before its first row has come.
        GetNode()->SetActive(!profile.Extras.LinkedCourses.empty());
        TaskUtils::Forget(Load(profile.Extras.LinkedCourses));
    }

    void Reset() override
    {
        // Cancelled before the rows are released, so that a load for the former profile does not
        // add its rows to the emptied list.
        _load.Cancel();
        Stage::PoolingSystem::ReleaseChildren(_reviewsContainer.Get());
    }

private:
    // Takes the ids by value, because the coroutine goes on after ShowProfile has returned and the
    // profile may be gone by then.
    Task<> Load(std::vector<int64_t> courseIds)
    {
        for (auto const courseId : courseIds) {
            // One request at a time keeps the rows in the order of the ids: with 4, 9 the summary
            // of 9 is not asked for until 4 has been answered.
            auto const summary = co_await _load.Also(CourseReviewAPI::LoadSummaryByID(courseId));
            // A failed summary still gets its row, with the name only, and the loop goes on to the
            // next id.
            Stage::PoolingExtensions::AddChildren(_reviewsContainer.Get(), _reviewElement.Get())
                ->GetComponent<ProfileReviewElement>()
                ->Setup(courseId, summary.HasError() ? nullptr : summary.Value());
        }
    }

    Handle<Stage::Node> _reviewsContainer;
    Handle<Stage::Node> _reviewElement;
    Stage::LatestLoad _load{this};
};

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<ProfileReviewElement>("ProfileReviewElement"),
    Stage::ComponentType::Add<ReviewsWidget>("ReviewsWidget"),
};

}
