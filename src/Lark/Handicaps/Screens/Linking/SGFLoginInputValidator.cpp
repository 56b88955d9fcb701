/*
 * Formats a golf id while it is typed and tells whether the field holds a plausible one. Each
 * change strips the dashes, puts one back at its place, cuts the text to the maximum length and
 * writes it to the field. Selecting the field decides whether a complete id will close the
 * keyboard.
 */
#include "Lark/Handicaps/Screens/Linking/SGFLoginInputValidator.h"

#include "Core/Text.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Handicaps {

namespace {

constexpr char DashCharacter = '-';

// The fallback also serves when the settings service isn't there yet.
int Setting(char const* key, int fallback)
{
    auto const settings = Services::Get<Settings::AppSettingsService>();
    return settings ? settings->GetInt(key, fallback) : fallback;
}

int DashLocation() { return Setting("SGF_LoginInputDashLocation", 6); }
int MaxLength() { return Setting("SGF_LoginInputLength", 10); }

}

void SGFLoginInputValidator::OnCreate()
{
    _inputField->OnSelectionChanged.Add(this, &SGFLoginInputValidator::OnSelectionChanged);
    _inputField->OnValueChanged.Add(this, &SGFLoginInputValidator::OnValueChanged);
}

// By the fallbacks, 7 to 10 characters with a dash pass. The characters themselves aren't checked
// for digits.
bool SGFLoginInputValidator::IsValid() const
{
    auto const& text = _inputField->Text();
    int const length = Text::Length(text);
    return DashLocation() < length && length <= MaxLength() && text.find(DashCharacter) != std::string::npos;
}

void SGFLoginInputValidator::OnSelectionChanged(bool isSelected)
{
    // A field that already holds text is being corrected, so the keyboard stays open.
    if (isSelected)
        _autoHideKeyboard = _inputField->Text().empty();
}

void SGFLoginInputValidator::OnValueChanged(std::string input)
{
    int const caret = _inputField->CaretPosition();
    bool const isCaretAtEnd = caret >= Text::Length(input);
    std::erase(input, DashCharacter);
    // With the dash at 6, "1234567" becomes "123456-7", while "123456" stays without one, so that
    // the dash can be deleted. Left turns the count of characters into an offset in bytes.
    if (Text::Length(input) > DashLocation())
        input.insert(Text::Left(input, DashLocation()).size(), 1, DashCharacter);
    auto const id = Text::Left(input, MaxLength());
    // Emptying the field counts as starting over.
    _autoHideKeyboard |= id.empty();

    // Notifying would call this handler again.
    _inputField->SetTextWithoutNotify(id);
    if (_autoHideKeyboard && Text::Length(id) == MaxLength())
        _inputField->Deselect();
    else
        _inputField->SetCaretPosition(isCaretAtEnd ? Text::Length(id) : caret);
}

MemberTable const& SGFLoginInputValidator::Members()
{
    static auto const table = MemberTable::Of<SGFLoginInputValidator>({Field<&SGFLoginInputValidator::_inputField>()});
    return table;
}

static auto const Registered = Stage::ComponentType::Add<SGFLoginInputValidator>("SGFLoginInputValidator");

}
