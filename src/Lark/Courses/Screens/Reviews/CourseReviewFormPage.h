#pragma once

#include <functional>

#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Courses {

// A page of CourseWriteReviewOverlay: UI/Courses/Write/Page. Pages slide over each other.
class CourseReviewFormPage : public Stage::Component {
public:
    static MemberTable const& Members();

    // What all pages work on.
    struct Form {
        int64_t CourseId = 0;
        bool IsReviewEdit = false; // The golfer has reviewed the course before.
        ReviewRatingData Review;
    };

    virtual void Setup(Form& form); // The form outlives the page.
    virtual void SetData() = 0; // Each time that the page is entered.
    virtual void OnClose();

    // The progress bar moves between the two shares.
    void AnimateIn(float fillFrom, float fillTo);
    void AnimateInPrevious(float fillFrom, float fillTo);
    void AnimateCurrent(); // Aside, below the next page.
    void AnimateBack(std::function<void()> onComplete = {});

protected:
    Form* _form = nullptr;

private:
    void Enter(float fromX, float fillFrom, float fillTo);
    void Slide(float fromX, float toX, std::function<void()> onComplete = {});

    Handle<Shell::DimmerImage> _dimmerImage;
    Handle<Stage::Node> _pageContainer;
    Handle<Controls::BarImageFiller> _barImageFiller;
    Handle<Stage::Node> _closeButton;
    Handle<Stage::Node> _cancelButton;
    Handle<Stage::Node> _inputBlocker;
    Stage::TweenSlot _slide;
};

}
