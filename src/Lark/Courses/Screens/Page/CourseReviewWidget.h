#pragma once

#include "Core/Task.h"
#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenSlot.h"

namespace Lark::Courses {

// A course's average stars and its number of reviews. A tap leads to the reviews, or to writing the first one.
class CourseReviewWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int64_t courseId, bool isViewOpeningPrevious); // On a new page the rating counts up.
    void Reset();

private:
    Task<> RefreshSummary(bool animates);
    void SetupSummaryData(CourseReviewSummaryPtr const& summary, bool animates);
    void SetStarRating(float rating);
    void OnClick_OpenReviews();

    Handle<Stage::Label> _description;
    Handle<Stage::Label> _courseRatingValue;
    Handle<CourseRatingElement> _stars;

    int64_t _courseID = -1;
    CourseReviewSummaryPtr _summary; // Null while it isn't known.
    Stage::TweenSlot _countUp;
    Stage::LatestLoad _load{this};
};

}
