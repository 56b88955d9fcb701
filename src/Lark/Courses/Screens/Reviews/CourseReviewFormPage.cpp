/*
 * Slides the pages of the review form in and out and moves the progress bar as a page enters.
 * Going forward, AnimateIn brings the new page from the right while AnimateCurrent pushes the old
 * one 300 units to the left; AnimateBack and AnimateInPrevious undo these two. All four end in
 * Slide, which blocks input until its tween completes.
 */
#include "Lark/Courses/Screens/Reviews/CourseReviewFormPage.h"

#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

namespace {

constexpr float SlideOutAnimationOffset = 300;
constexpr float AnimationDuration = 0.24f;

}

void CourseReviewFormPage::Setup(Form& form)
{
    _form = &form;
    _closeButton->SetActive(!form.IsReviewEdit);
    _cancelButton->SetActive(form.IsReviewEdit);
}

void CourseReviewFormPage::OnClose()
{
    _slide.Kill();
    GetNode()->SetActive(false);
}

void CourseReviewFormPage::AnimateIn(float fillFrom, float fillTo)
{
    // Hidden first, so that the fade starts from clear even when the page has been shown before.
    _dimmerImage->SetState(/*isVisible=*/false);
    Enter(GetNode()->Width(), fillFrom, fillTo);
    _dimmerImage->FadeIn();
}

void CourseReviewFormPage::AnimateInPrevious(float fillFrom, float fillTo)
{
    // The start equals the place where AnimateCurrent leaves the page.
    Enter(-SlideOutAnimationOffset, fillFrom, fillTo);
}

void CourseReviewFormPage::AnimateCurrent()
{
    // The page stays active until it has moved, since the next one slides over it.
    Slide(0, -SlideOutAnimationOffset, [this] { GetNode()->SetActive(false); });
}

void CourseReviewFormPage::AnimateBack(std::function<void()> onComplete)
{
    _dimmerImage->FadeOut();
    Slide(0, GetNode()->Width(), [this, onComplete = std::move(onComplete)] {
        GetNode()->SetActive(false);
        if (onComplete)
            onComplete();
    });
}

void CourseReviewFormPage::Enter(float fromX, float fillFrom, float fillTo)
{
    GetNode()->SetActive(true);
    _barImageFiller->SetFill(fillFrom);
    _barImageFiller->AnimateFill(fillFrom, fillTo);
    Slide(fromX, 0);
}

void CourseReviewFormPage::Slide(float fromX, float toX, std::function<void()> onComplete)
{
    _inputBlocker->SetActive(true);
    // The tween is given only its end, so the container must stand at fromX before it is made.
    _pageContainer->SetAnchoredX(fromX);
    _slide = Stage::Tweens::AnchoredX(_pageContainer.Get(), toX, AnimationDuration)
                 ->SetEase(Stage::Ease::OutCubic)
                 ->OnComplete([this, onComplete = std::move(onComplete)] {
                     _inputBlocker->SetActive(false);
                     if (onComplete)
                         onComplete();
                 });
}

MemberTable const& CourseReviewFormPage::Members()
{
    static auto const table = MemberTable::Of<CourseReviewFormPage>({
        Field<&CourseReviewFormPage::_dimmerImage>(),
        Field<&CourseReviewFormPage::_pageContainer>(),
        Field<&CourseReviewFormPage::_barImageFiller>(),
        Field<&CourseReviewFormPage::_closeButton>(),
        Field<&CourseReviewFormPage::_cancelButton>(),
        Field<&CourseReviewFormPage::_inputBlocker>(),
    });
    return table;
}

}
