/*
 * Binds the text field to the comment in the shared form. SetData puts the stored comment into the
 * field and picks the button's label for a new or an edited review. From then on a change of text
 * is written back at once, so the form holds what the field shows.
 */
#include "Lark/Courses/Screens/Reviews/CourseReviewFormPage.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Courses {

// The golfer's own words, and the button that sends the review.
class CourseReviewFormPageComment final : public CourseReviewFormPage {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseReviewFormPageComment, CourseReviewFormPage>({
            Field<&CourseReviewFormPageComment::_commentField>(),
            Field<&CourseReviewFormPageComment::_greenOutline>(),
            Field<&CourseReviewFormPageComment::_submitButtonText>(),
            Handler<&CourseReviewFormPageComment::OnTextChanged>(),
        });
        return table;
    }

    void SetData() override
    {
        // A copy is passed, because OnTextChanged assigns to Review.Comment, perhaps while the
        // field is still taking the text.
        _commentField->SetText(std::string(_form->Review.Comment));
        _submitButtonText->SetText(
            Texts::ScriptLocalization::Get(_form->IsReviewEdit ? "CourseReview_UpdateReview" : "Submit"));
    }

private:
    void OnCreate() override
    {
        _commentField->OnSelectionChanged.Add(this, &CourseReviewFormPageComment::OnTextSelectionChanged);
    }

    void OnTextChanged()
    {
        // _form is null until Setup has run, and a text change may come earlier.
        if (_form)
            _form->Review.Comment = _commentField->Text();
    }

    void OnTextSelectionChanged(bool isSelected) { _greenOutline->SetActive(isSelected); }

    Handle<Stage::InputField> _commentField;
    Handle<Stage::Node> _greenOutline;
    Handle<Stage::Label> _submitButtonText;
};

static auto const Registered = Stage::ComponentType::Add<CourseReviewFormPageComment>("CourseReviewFormPageComment");

}
