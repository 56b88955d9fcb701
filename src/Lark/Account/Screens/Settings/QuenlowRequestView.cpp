/*
 * Collects an email address, a subject and a description, and keeps the submit button locked until
 * all three hold text. Submitting sends them with the user's name and leaves the page on success;
 * an error is shown in a popup and the texts stay for another try.
 */
#include "Core/Text.h"
#include "Lark/Account/Services/SupportAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Account {

// The form for a message to the support team.
class QuenlowRequestView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<QuenlowRequestView, ViewBase>({
            Field<&QuenlowRequestView::_email>(),
            Field<&QuenlowRequestView::_subject>(),
            Field<&QuenlowRequestView::_description>(),
            Field<&QuenlowRequestView::_submit>(),
            Handler<&QuenlowRequestView::SubmitRequest>(),
            Handler<&QuenlowRequestView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnCreate() override
    {
        ViewBase::OnCreate();
        // Subscribed once at creation and not at each opening, which would add the same handler
        // again and again.
        for (auto const& field : {_email, _subject, _description})
            field->OnValueChanged.Add(this, &QuenlowRequestView::OnTextChanged);
    }

    void OnOpen(Shell::ViewContext const&, bool /*isPrevious*/) override
    {
        // When the view does not begin anew, what the user has typed is kept.
        if (!BeginsAnew())
            return;
        auto const user = Shell::SignedInUser();
        // Only a suggestion that the user can overwrite. Without a signed-in user it starts empty.
        _email->SetText(user ? user->Email : "");
        _subject->SetText("");
        _description->SetText("");
        // Set directly, so the button is right whether or not SetText reports a change. The
        // subject has just been emptied, so it starts locked.
        _submit->SetInteractable(IsValidInput());
    }

    // The new text is ignored, as the answer depends on all three fields.
    void OnTextChanged(std::string) { _submit->SetInteractable(IsValidInput()); }

    // Asks only that no field is blank: a subject of two spaces keeps the button locked, while an
    // email of "x" passes.
    bool IsValidInput() const
    {
        return !Text::IsBlank(_email->Text()) && !Text::IsBlank(_subject->Text())
            && !Text::IsBlank(_description->Text());
    }

    Task<> SubmitRequest()
    {
        // The texts are copied before the wait, so later typing does not change what is sent. The
        // name stays unset for a user who is not signed in.
        SupportAPI::Request request{.Email = _email->Text(), .Subject = _subject->Text(), .Body = _description->Text()};
        if (auto const user = Shell::SignedInUser())
            request.Name = user->FullName();
        if (auto const error = co_await _sending.Only(SupportAPI::Send(request)))
            Shell::PopupManager::Error(error);
        else
            OnClick_Previous();
    }

    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<Stage::InputField> _email;
    Handle<Stage::InputField> _subject;
    Handle<Stage::InputField> _description;
    Handle<Stage::Button> _submit;

    Stage::LatestLoad _sending{this};
};

static auto const Registered = Stage::ComponentType::Add<QuenlowRequestView>("QuenlowRequestView");

}
