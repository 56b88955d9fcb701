/*
 * Shows a single review through the static Show; the closing flag lets one tap on close through
 * for each showing.
 */
#pragma once

#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Shell/Overlays/OverlayBase.h"

namespace Lark::Courses {

class ReviewElement;

// One review with its categories, over the list.
class CourseReviewOverlay final : public Shell::OverlayBase {
public:
    static MemberTable const& Members();

    static void Show(CourseReview const& review);

private:
    void OnClick_Close();

    Handle<ReviewElement> _courseReviewElement;
    bool _isClosing = false;
};

}
