/*
 * Fills the header and the course rows of a list that shows which courses have been played. Setup
 * puts the data into the widgets and, for a row, keeps the course that the click handlers use
 * later. The member tables list the widgets and handlers, and the array at the end registers both
 * components by name.
 */
#include "Lark/Courses/Screens/Browse/BucketListRows.h"

#include "Lark/Courses/Screens/Browse/PostActionsOverlayView.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

void BucketListHeader::Setup(int played, int total)
{
    _completedAmount->SetText(std::to_string(played));
    _totalAmount->SetText(std::to_string(total));
    // The casts keep the fraction: 3 of 4 gives 0.75, where integers would give 0.
    _progressBar->SetFill(float(played) / float(total));
}

MemberTable const& BucketListHeader::Members()
{
    static auto const table = MemberTable::Of<BucketListHeader>({
        Field<&BucketListHeader::_completedAmount>(),
        Field<&BucketListHeader::_totalAmount>(),
        Field<&BucketListHeader::_progressBar>(),
    });
    return table;
}

void BucketListCourseElement::Setup(TaggedCoursePtr const& course)
{
    _course = course;
    _clubName->SetText(Texts::Outside(course->ClubName));
    _courseName->SetText(Texts::Outside(course->CourseName));
    _flagIcon->Setup(course->CountryCode);
    // Either flag is enough. The marks are also switched off when neither is set, so a second
    // Setup leaves none behind.
    for (auto const& mark : {_checkmarkIcon, _playedBorder})
        mark->SetActive(course->HasPlayed || course->TaggedPlayed);
}

// Setup has to come first, since it provides _course.
void BucketListCourseElement::OnClick_OpenCourse() { CourseScreens::OpenCourse(_course->CourseId); }

void BucketListCourseElement::OnClick_Actions()
{
    PostActionsOverlayView::Open(_course->CourseId, Texts::Outside(_course->CourseName));
}

MemberTable const& BucketListCourseElement::Members()
{
    static auto const table = MemberTable::Of<BucketListCourseElement>({
        Field<&BucketListCourseElement::_clubName>(),
        Field<&BucketListCourseElement::_courseName>(),
        Field<&BucketListCourseElement::_flagIcon>(),
        Field<&BucketListCourseElement::_checkmarkIcon>(),
        Field<&BucketListCourseElement::_playedBorder>(),
        Handler<&BucketListCourseElement::OnClick_OpenCourse>(),
        Handler<&BucketListCourseElement::OnClick_Actions>(),
    });
    return table;
}

// These initializers run during static initialization, so both types are added without a call from
// elsewhere.
static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<BucketListHeader>("BucketListHeader"),
    Stage::ComponentType::Add<BucketListCourseElement>("BucketListCourseElement"),
};

}
