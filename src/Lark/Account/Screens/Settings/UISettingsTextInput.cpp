/*
 * Connects an input field with a text of the user's record. Init sets the field up for the entry's
 * type and line count and shows the saved text; OnEndEdit takes over what was typed and has it
 * written if it changed. Refreshes of the record pass through OnUserRefresh, which leaves a field
 * in use alone.
 */
#include "Lark/Account/Screens/Settings/UISettingsTextInput.h"

#include <algorithm>

#include "Core/Text.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Account {

using namespace Stage;
using Settings::SettingType;

namespace {

TextContent ContentOf(SettingType type)
{
    switch (type) {
    case SettingType::Email:
        return TextContent::Email;
    case SettingType::Password:
        return TextContent::Password;
    case SettingType::HcpNumber:
        return TextContent::Decimal;
    default:
        return TextContent::Standard;
    }
}

}

void UISettingsTextInput::Init(Settings::SettingConfig const& config)
{
    UISettingsInput::Init(config);
    _valueRequired = config.Required;
    bool const isWrapped = _lineCount > 1;
    _inputField->SetReadOnly(_disabled);
    _inputField->SetInteractable(!_disabled);
    _inputField->SetContent(ContentOf(config.Type));
    // Reads the content type back, so it must come after SetContent. A required text never allows
    // emoji.
    _inputField->SetAllowsEmoji(!_valueRequired && _inputField->Content() == TextContent::Standard);
    _inputField->SetLines(isWrapped ? TextLines::Wrapped : TextLines::Single);
    _inputField->SetLineLimit(isWrapped ? _lineCount : 0);
    // Room for each line beyond the first: with a minimum of 40, a line height of 20 and 4 lines,
    // the maximum is 40 + 3 * 20 = 100. With 0 or 1 lines it equals the minimum.
    _inputField->ResizeMaxHeight =
        _inputField->ResizeMinHeight + float(std::max(_lineCount - 1, 0)) * _inputField->TextLabel->Style().LineHeight;
    _inputField->TextLabel->SetColor(ValueColor());
    SetValue(SavedValue(), /*isInitial=*/true);
}

void UISettingsTextInput::SetValue(std::string const& value, bool isInitial)
{
    UISettingsInput::SetValue(value, isInitial);
    _inputField->SetTextWithoutNotify(value);
}

void UISettingsTextInput::OnUserRefresh()
{
    // Otherwise a refresh would replace what the golfer is typing.
    if (!_inputField->IsSelected())
        SetValue(SavedValue(), /*isInitial=*/true);
}

void UISettingsTextInput::OnEndEdit(std::string text)
{
    // Blank input in a required field brings the old text back. As that equals _value, it doesn't
    // count as a change.
    SetValue(_valueRequired && Text::IsBlank(text) ? _value : text, /*isInitial=*/false);
    OnEditCompleted(/*patchUser=*/false);
}

MemberTable const& UISettingsTextInput::Members()
{
    static auto const table = MemberTable::Of<UISettingsTextInput, SettingsInputBase>({
        Field<&UISettingsTextInput::_inputField>(),
        Handler<&UISettingsTextInput::OnEndEdit>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UISettingsTextInput>("UISettingsTextInput");

}
