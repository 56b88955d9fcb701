#include "Lark/Controls/Input/UnsentText.h"

#include <utility>

#include "Lark/Storage/Drafts.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

namespace Drafts = Storage::Drafts;

void UnsentText::Open(Stage::InputField& field, std::string place)
{
    Close();
    _field = &field;
    _place = std::move(place);
    Show();
    field.OnValueChanged.Add(this, &UnsentText::OnTyped);
    _changes += Drafts::OnReplaced().Add([this](std::string const& changed) {
        if (changed == _place)
            Show();
    });
    _changes += Drafts::OnRenamed().Add([this](std::string const& from, std::string const& to) {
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
    auto const text = Drafts::Load(_place).Text;
    if (!_field || _field->Text() == text)
        return;
    _field->SetText(text);
    _field->MoveCaretToEnd(); // The golfer may be typing on.
}

void UnsentText::OnTyped()
{
    if (_field)
        Drafts::Type(_place, _field->Text());
}

}
