/*
 * Switches between a label and a placeholder depending on whether a field has text or is being
 * edited. In InputFieldLabel, OnCreate picks the field's events by _usedEvent, and the handlers
 * end in ShowLabel, which sets label, placeholder and text area together. InputFieldPlaceholder
 * has no subscriptions of its own and relies on its handlers being called.
 */
#include "Lark/Controls/Input/InputFieldLabel.h"

#include "Core/EnumNames.h"
#include "Core/Text.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;
using SceneNodeExtensions::SetActiveIfNeeded;

EnumNames const& NamesOf(InputFieldEvent)
{
    static EnumNames const names{{"None", InputFieldEvent::None},
        {"OnInputFieldSelect", InputFieldEvent::OnInputFieldSelect},
        {"OnInputfieldTextChanged", InputFieldEvent::OnInputfieldTextChanged}};
    return names;
}

void InputFieldLabel::OnCreate()
{
    if (!_inputField)
        return;
    SetActiveIfNeeded(_outline, false);
    _inputField->OnSelectionChanged.Add(this, [this](bool isSelected) { SetActiveIfNeeded(_outline, isSelected); });
    // _usedEvent is read here once to choose the listeners, so it has to be set before OnCreate; a
    // later change doesn't move them.
    if (_usedEvent == InputFieldEvent::OnInputfieldTextChanged) {
        _inputField->OnValueChanged.Add(this, &InputFieldLabel::ShowByText);
    } else if (_usedEvent == InputFieldEvent::OnInputFieldSelect) {
        // Editing shows the label even while the field is empty. Once editing ends, the text
        // decides again.
        _inputField->OnBeginEdit.Add(this, [this] { ShowLabel(true); });
        _inputField->OnEndEdit.Add(this, &InputFieldLabel::ShowByText);
        // Only ever shows the label, for a text that arrives without an edit. It doesn't hide it
        // on a blank one, so the label stays when the user empties the field while typing.
        _inputField->OnValueChanged.Add(this, [this](std::string const& text) {
            if (!Text::IsBlank(text))
                ShowLabel(true);
        });
    }
    ShowByText();
}

// Catches up with the text after a time of being disabled. With None the state set in OnCreate is
// left as it is.
void InputFieldLabel::OnEnable()
{
    if (_inputField && _usedEvent != InputFieldEvent::None)
        ShowByText();
}

// A blank text counts as no text. _inputField is used without a test, so callers make sure of it
// first.
void InputFieldLabel::ShowByText() { ShowLabel(!Text::IsBlank(_inputField->Text())); }

// Label and placeholder are always set to opposite states. The text area changes its size with
// them, to make room for the label or take that room back.
void InputFieldLabel::ShowLabel(bool isShown)
{
    SetActiveIfNeeded(_label, isShown);
    SetActiveIfNeeded(_placeHolder, !isShown);
    if (_textArea)
        _textArea->SetSizeDelta(isShown ? _labelOffset : _noLabelOffset);
}

void InputFieldPlaceholder::OnSelect()
{
    // A missing _textField counts as an empty text, which leaves the placeholder showing.
    _originalValue = _textField ? _textField->Text() : "";
    SetActiveIfNeeded(_placeholder, _originalValue.empty());
}

void InputFieldPlaceholder::OnDeselect() { SetActiveIfNeeded(_placeholder, true); }

// The Label is looked up on the placeholder's node at each call. Without a node or a Label the
// text is dropped.
void InputFieldPlaceholder::SetPlaceholderText(std::string_view text)
{
    if (auto const label = _placeholder ? _placeholder->GetComponent<Label>() : nullptr)
        label->SetText(text);
}

MemberTable const& InputFieldLabel::Members()
{
    static auto const table = MemberTable::Of<InputFieldLabel>({
        Field<&InputFieldLabel::_inputField>(),
        Field<&InputFieldLabel::_label>().Optional(),
        Field<&InputFieldLabel::_placeHolder>().Optional(),
        Field<&InputFieldLabel::_outline>().Optional(),
        Field<&InputFieldLabel::_textArea>().Optional(),
        Field<&InputFieldLabel::_labelOffset>(),
        Field<&InputFieldLabel::_noLabelOffset>(),
        Field<&InputFieldLabel::_usedEvent>(),
    });
    return table;
}

MemberTable const& InputFieldPlaceholder::Members()
{
    static auto const table = MemberTable::Of<InputFieldPlaceholder>({
        Field<&InputFieldPlaceholder::_textField>(),
        Field<&InputFieldPlaceholder::_placeholder>(),
        Handler<&InputFieldPlaceholder::OnSelect>(),
        Handler<&InputFieldPlaceholder::OnDeselect>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<InputFieldLabel>("InputFieldLabel"),
    ComponentType::Add<InputFieldPlaceholder>("InputFieldPlaceholder"),
};

}
