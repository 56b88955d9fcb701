/*
 * Opens one review in an overlay and closes it on a tap. Show clears the closing flag before it
 * fills the element and opens, since an overlay used earlier would still have it set;
 * OnClick_Close sets the flag, so further taps do not call Close again.
 */
#include "Lark/Courses/Screens/Reviews/CourseReviewOverlay.h"

#include "Lark/Courses/Screens/Reviews/ReviewElement.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

void CourseReviewOverlay::Show(CourseReview const& review)
{
    auto const overlay =
        Shell::AppCanvas::Instance()->OpenResourceToView<CourseReviewOverlay>("UI/Overlays/ReviewOverlay");
    overlay->_isClosing = false;
    overlay->_courseReviewElement->Setup(review);
    overlay->Open();
}

void CourseReviewOverlay::OnClick_Close()
{
    if (!std::exchange(_isClosing, true))
        Close();
}

MemberTable const& CourseReviewOverlay::Members()
{
    static auto const table = MemberTable::Of<CourseReviewOverlay, OverlayBase>({
        Field<&CourseReviewOverlay::_courseReviewElement>(),
        Handler<&CourseReviewOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseReviewOverlay>("CourseReviewOverlay");

}
