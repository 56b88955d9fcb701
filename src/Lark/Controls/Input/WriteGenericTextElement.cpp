/*
 * Guards the rest of the screen while a text field is being written in. OnEnable subscribes to the
 * field's events and OnDisable takes the same handlers off again. Selecting the field raises the
 * shield at once, but deselecting it goes through EndShield, which waits and looks again before
 * lowering it.
 */
#include "Lark/Controls/Input/WriteGenericTextElement.h"

#include "Core/TaskUtils.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;

void WriteGenericTextElement::OnCreate() { SceneNodeExtensions::SetActiveIfNeeded(_inputBlocker, false); }

void WriteGenericTextElement::OnEnable()
{
    // The template may name another node to resize. The default is found only once and kept for
    // later enabling.
    if (!_inputRect)
        _inputRect = _inputField->GetNode();
    _inputField->MoveCaretToEnd();
    FitEmptyField();
    _inputField->OnSelectionChanged.Add(this, &WriteGenericTextElement::OnSelect);
    _inputField->OnValueChanged.Add(this, &WriteGenericTextElement::OnTextChanged);
    _inputField->OnEndEdit.Add(this, &WriteGenericTextElement::OnEndEdit);
}

void WriteGenericTextElement::OnDisable()
{
    if (!_inputField)
        return;
    _inputField->OnSelectionChanged.Remove(this, &WriteGenericTextElement::OnSelect);
    _inputField->OnValueChanged.Remove(this, &WriteGenericTextElement::OnTextChanged);
    _inputField->OnEndEdit.Remove(this, &WriteGenericTextElement::OnEndEdit);
    SceneNodeExtensions::SetActiveIfNeeded(_outline, false);
    // Lowers the shield without the delay, so that the blocker and the lists aren't left in the
    // writing state while this is disabled.
    Shield(/*isWriting=*/false);
}

void WriteGenericTextElement::FitEmptyField()
{
    // A minimum height of 0 or less leaves the node's height alone.
    if (_inputField->Text().empty() && _inputField->ResizeMinHeight > 0)
        _inputRect->SetHeight(_inputField->ResizeMinHeight);
}

void WriteGenericTextElement::OnTextChanged(std::string)
{
    // The text can also change while nobody is typing. The caret is left alone during typing, or
    // each key in the middle of a text would throw it to the end.
    if (!_inputField->IsSelected())
        _inputField->MoveCaretToEnd();
    FitEmptyField();
}

void WriteGenericTextElement::OnEndEdit(std::string, EndEditReason) { _inputField->MoveCaretToEnd(); }

void WriteGenericTextElement::OnClick_EndEdit() { _inputField->Deselect(); }

void WriteGenericTextElement::OnSelect(bool isSelected)
{
    SceneNodeExtensions::SetActiveIfNeeded(_outline, isSelected);
    if (isSelected)
        Shield(/*isWriting=*/true);
    else
        TaskUtils::Forget(EndShield());
}

Task<> WriteGenericTextElement::EndShield()
{
    // With the default of 240, a field that is deselected and selected again after 100 ms is found
    // selected here, and the shield stays up.
    co_await TaskUtils::SafeDelay(_inputBlockExitDelayInMs);
    if (!_inputField || !_inputField->IsSelected()) // Somebody writes on.
        Shield(/*isWriting=*/false);
}

void WriteGenericTextElement::Shield(bool isWriting)
{
    // The blocker and the lists go opposite ways: one is active exactly when the others are
    // disabled.
    SceneNodeExtensions::SetActiveIfNeeded(_inputBlocker, isWriting);
    for (auto const& list : _disableWhileActive)
        ComponentExtensions::SetEnabled(list, !isWriting);
}

MemberTable const& WriteGenericTextElement::Members()
{
    static auto const table = MemberTable::Of<WriteGenericTextElement>({
        Field<&WriteGenericTextElement::_inputField>(),
        Field<&WriteGenericTextElement::_outline>().Optional(),
        Field<&WriteGenericTextElement::_inputBlocker>().Optional(),
        Field<&WriteGenericTextElement::_disableWhileActive>(),
        Field<&WriteGenericTextElement::_inputBlockExitDelayInMs>(),
        Field<&WriteGenericTextElement::_inputRect>().Optional(),
        Handler<&WriteGenericTextElement::OnClick_EndEdit>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<WriteGenericTextElement>("WriteGenericTextElement");

}
