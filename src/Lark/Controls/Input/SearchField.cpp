/*
 * Keeps the look of two kinds of search box in step with their text fields: a background while the
 * field is selected and a clear button while it holds text. Both subscribe in OnCreate and react
 * to the field's events from then on. SearchField also raises the end of editing when its clear
 * button is clicked.
 */
#include "Lark/Controls/Input/SearchField.h"

#include "Stage/Controls/Control.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;
using SceneNodeExtensions::SetActive;
using SceneNodeExtensions::SetActiveIfNeeded;

void SearchField::OnCreate()
{
    _inputField->OnSelectionChanged.Add(this, &SearchField::OnInputFieldSelection);
    _inputField->OnValueChanged.Add(this, &SearchField::OnTextEntered);
}

void SearchField::OnStart()
{
    // The events tell of changes, so the first state is set here.
    SetActiveIfNeeded(_selectedBG, _inputField->IsSelected());
    SetActiveIfNeeded(_clearButton, false);
    _inputField->SetText("");
}

void SearchField::OnParentChanged()
{
    // The text is passed in by hand, since a new parent isn't a change of text.
    if (_inputField)
        OnTextEntered(_inputField->Text());
}

void SearchField::OnInputFieldSelection(bool selected) { SetActiveIfNeeded(_selectedBG, selected); }

void SearchField::OnTextEntered(std::string text) { SetActiveIfNeeded(_clearButton, !text.empty()); }

void SearchField::OnClick_ClearSearch()
{
    _inputField->SetText("");
    // Raised by hand after the text is emptied, so that listeners find the field empty, too.
    _inputField->OnEndEdit("", EndEditReason::ProgrammaticDeselect);
    _inputField->Select(); // For the next search.
}

void SearchElement::OnCreate()
{
    if (!_inputField)
        return;
    _inputField->OnSelected.Add(this, [this](std::string const&) { SetActiveIfNeeded(_activeBackground, true); });
    _inputField->OnDeselected.Add(this, [this](std::string const&) { SetActiveIfNeeded(_activeBackground, false); });
    _inputField->OnValueChanged.Add(this, [this](std::string const& text) { SetActive(_clearButton, !text.empty()); });
    // The button may be missing from a template. Unlike in SearchField, the handler just empties
    // the text: it raises no end of editing and doesn't select the field.
    if (_clearButton)
        _clearButton->OnClick.Add(this, [this] { _inputField->SetText(""); });
}

MemberTable const& SearchField::Members()
{
    static auto const table = MemberTable::Of<SearchField>({
        Field<&SearchField::_inputField>(),
        Field<&SearchField::_selectedBG>(),
        Field<&SearchField::_clearButton>().Optional(),
        Handler<&SearchField::OnClick_ClearSearch>(),
    });
    return table;
}

MemberTable const& SearchElement::Members()
{
    static auto const table = MemberTable::Of<SearchElement>({
        Field<&SearchElement::_inputField>(),
        Field<&SearchElement::_activeBackground>().Optional(),
        Field<&SearchElement::_clearButton>().Optional(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<SearchField>("SearchField"),
    ComponentType::Add<SearchElement>("SearchElement"),
};

}
