/*
 * Binds a text field to the draft saved for a place. Opening shows the draft, or the stored text
 * without one; typing updates the draft, and a draft replaced elsewhere refreshes the field until
 * Close.
 */
#include "Lark/Controls/Input/UnsentText.h"

#include <utility>

#include "Lark/Storage/Drafts.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

namespace Drafts = Storage::Drafts;

void UnsentText::Open(Stage::InputField& field, std::string place, std::string stored)
{
    Close();
    _field = &field;
    _place = std::move(place);
    _stored = std::move(stored);
    Show();
    // After Show, so that filling the field isn't taken for typing.
    field.OnValueChanged.Add(this, &UnsentText::OnTyped);
    _changes += Drafts::OnReplaced().Add([this](std::string const& changed) {
        if (changed == _place)
            Show();
    });
    _changes += Drafts::OnRenamed().Add([this](std::string const& from, std::string const& to) {
        // With a rename from a/1 to b, the place a/1/x becomes b/x.
        if (_place.starts_with(from))
            _place.replace(0, from.size(), to);
    });
}

void UnsentText::Close()
{
    Drafts::SaveTyped();
    _changes.Clear();
    if (_field)
        _field->OnValueChanged.Remove(this, &UnsentText::OnTyped);
    _field = nullptr;
    _place.clear();
}

void UnsentText::Show()
{
    auto const draft = Drafts::Load(_place).Text;
    auto const& text = draft.empty() ? _stored : draft;
    if (!_field || _field->Text() == text)
        return;
    _field->SetText(text);
    _field->MoveCaretToEnd(); // The golfer may be typing on.
}

void UnsentText::OnTyped()
{
    // Text equal to the stored one leaves an empty draft, and Show then falls back to the stored
    // text.
    if (_field)
        Drafts::Type(_place, _field->Text() == _stored ? "" : _field->Text());
}

}
