#include "Lark/Tournaments/Screens/Landing/EventNameField.h"

#include "Core/Text.h"
#include "Lark/Game/Model/EventBase.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Tournaments {

void EventNameField::OnCreate() { _nameInputField->OnEndEdit.Add(this, &EventNameField::OnEditEnd); }

void EventNameField::Setup(std::shared_ptr<Game::EventBase> event, bool canEdit)
{
    _event = std::move(event);
    _nameInputField->SetInteractable(canEdit);
    _editIcon->SetActive(canEdit);
    if (!_nameInputField->IsSelected())
        _nameInputField->SetTextWithoutNotify(_event->Name());
}

void EventNameField::OnEditEnd(std::string text, Stage::EndEditReason reason)
{
    if (reason != Stage::EndEditReason::KeyboardCancel && !Text::IsBlank(text))
        _event->SetName(std::move(text));
    _nameInputField->SetTextWithoutNotify(_event->Name());
}

void EventNameField::OnClick_EditName()
{
    _nameInputField->Select();
    _nameInputField->MoveCaretToEnd();
}

MemberTable const& EventNameField::Members()
{
    static auto const table = MemberTable::Of<EventNameField>({
        Field<&EventNameField::_nameInputField>(),
        Field<&EventNameField::_editIcon>(),
        Handler<&EventNameField::OnClick_EditName>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EventNameField>("EventNameField");

}
