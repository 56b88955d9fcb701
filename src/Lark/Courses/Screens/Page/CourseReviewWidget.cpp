/*
 * Shows a course's average rating and its number of reviews, and opens the reviews on a tap. Setup
 * uses a summary that is at hand or else loads one, and both ways end in SetupSummaryData. That
 * method keeps the summary for OnClick_OpenReviews and either sets the rating or lets it count up.
 * Reset empties the widget for the next course.
 */
#include "Lark/Courses/Screens/Page/CourseReviewWidget.h"

#include "Core/Format.h"
#include "Core/NumericExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Screens/Reviews/CourseWriteReviewOverlay.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Texts::ScriptLocalization::Get;

void CourseReviewWidget::Setup(int64_t courseId, bool isViewOpeningPrevious)
{
    // Set before RefreshSummary, which takes the id from this field.
    _courseID = courseId;
    _summary = CourseReviewAPI::GetSummaryByID(courseId);
    if (_summary)
        SetupSummaryData(_summary, /*animates=*/!isViewOpeningPrevious);
    else
        TaskUtils::Forget(RefreshSummary(/*animates=*/!isViewOpeningPrevious));
}

void CourseReviewWidget::Reset()
{
    // Comes first, so that a summary still on its way doesn't fill the emptied widget.
    _load.Cancel();
    _courseID = -1;
    SetupSummaryData(nullptr, /*animates=*/false);
    // The call above has just put the invitation to write a first review here, which would be
    // wrong while no course is shown.
    _description->SetText("");
}

Task<> CourseReviewWidget::RefreshSummary(bool animates)
{
    auto const summary = co_await _load.Only(CourseReviewAPI::LoadSummaryByID(_courseID));
    SetupSummaryData(summary.Value(), animates);
}

void CourseReviewWidget::SetupSummaryData(CourseReviewSummaryPtr const& summary, bool animates)
{
    _summary = summary;
    // A count-up still running would go on overwriting the values set below.
    _countUp.Kill();
    if (!summary || summary->ReviewCount < 1) {
        _stars->SetStarAmount(0);
        _courseRatingValue->SetText("N/A");
        _description->SetText(Get("CourseReview_FirstReview"));
        return;
    }
    _description->SetText(Get(summary->ReviewCount == 1 ? "CourseReview_OneReview" : "CourseReview_AmountDescription",
        "", NumericExtensions::FormatNumber(summary->ReviewCount)));
    // An animated rating starts at 0, so the old value isn't seen before the first step. For 4.2
    // it runs from 0.0 to 4.2 and slows down towards the end.
    SetStarRating(animates ? 0 : summary->Overall);
    if (animates) {
        _countUp = Stage::Tweens::Value(0.f, summary->Overall, 0.5f, [this](float rating) { SetStarRating(rating); })
                       ->SetEase(Stage::Ease::OutCubic)
                       ->SetOwner(this);
    }
}

void CourseReviewWidget::SetStarRating(float rating)
{
    _courseRatingValue->SetText(Format::Number(rating, "N1"));
    _stars->SetStarRating(rating);
}

void CourseReviewWidget::OnClick_OpenReviews()
{
    // The id is -1 before Setup and after Reset, and a tap then does nothing.
    if (_courseID < 0)
        return;
    if (_summary && _summary->ReviewCount > 0)
        return CourseScreens::OpenReviews(_courseID);
    // The id is copied, because the widget may show another course by the time the overlay reports
    // back.
    CourseWriteReviewOverlay::Open("coursedetailsview", _courseID, [courseId = _courseID](bool completed) {
        if (completed)
            CourseScreens::OpenReviews(courseId);
    });
}

MemberTable const& CourseReviewWidget::Members()
{
    static auto const table = MemberTable::Of<CourseReviewWidget>({
        Field<&CourseReviewWidget::_description>(),
        Field<&CourseReviewWidget::_courseRatingValue>(),
        Field<&CourseReviewWidget::_stars>(),
        Handler<&CourseReviewWidget::OnClick_OpenReviews>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseReviewWidget>("CourseReviewWidget");

}
